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
    const bool isLowered = !FxRules::Has(fxType, FxRules::NeverLowered) &&
                           AnimatedEntities::Get().OtherPlayerCount() >= FxManager::s_UserFxPlayerCnt;
    return isLowered && level > 0 ? level - 1 : level;
}

}

void FxInstance::Load() {
    m_loading = FxResManager::GetInstance().LoadRes(m_ParticleKey, engine::Bind<&FxInstance::OnFxResLoaded>(this));
}

bool FxInstance::OnFxResLoaded(const std::string& /*key*/, const Ref<Object>& loaded) {
    m_Loaded = true;
    if (!loaded) {
        FxManager::GetInstance().SetState(*this, EFxStateType::EFxState_Failed);
        return false;
    }
    UnLoadRes();
    m_ParticleObj = loaded;
    loaded->GetTransform().SetParent(&GetTransform(), engine::Keep::LocalPlace);
    loaded->GetTransform().SetLocalPlace(Vector3(0), engine::NoRotation);
    loaded->SetLayerOfTree(m_Layer);
    mFxSetting = loaded->GetComponent<FxSetting>();
    m_MainParticleSystem = loaded->GetComponent<engine::ParticleSystem>();
    if (m_Playing)
        Show();
    std::exchange(m_FxResLoadedComplete, nullptr)(*this);
    return true;
}

void FxInstance::UnLoadRes() {
    m_loading.Stop();
    mFxSetting = nullptr;
    m_MainParticleSystem = nullptr;
    for (const auto& [place, scale] : std::exchange(m_OwnScales, {})) {
        if (place)
            place->SetLocalScale(scale);
    }
    if (const Ref<Object> object = std::exchange(m_ParticleObj, nullptr))
        FxResManager::GetInstance().AddCache(m_ParticleKey, object);
}

void FxInstance::AddLoadedCallback(engine::Delegate<void(FxInstance&)> callback) {
    if (m_ParticleObj)
        callback(*this);
    else
        m_FxResLoadedComplete = std::move(callback);
}

void FxInstance::Play() {
    m_StartTime = engine::Clock::Time();
    m_Playing = true;
    if (m_ParticleObj)
        Show();
}

void FxInstance::Show() {
    if (mFxSetting && m_FxType == EFxType::EFx_UI && FxManager::s_FxLevel > 0)
        mFxSetting->ActiveAll();
    else if (mFxSetting)
        mFxSetting->ApplyFx(LevelOf(m_FxType));
    if (m_MainParticleSystem)
        m_MainParticleSystem->Play();
}

void FxInstance::Stop() {
    m_Playing = false;
    if (m_MainParticleSystem)
        m_MainParticleSystem->Stop();
}

void FxInstance::LookAtTarget(Vector3 worldPosTarget) {
    if (m_ParticleObj)
        m_ParticleObj->GetTransform().LookAt(worldPosTarget);
}

void FxInstance::SetLayer(int layer) {
    if (std::exchange(m_Layer, layer) != layer)
        GetObject().SetLayerOfTree(layer);
}

void FxInstance::SetScaleOfAll(float scale) {
    for (const Ref<Transform>& place : GetObject().GetComponentsInChildren<Transform>(engine::Search::WithInactive)) {
        m_OwnScales.emplace_back(place, place->LocalScale());
        place->SetLocalScale(Vector3(scale));
    }
}

void FxInstance::SetDuration(bool loop, float duration) {
    m_IsLoop = loop;
    m_LogicDuration = duration;
}

float FxInstance::duration() const {
    return m_LogicDuration.value_or(m_MainParticleSystem ? m_MainParticleSystem->plan.duration : PlainDuration);
}

float FxInstance::GetLeftTime() const {
    return IsEndless() ? -1 : static_cast<float>(m_StartTime + duration() - engine::Clock::Time());
}

bool FxInstance::IsEnd() const {
    return !IsEndless() && GetLeftTime() < 0;
}

void FxInstance::Clear() {
    Stop();
    UnLoadRes();
    m_ParticleKey.clear();
    m_State = EFxStateType::EFxState_Real;
    m_Layer = 0;
    GetObject().SetLayer(0);
    m_Loaded = false;
    m_LogicDuration.reset();
    m_IsLoop = false;
    m_RemoveTime.reset();
    m_FxResLoadedComplete = nullptr;
}

void FxInstance::Destroyed() {
    if (!OmbrinGame::is_playing || m_ParticleKey.empty())
        return;
    FxManager::GetInstance().Forget(*this);
    Clear();
}

}
