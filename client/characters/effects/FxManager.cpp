/*
 * Effect holders are lent from a pool and booked by type and state, and these lists are what the
 * limits are counted from. GetFxInstance decides whether a holder becomes real and loads, or fake
 * and stays empty. AddCache takes holders back, at once or through m_leaving, and may park one
 * user skill per name for its next use. Hide only notes a wish; UpdateAllDisable later turns the
 * types concerned into fakes or back.
 */
#include "client/characters/effects/FxManager.h"

#include "client/characters/effects/FxRules.h"
#include "client/core/base/ComponentPoolManager.h"
#include "client/resources/partial/MiniClientResManager.h"
#include "client/resources/typed/FxResManager.h"
#include "engine/frame/Clock.h"

namespace Ombrin::Common {

using engine::Object;
using engine::Ref;
using enum EFxStateType;
using enum EFxType;

namespace {

// All that are seen; the rest are no categories of their own.
constexpr int SeenTypes = static_cast<int>(EFx_Count);

template <class Do>
void ForEachType(Do action) {
    // Relies on the types being numbered from 0 without gaps; those from EFx_Count on are not
    // visited.
    for (int type = 0; type < SeenTypes; ++type)
        action(static_cast<EFxType>(type));
}

}

engine::Transform& FxManager::activeFxRootTrans() {
    // Made when first needed, and again if the object is gone.
    if (!m_activeFxRoot) {
        m_activeFxRoot = Object::Create("Fx_Active");
        m_activeFxRoot->Persist();
    }
    return m_activeFxRoot->GetTransform();
}

int FxManager::CountReal(std::uint32_t rule) const {
    int count = 0;
    ForEachType([&](EFxType type) {
        if (FxRules::Has(type, rule))
            count += GetParticleCount(type, EFxState_Real);
    });
    return count;
}

bool FxManager::IsUseFake(EFxType fxType) {
    // The order matters: NeverFake beats hiding, and hiding beats the limits. The new effect is
    // not booked yet, so with a limit of 30 it is real beside 29 others and fake beside 30.
    if (FxRules::Has(fxType, FxRules::NeverFake))
        return false;
    if (m_isDisabled[static_cast<std::size_t>(fxType)])
        return true;
    if (FxRules::Has(fxType, FxRules::NeedsOtherPlace))
        return CountReal(FxRules::CountsAsOther) >= s_MaxActiveEffect;
    if (!FxRules::Has(fxType, FxRules::NeedsSkillPlace) || CountReal(FxRules::CountsAsSkill) < s_MaxSkillEffect)
        return false;
    // Stays set until UpdateAllDisable finds room for skills again.
    s_FrameSkillFake = true;
    return true;
}

Ref<FxInstance> FxManager::GetFxInstance(const std::string& fxName, EFxType fxType, int layer) {
    if (fxName.empty())
        return {};
    const bool isFake = IsUseFake(fxType);
    // A parked one still has its object, or loads it again, and is used even when a new one would
    // be fake.
    if (fxType == EFx_UserSkill) {
        if (const Ref<FxInstance> kept = TakeUserSkill(fxName))
            return kept;
    }
    // Such types get no holder at all, where others get an empty one that can be placed and timed
    // like a real one.
    if (isFake && FxRules::Has(fxType, FxRules::NoneWhenFake))
        return {};
    const Ref<FxInstance> instance = ComponentPoolManager::GetInstance().GetVessor<FxInstance>();
    if (!instance)
        return {};
    // Key and type have to be set before SetState and Load, which book and load by them.
    instance->m_particleKey = fxName;
    instance->m_fxType = fxType;
    instance->m_Layer = std::max(layer, 0);
    Object& holder = instance->GetObject();
    holder.SetName(fxName);
    holder.SetLayer(instance->m_Layer);
    holder.GetTransform().SetParent(&activeFxRootTrans());
    holder.SetActive(true);
    SetState(*instance,
             isFake || !MiniClientResManager::GetInstance().CheckFxRes(fxName, true) ? EFxState_Fake : EFxState_Real);
    // Nothing will be loaded for it, so it counts as loaded right away and nobody waits for it.
    if (instance->empty())
        instance->m_loaded = true;
    else
        instance->Load();
    return instance;
}

void FxManager::SetState(FxInstance& instance, EFxStateType state) {
    // Forget looks in the list of the old state, so it must run before m_state changes. Setting
    // m_state alone would leave a stale entry behind.
    Forget(instance);
    instance.m_state = state;
    ListOf(instance.m_fxType, state).emplace_back(instance);
}

void FxManager::Forget(FxInstance& instance) {
    std::erase(ListOf(instance.m_fxType, instance.m_state), Ref<FxInstance>(instance));
}

void FxManager::AddCache(const Ref<FxInstance>& instance, bool cache) {
    if (!instance)
        return;
    // The reference may be the last owner's own, which reads absent in a moment.
    FxInstance& returned = *instance;
    if (ParkUserSkill(returned))
        return;
    // Before Clear, which sets the state to real: a fake would then be sought in the wrong list
    // and stay booked.
    Forget(returned);
    returned.Clear();
    // From here on references that others still hold read absent, even when the holder is lent
    // again.
    returned.BeginNewLife();
    if (cache)
        Resource::FxResManager::GetInstance().AddFxInstanceToCache(returned);
    else
        returned.GetObject().Destroy();
}

void FxManager::AddCache(const Ref<FxInstance>& instance, float durtion) {
    if (!instance)
        return;
    if (durtion <= 0) {
        AddCache(instance);
        return;
    }
    // It no longer moves with what it hung on. It stays in its list and counts towards the limits
    // until its time is up.
    instance->GetTransform().SetParent(&activeFxRootTrans());
    instance->m_removeTime = engine::Clock::Time() + durtion;
    m_leaving.push_back(instance);
}

void FxManager::OnUpdate(float /*frameTime*/) {
    const auto isDue = [](const Ref<FxInstance>& leaving) {
        return !leaving || !leaving->m_removeTime || engine::Clock::Time() > *leaving->m_removeTime;
    };
    // Those that still wait keep their order in front. The due ones leave m_leaving before any is
    // given back, so the loop below doesn't depend on that list.
    const auto due = std::stable_partition(m_leaving.begin(), m_leaving.end(), std::not_fn(isDue));
    const Instances gone(due, m_leaving.end());
    m_leaving.erase(due, m_leaving.end());
    for (const Ref<FxInstance>& leaving : gone)
        AddCache(leaving);
}

bool FxManager::ParkUserSkill(FxInstance& instance) {
    // An effect that is fake or failed is not worth keeping, and a second one of the same name
    // goes back the usual way.
    if (!m_cacheUserSkillFx || instance.m_fxType != EFx_UserSkill || instance.empty() || m_userSkillFx[instance.Key()])
        return false;
    // The list holds a reference from the old life, which could no longer be matched after
    // BeginNewLife; SetState then books a new one. While parked it therefore still counts as real.
    Forget(instance);
    instance.Stop();
    instance.m_removeTime.reset();
    instance.m_logicDuration.reset();
    instance.m_fxResLoadedComplete = nullptr;
    instance.BeginNewLife();
    SetState(instance, instance.m_state);
    instance.GetTransform().SetParent(&activeFxRootTrans());
    instance.GetObject().SetActive(false);
    m_userSkillFx[instance.Key()] = instance;
    return true;
}

Ref<FxInstance> FxManager::TakeUserSkill(const std::string& fxName) {
    // Taking the entry out keeps the same holder from being given twice.
    const auto entry = m_userSkillFx.extract(fxName);
    const Ref<FxInstance> kept = entry ? entry.mapped() : Ref<FxInstance>();
    // It may have turned fake while it was parked. ParkUserSkill refuses an empty one, so AddCache
    // really gives it back here.
    if (!kept || kept->empty()) {
        AddCache(kept);
        return {};
    }
    kept->GetTransform().SetParent(&activeFxRootTrans());
    kept->GetTransform().SetLocalPlace(engine::Vector3(0), engine::NoRotation);
    kept->GetObject().SetActive(true);
    // Its load was cut off when it came back.
    if (!kept->m_loaded)
        kept->Load();
    return kept;
}

int FxManager::GetParticleCount(EFxType fxType, EFxStateType state) const {
    const auto& lists = m_instances[static_cast<std::size_t>(fxType)];
    if (state != EFxState_All)
        return static_cast<int>(lists[static_cast<std::size_t>(state)].size());
    // Real, fake and failed; EFxState_All has no list of its own.
    return static_cast<int>(lists[0].size() + lists[1].size() + lists[2].size());
}

std::vector<Ref<FxInstance>> FxManager::GetFxInstanceList(EFxType fxType, EFxStateType state) const {
    const auto& lists = m_instances[static_cast<std::size_t>(fxType)];
    if (state != EFxState_All)
        return lists[static_cast<std::size_t>(state)];
    // Handed out as a copy, so that callers can give back or rebook instances while they go
    // through it.
    Instances all;
    for (const Instances& list : lists)
        all.insert(all.end(), list.begin(), list.end());
    return all;
}

void FxManager::ClearType(EFxType fxType) {
    for (const Ref<FxInstance>& instance : GetFxInstanceList(fxType))
        AddCache(instance, false);
}

void FxManager::ClearByName(const std::string& particleKey, bool cache) {
    ForEachType([&](EFxType type) {
        for (const Ref<FxInstance>& instance : GetFxInstanceList(type)) {
            if (instance && instance->Key() == particleKey)
                AddCache(instance, cache);
        }
    });
}

void FxManager::ClearAllFx() {
    // With parking on, ClearType would park user skills instead of destroying them. The setting is
    // put back at the end.
    const bool keepsSkills = std::exchange(m_cacheUserSkillFx, false);
    ForEachType([this](EFxType type) { ClearType(type); });
    m_userSkillFx.clear();
    m_cacheUserSkillFx = keepsSkills;
}

void FxManager::PreloadRes(const std::string& key, EFxResPreloadType preloadType) {
    if (key.empty())
        return;
    const auto known = m_preloadFxInfoList.find(key);
    if (known != m_preloadFxInfoList.end()) {
        // The lower of the two values stays, and nothing is loaded a second time.
        known->second = std::min(known->second, preloadType);
        return;
    }
    // One that is still to be downloaded would count as one that can't be had.
    if (MiniClientResManager::GetInstance().CheckFxRes(key, true))
        Resource::FxResManager::GetInstance().LoadRes(key, nullptr);
    if (preloadType != EFxResPreloadType::EFxResPreload_Default)
        m_preloadFxInfoList[key] = preloadType;
}

void FxManager::RemovePreloadRes() {
    // Drops the entries only; what was loaded is not released here.
    std::erase_if(m_preloadFxInfoList,
                  [](const auto& entry) { return entry.second != EFxResPreloadType::EFxResPreload_Always; });
}

void FxManager::Hide(Hidden what, bool hide) {
    // Several changes before the next UpdateAllDisable cost a single pass, and a repeated one
    // costs none.
    if (std::exchange(m_hidden[static_cast<std::size_t>(what)], hide) != hide)
        m_updateDisableFx = true;
}

void FxManager::UpdateAllDisable() {
    if (CountReal(FxRules::CountsAsSkill) < s_MaxSkillEffect)
        s_FrameSkillFake = false;
    if (!std::exchange(m_updateDisableFx, false))
        return;
    constexpr std::pair<Hidden, std::uint32_t> Switches[] = {{Hidden::Players, FxRules::OfPlayers},
                                                             {Hidden::Mounts, FxRules::OfMounts},
                                                             {Hidden::Wings, FxRules::OfWings},
                                                             {Hidden::OwnFacade, FxRules::OfOwnFacade},
                                                             {Hidden::OtherFacades, FxRules::OfOtherFacades}};
    // Kept for comparison, so that only types whose state changes are touched.
    const auto before = m_isDisabled;
    ForEachType([&](EFxType type) {
        // AlwaysShown holds against Hidden::All alone; one of the single switches can still hide
        // such a type.
        bool isHidden = IsHidden(Hidden::All) && !FxRules::Has(type, FxRules::AlwaysShown);
        for (const auto& [what, rule] : Switches)
            isHidden |= IsHidden(what) && FxRules::Has(type, rule);
        m_isDisabled[static_cast<std::size_t>(type)] = isHidden;
    });
    const auto changeWhere = [&](bool isHidden, void (FxManager::*change)(EFxType)) {
        ForEachType([&](EFxType type) {
            const auto index = static_cast<std::size_t>(type);
            if (before[index] != isHidden && m_isDisabled[index] == isHidden)
                (this->*change)(type);
        });
    };
    // All of m_isDisabled must be up to date by now, because ChangeFxToActive asks IsUseFake,
    // which reads it.
    changeWhere(false, &FxManager::ChangeFxToActive);
    changeWhere(true, &FxManager::ChangeFxToFake);
}

void FxManager::ChangeFxToFake(EFxType fxType) {
    const Instances real = GetFxInstanceList(fxType, EFxState_Real);
    // Backwards, so that the order turns round: A, B, C are booked as C, B, A. ChangeFxToActive
    // goes backwards as well and brings A back first when there isn't room for all.
    for (auto instance = real.rbegin(); instance != real.rend(); ++instance) {
        (*instance)->UnLoadRes();
        SetState(**instance, EFxState_Fake);
    }
}

void FxManager::ChangeFxToActive(EFxType fxType) {
    const Instances fake = GetFxInstanceList(fxType, EFxState_Fake);
    // Asked anew for each one, as every return may use up a place: for a type that counts towards
    // its own limit of 30, with 28 real and 5 fake, two come back. Those that were playing show
    // again once loaded.
    for (auto instance = fake.rbegin(); instance != fake.rend() && !IsUseFake(fxType); ++instance) {
        if (!MiniClientResManager::GetInstance().CheckFxRes((*instance)->Key(), true))
            continue;
        SetState(**instance, EFxState_Real);
        (*instance)->Load();
    }
}

void FxManager::DisableAllFx() {
    ForEachType([this](EFxType type) {
        // m_isDisabled is left alone, so effects requested later are still judged by IsUseFake.
        if (type != EFx_UI && type != EFx_TeleportFx)
            ChangeFxToFake(type);
    });
}

void FxManager::EnableAllFx() {
    ForEachType([this](EFxType type) {
        // Relies on the skill types standing together in the enumeration. Skills stay fake here,
        // and so do types that are hidden, since ChangeFxToActive asks IsUseFake.
        const bool isSkill = type >= EFx_UserSkill && type <= EFx_MonsterSkill;
        if (type != EFx_UI && type != EFx_TeleportFx && !isSkill)
            ChangeFxToActive(type);
    });
}

}
