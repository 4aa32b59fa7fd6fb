#pragma once

#include "client/characters/effects/FxInstance.h"
#include "client/ui/framework/widgets/effects/UIParticleGraphic.h"
#include "engine/ui/CanvasParts.h"

namespace Ombrin {

// Plays an effect by its name inside a panel.
class UIFxController : public engine::InterfaceComponent {
public:
    enum class EPlayMode {
        Play = 1,     // on request; gone when it is hidden
        AutoPlay = 2, // each time when it is shown
    };

    // Once an effect is there.
    engine::Delegate<void()> OnLoadCompleteEvent;

    // False without a name. With `isClear` it is loaded afresh.
    bool Play(bool isClear);
    bool Play(const std::string& fxName);
    // A literal would be taken for the flag.
    bool Play(const char* fxName) { return Play(std::string(fxName)); }
    // Loads it, and shows it without playing.
    bool PreloadFx();
    void Stop() { UnLoad(); }
    // Forgets the name too.
    void Clear();

    // Above the canvas. The first counts for the next effect, the other also for the one that is there.
    void SetDepth(int depth);
    void ChangeDepth(int depth);
    int Depth() const { return m_Depth; }

    bool IsFxLoadComplete() const { return !m_fxInstance || m_fxInstance->empty() || m_fxInstance->isLoaded(); }
    // Seconds; 0 without an effect that can be seen.
    float Duration() const { return m_fxInstance && !m_fxInstance->empty() ? m_fxInstance->duration() : 0; }
    const engine::Ref<Common::FxInstance>& GetFx() const { return m_fxInstance; }

    void Created() override;
    void Started() override { m_particleGraphic->SetDepth(m_Depth); }
    void Enabled() override;
    void Disabled() override;
    void EachFrame() override;
    void Destroyed() override;
    static void Fields(engine::FieldList& fields);

private:
    void Load();
    void UnLoad();
    void Adopt();
    void OnLoaded(Common::FxInstance& instance);
    bool Shows(const std::string& fxName) const;

    std::string m_FxName;
    EPlayMode m_PlayMode = EPlayMode::Play;
    engine::MaskInteraction m_MaskInteraction = engine::MaskInteraction::None;
    int m_Depth = 0;
    float m_Scale = 1;
    engine::Ref<Common::FxInstance> m_fxInstance;
    engine::Ref<UIParticleGraphic> m_particleGraphic;
    // It is taken over in the next frame.
    bool m_fxLoadComplete = false;
    bool m_isPreloadFx = false;
};

// The same for particles that are part of the panel.
class UIStaticFxController : public engine::InterfaceComponent {
public:
    void Started() override;
    static void Fields(engine::FieldList& fields);

private:
    int m_Depth = 0;
    engine::MaskInteraction m_MaskInteraction = engine::MaskInteraction::None;
};

// Cuts the particles on its object and below at a mask: the one around them when none is set.
class RivexParticleAdapterResolution : public engine::InterfaceComponent {
public:
    engine::Ref<engine::RectMask> m_Mask;

    void Started() override;
    static void Fields(engine::FieldList& fields) { fields.Add("m_Mask", &RivexParticleAdapterResolution::m_Mask); }
};

}
