#pragma once

#include "client/characters/effects/FxInstance.h"
#include "client/core/base/BaseManager.h"
#include "client/core/neighbours/CharacterServices.h"
#include "engine/base/Setting.h"

namespace Ombrin::Common {

// Hands effects out and takes them back. In a crowded scene, and when the player has switched them off, some of them
// are fake: they can be used like any other, but load nothing and show nothing.
class FxManager : public Singleton<FxManager> {
    template <class T>
    using Ref = engine::Ref<T>;

public:
    // Effects are told their level when they play, and not already when they are loaded.
    static inline engine::Setting<bool> s_UserFxMode{false};
    static inline engine::Setting<int> s_FxLevel{2};
    // So many of other players' skills, and of others altogether, are real.
    static inline engine::Setting<int> s_MaxSkillEffect{8};
    static inline engine::Setting<int> s_MaxActiveEffect{50};
    // With so many other players around, their effects show less.
    static inline engine::Setting<int> s_UserFxPlayerCnt{5};
    // A skill of another player had to do without its effect, and there is still no room.
    static inline engine::Setting<bool> s_FrameSkillFake{false};

    // None without a name, and for skills of others that would be fake.
    Ref<FxInstance> GetFxInstance(const std::string& fxName, EFxType fxType, int layer = 0);
    // Without `cache` the holder is not used again.
    void AddCache(const Ref<FxInstance>& instance, bool cache = true);
    // After so many seconds, in which it stays where it is; at once without any.
    void AddCache(const Ref<FxInstance>& instance, float durtion);

    bool IsUseFake(EFxType fxType);
    int GetParticleCount(EFxType fxType, EFxStateType state) const;
    // The real ones first, then fake and failed ones.
    std::vector<Ref<FxInstance>> GetFxInstanceList(EFxType fxType,
                                                   EFxStateType state = EFxStateType::EFxState_All) const;

    void ClearAllFx();
    void ClearType(EFxType fxType);
    void ClearByName(const std::string& particleKey, bool cache);

    void PreloadRes(const std::string& key, EFxResPreloadType preloadType);
    bool IsPreload(const std::string& key) const { return m_preloadFxInfoList.contains(key); }
    // All but those that are always kept.
    void RemovePreloadRes();

    // The effects of the player's own skills stay whole when they come back, one of each.
    void SetCacheUserSkillFx(bool cache) { m_cacheUserSkillFx = cache; }

    // What the player does not want to see. It takes effect with the next UpdateAllDisable.
    enum class Hidden { All, Players, Wings, Mounts, OwnFacade, OtherFacades, Count };
    bool IsHidden(Hidden what) const { return m_hidden[static_cast<std::size_t>(what)]; }
    void Hide(Hidden what, bool hide);
    // Once a frame, after the entities.
    void UpdateAllDisable();
    // What is there now; new ones come as always.
    void DisableAllFx();
    void EnableAllFx();

    engine::Transform& activeFxRootTrans();

    void OnUpdate(float frameTime) override;

private:
    friend class FxInstance;
    static constexpr std::size_t TypeCount = static_cast<std::size_t>(EFxType::EFx_Preload) + 1;
    using Instances = std::vector<Ref<FxInstance>>;

    Instances& ListOf(EFxType fxType, EFxStateType state) {
        return m_instances[static_cast<std::size_t>(fxType)][static_cast<std::size_t>(state)];
    }
    void SetState(FxInstance& instance, EFxStateType state);
    void Forget(FxInstance& instance);
    int CountReal(std::uint32_t rule) const;
    bool ParkUserSkill(FxInstance& instance);
    Ref<FxInstance> TakeUserSkill(const std::string& fxName);
    void ChangeFxToFake(EFxType fxType);
    void ChangeFxToActive(EFxType fxType);

    std::array<std::array<Instances, 3>, TypeCount> m_instances;
    std::array<bool, TypeCount> m_isDisabled{};
    std::array<bool, static_cast<std::size_t>(Hidden::Count)> m_hidden{};
    bool m_updateDisableFx = false;
    std::map<std::string, EFxResPreloadType> m_preloadFxInfoList;
    bool m_cacheUserSkillFx = false;
    std::map<std::string, Ref<FxInstance>> m_userSkillFx;
    // Go back by themselves.
    Instances m_leaving;
    Ref<engine::Object> m_activeFxRoot;
};

}
