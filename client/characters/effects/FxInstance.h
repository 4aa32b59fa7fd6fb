#pragma once

#include "client/characters/base/FxTypes.h"
#include "client/resources/typed/FxSetting.h"
#include "engine/base/Setting.h"
#include "engine/frame/Task.h"
#include "engine/life/Delegate.h"
#include "engine/particles/ParticleSystem.h"

namespace Ombrin::Common {

enum class EFxStateType { EFxState_Real, EFxState_Fake, EFxState_Failed, EFxState_All };

// One effect in the world, on a holder that can be placed and hung up at once; what is seen of it follows when it is
// loaded. FxManager gives it and takes it back: from then on a reference to it reads absent, also when somebody else
// has got the same holder meanwhile.
class FxInstance final : public engine::Component {
    template <class T>
    using Ref = engine::Ref<T>;

public:
    // Effects on things in the scenery rest while nobody sees them.
    static inline engine::Setting<bool> s_enable_fx_visable{true};

    // Called once, with an effect that is loaded.
    void AddLoadedCallback(engine::Delegate<void(FxInstance&)> callback);
    void Play();
    void Stop();

    void SetPostion(engine::Vector3 pos) { GetTransform().SetPosition(pos); }
    // Turns what is loaded, not the holder.
    void LookAtTarget(engine::Vector3 worldPosTarget);
    void SetLayer(int layer);
    // Of the holder and of each object that it shows, until these go back to the cache.
    void SetScaleOfAll(float scale);

    // In place of what its particles say.
    void SetDuration(bool loop, float duration);
    float duration() const;
    // -1 for one without an end.
    float GetLeftTime() const;
    bool IsEnd() const;

    const std::string& Key() const { return m_particleKey; }
    EFxType fxType() const { return m_fxType; }
    EFxStateType State() const { return m_state; }
    bool isLoaded() const { return m_loaded; }
    // There is nothing to see: it is too much for this scene, or can't be loaded.
    bool empty() const { return m_state != EFxStateType::EFxState_Real; }
    // Both absent until it is loaded.
    const Ref<engine::Object>& particleObj() const { return m_particleObj; }
    const Ref<FxSetting>& fx_setting() const { return m_fxSetting; }

    void Destroyed() override;

private:
    friend class FxManager;

    bool IsEndless() const { return m_isLoop && m_logicDuration; }
    void Load();
    bool OnFxResLoaded(const std::string& key, const Ref<engine::Object>& loaded);
    void UnLoadRes();
    void Show();
    // What it shows goes back to the cache, and nothing is left of its last use.
    void Clear();

    std::string m_particleKey;
    EFxType m_fxType = EFxType::EFx_Unknown;
    EFxStateType m_state = EFxStateType::EFxState_Real;
    int m_Layer = 0;
    bool m_loaded = false;
    bool m_playing = false;
    double m_startTime = 0;
    // None: as long as its particles.
    std::optional<float> m_logicDuration;
    bool m_isLoop = false;
    // When it goes back by itself.
    std::optional<double> m_removeTime;

    Ref<engine::Object> m_particleObj;
    std::vector<std::pair<Ref<engine::Transform>, engine::Vector3>> m_ownScales;
    Ref<FxSetting> m_fxSetting;
    Ref<engine::ParticleSystem> m_mainParticleSystem;
    engine::Delegate<void(FxInstance&)> m_fxResLoadedComplete;
    engine::TaskHandle m_loading;
};

}
