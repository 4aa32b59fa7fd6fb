#pragma once

#include "engine/effects/Blur.h"
#include "engine/effects/PostProfile.h"

namespace engine {

// Finishes its camera's pictures by a profile; without one nothing happens.
class PostProcessing : public ImageEffect {
public:
    Ref<PostProfile> profile;

    void Apply(const RenderTexture& source, RenderTexture& destination) override;
    bool HasEffect() const override { return profile && profile->HasEffect(); }
    bool NeedsDepth() const override { return profile && profile->NeedsDepth(); }
    void Disabled() override {
        m_last.Forget();
        m_exposure.reset();
    }
    static void Fields(FieldList& fields) { fields.Add("profile", &PostProcessing::profile); }

private:
    void Finish(const RenderTexture& source, RenderTexture& destination) const;
    void Adapt(const RenderTexture& source);

    LastPicture m_last;
    // One pixel: by what the picture is multiplied.
    std::unique_ptr<RenderTexture> m_exposure;
};

}
