#pragma once

#include "engine/particles/ParticleRenderer.h"
#include "engine/particles/ParticleSystem.h"

namespace Ombrin::Common {

// Lets the effect on its object play only while a camera sees it.
class FxVisable : public engine::Component {
public:
    void Enabled() override;
    void Disabled() override {
        m_seen.End();
        m_unseen.End();
    }

private:
    void SetEnable(bool enable);

    bool m_enable = true;
    engine::Subscription m_seen, m_unseen;
};

// Which parts of an effect show at which effect level.
class FxSetting : public engine::Component {
public:
    struct FxResSet {
        // One bit a level.
        int fxlevel = 0;
        engine::Ref<engine::Object> gameobject;

        bool IsPlay(int level) const { return (static_cast<unsigned>(fxlevel) >> (level & 31) & 1) != 0; }
        static void Fields(engine::FieldList& fields) {
            fields.Add("fxlevel", &FxResSet::fxlevel);
            fields.Add("gameobject", &FxResSet::gameobject);
        }
    };
    std::vector<FxResSet> m_FxResSetList;

    void ApplyFx(int level) {
        for (const FxResSet& part : m_FxResSetList) {
            if (part.gameobject)
                part.gameobject->SetActive(part.IsPlay(level));
        }
    }
    void ActiveAll() {
        for (const FxResSet& part : m_FxResSetList) {
            if (part.gameobject)
                part.gameobject->SetActive(true);
        }
    }
    // For good: what does not show at this level is destroyed.
    void ApplyFx2Low(int level);

    // Of the effect itself and its active parts. The renderers are those that have a material.
    std::vector<engine::Ref<engine::ParticleRenderer>> psr_list() const {
        return GetObject().GetComponentsInChildren<engine::ParticleRenderer>();
    }
    std::vector<engine::Ref<engine::Renderer>> render_list() const;
    // An effect of the scene rests from now on while nobody sees it.
    void AddSceneFxVisiable();

    static void Fields(engine::FieldList& fields) { fields.Add("parts", &FxSetting::m_FxResSetList); }
};

}
