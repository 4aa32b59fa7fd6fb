#pragma once

#include "engine/effects/Blur.h"
#include "engine/effects/PostProfile.h"

namespace engine {

// Finishes its camera's pictures by a profile; without one nothing happens.
class PostProcessing : public ImageEffect {
public:
    Ref<PostProfile> profile;

    void Apply(const RenderTexture& source, RenderTexture& destination) override;
    bool HasEffect() const override;
    bool NeedsDepth() const override { return profile && profile->depthOfField.isEnabled; }
    void Disabled() override { m_last.Forget(); }
    static void Fields(FieldList& fields) { fields.Add("profile", &PostProcessing::profile); }

private:
    void Finish(const RenderTexture& source, RenderTexture& destination) const;

    LastPicture m_last;
};

}
