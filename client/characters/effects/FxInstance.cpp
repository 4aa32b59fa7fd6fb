/*
 * A holder shows a particle object that arrives later: Play starts the clock and notes the wish to
 * be seen, and Show carries it out as soon as the object is there. UnLoadRes gives the object back
 * to FxResManager, and Clear prepares the holder for its next use. How long it lasts is worked out
 * from the start time whenever it is asked for.
 */
#include "client/characters/effects/FxInstance.h"

#include "client/characters/base/AnimatedEntity.h"
#include "client/characters/effects/FxManager.h"
#include "client/characters/effects/FxRules.h"
#include "client/core/base/OmbrinGame.h"
#include "client/resources/typed/FxResManager.h"
#include "engine/frame/Clock.h"

namespace Ombrin::Common {

using engine::Object;
using engine::Ref;
using engine::Transform;
using engine::Vector3;
using Resource::FxResManager;

namespace {

// Of an effect without particles.
constexpr float PlainDuration = 5;

// An effect of somebody else in a crowd shows less.
int LevelOf(EFxType fxType) {
    const int level = FxManager::s_FxLevel;
    // With level 2 and as many other players as s_UserFxPlayerCnt or more, the result is 1; level
    // 0 stays 0.
    const bool isLowered = !FxRules::Has(fxType, FxRules::NeverLowered) &&
                           AnimatedEntities::Get().OtherPlayerCount() >= FxManager::s_UserFxPlayerCnt;
    return isLowered && level > 0 ? level - 1 : level;
}

}

void FxInstance::Load() {
    m_loading = FxResManager::GetInstance().LoadRes(m_particleKey, engine::Bind<&FxInstance::OnFxResLoaded>(this));
}

bool FxInstance::OnFxResLoaded(const std::string& /*key*/, const Ref<Object>& loaded) {
    // True after a failure as well: it says that loading is over, not that there is something to
    // see.
    m_loaded = true;
    if (!loaded) {
        FxManager::GetInstance().SetState(*this, EFxStateType::EFxState_Failed);
        return false;
    }
    // Must come before the new object is stored, or that one would go straight back to the cache.
    UnLoadRes();
    m_particleObj = loaded;
    loaded->GetTransform().SetParent(&GetTransform(), engine::Keep::LocalPlace);
    loaded->GetTransform().SetLocalPlace(Vector3(0), engine::NoRotation);
    loaded->SetLayerOfTree(m_Layer);
    m_fxSetting = loaded->GetComponent<FxSetting>();
    m_mainParticleSystem = loaded->GetComponent<engine::ParticleSystem>();
    // Play may have come before the object did. Its start time stands, so a loading time of 1
    // second leaves 4 of 5.
    if (m_playing)
        Show();
    std::exchange(m_fxResLoadedComplete, nullptr)(*this);
    return true;
}

void FxInstance::UnLoadRes() {
    m_loading.Stop();
    m_fxSetting = nullptr;
    m_mainParticleSystem = nullptr;
    // Scales go back before the object does, so that the cache doesn't get it with those of
    // SetScaleOfAll.
    for (const auto& [place, scale] : std::exchange(m_ownScales, {})) {
        if (place)
            place->SetLocalScale(scale);
    }
    if (const Ref<Object> object = std::exchange(m_particleObj, nullptr))
        FxResManager::GetInstance().AddCache(m_particleKey, object);
}

void FxInstance::AddLoadedCallback(engine::Delegate<void(FxInstance&)> callback) {
    if (m_particleObj)
        callback(*this);
    else
        m_fxResLoadedComplete = std::move(callback);
}

void FxInstance::Play() {
    m_startTime = engine::Clock::Time();
    m_playing = true;
    if (m_particleObj)
        Show();
}

void FxInstance::Show() {
    if (m_fxSetting && m_fxType == EFxType::EFx_UI && FxManager::s_FxLevel > 0)
        m_fxSetting->ActiveAll();
    else if (m_fxSetting)
        m_fxSetting->ApplyFx(LevelOf(m_fxType));
    if (m_mainParticleSystem)
        m_mainParticleSystem->Play();
}

void FxInstance::Stop() {
    m_playing = false;
    if (m_mainParticleSystem)
        m_mainParticleSystem->Stop();
}

void FxInstance::LookAtTarget(Vector3 worldPosTarget) {
    if (m_particleObj)
        m_particleObj->GetTransform().LookAt(worldPosTarget);
}

void FxInstance::SetLayer(int layer) {
    if (std::exchange(m_Layer, layer) != layer)
        GetObject().SetLayerOfTree(layer);
}

void FxInstance::SetScaleOfAll(float scale) {
    for (const Ref<Transform>& place : GetObject().GetComponentsInChildren<Transform>(engine::Search::WithInactive)) {
        m_ownScales.emplace_back(place, place->LocalScale());
        place->SetLocalScale(Vector3(scale));
    }
}

void FxInstance::SetDuration(bool loop, float duration) {
    m_isLoop = loop;
    m_logicDuration = duration;
}

float FxInstance::duration() const {
    // While the object is still loading, and no duration was set, PlainDuration applies.
    return m_logicDuration.value_or(m_mainParticleSystem ? m_mainParticleSystem->plan.duration : PlainDuration);
}

float FxInstance::GetLeftTime() const {
    // Started at 10 for 3 seconds, it has 1 left at 12 and -1 at 14. As -1 also means endless,
    // IsEnd asks for that first.
    return IsEndless() ? -1 : static_cast<float>(m_startTime + duration() - engine::Clock::Time());
}

bool FxInstance::IsEnd() const {
    return !IsEndless() && GetLeftTime() < 0;
}

void FxInstance::Clear() {
    Stop();
    // Needs m_particleKey to name the object to the cache, so the key is cleared afterwards.
    UnLoadRes();
    m_particleKey.clear();
    m_state = EFxStateType::EFxState_Real;
    m_Layer = 0;
    GetObject().SetLayer(0);
    m_loaded = false;
    m_logicDuration.reset();
    m_isLoop = false;
    m_removeTime.reset();
    m_fxResLoadedComplete = nullptr;
}

void FxInstance::Destroyed() {
    // An empty key marks a holder that was already cleared, and so has nothing to give back.
    if (!OmbrinGame::is_playing || m_particleKey.empty())
        return;
    FxManager::GetInstance().Forget(*this);
    Clear();
}

}
