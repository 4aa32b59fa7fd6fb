#include "client/ui/game/prompts/ScreenPromptManager.h"

#include "client/characters/effects/FxManager.h"
#include "client/config/SettingMgr.h"
#include "client/core/base/ClientEventManager.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/platform/media/SoundManager.h"
#include "client/ui/game/prompts/EffectText.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

using Common::FxInstance;
using Common::FxManager;
using engine::Ref;
using engine::Vector3;

namespace {

Vector3 PlaceFor(std::int32_t entityID) {
    EntityManager& entities = EntityManager::GetInstance();
    if (const BaseEntity* const entity = entities.GetEntity(entityID))
        return entity->position() + entity->forward();
    const UserEntity* const user = entities.userEntity();
    return user ? user->position() : Vector3(1);
}

bool IsPlaying(const Ref<FxInstance>& effect) {
    return effect && !effect->empty() && effect->isLoaded();
}

}

void SceneFxManager::PlaySceneFx(const std::string& fxStr, std::int32_t entityID, bool needQueue) {
    if (fxStr.empty())
        return;
    const EffectText effect = EffectText::Parse(fxStr);
    SceneFxData data{effect.name, effect.sound, PlaceFor(entityID)};
    if (needQueue && std::ranges::any_of(m_ActiveFxInstanceList, IsPlaying))
        m_ActiveSceneFxList.push_back(std::move(data));
    else
        PlaySceneFxImmediately(data);
}

bool SceneFxManager::PlaySceneFxImmediately(const SceneFxData& data) {
    const Ref<FxInstance> effect = FxManager::GetInstance().GetFxInstance(data.m_FxName, Common::EFxType::EFx_Scene);
    if (!effect)
        return false;
    effect->GetTransform().SetLocalPlace(data.m_Pos, engine::NoRotation);
    m_ActiveFxInstanceList.push_back(effect);
    if (!effect->empty())
        effect->AddLoadedCallback(engine::Bind(this, [sound = data.m_AudioID](FxInstance& loaded) {
            loaded.Play();
            SoundManager::GetInstance().PlaySound(sound);
        }));
    return true;
}

void SceneFxManager::Update() {
    for (std::size_t i = m_ActiveFxInstanceList.size(); i-- > 0;) {
        const Ref<FxInstance> effect = m_ActiveFxInstanceList[i];
        // One that can't be shown gives way as one that has ended.
        if (effect && !effect->empty() && !(effect->isLoaded() && effect->IsEnd()))
            continue;
        if (effect)
            FxManager::GetInstance().AddCache(effect);
        m_ActiveFxInstanceList.erase(m_ActiveFxInstanceList.begin() + static_cast<std::ptrdiff_t>(i));
        PlayQueueSceneFx();
    }
}

void SceneFxManager::PlayQueueSceneFx() {
    bool isStarted = false;
    while (!isStarted && !m_ActiveSceneFxList.empty()) {
        isStarted = PlaySceneFxImmediately(m_ActiveSceneFxList.front());
        m_ActiveSceneFxList.pop_front();
    }
}

void ScreenPromptManager::OnInit() {
    if (const auto* const common = Common::SettingMgr::GetInstance().common())
        m_AttackResetTime = common->attack_reset_time();
}

void ScreenPromptManager::AddAttackCount(int num) {
    m_AttackCount += num;
    m_NextAttackResetTime = engine::Clock::Time() + m_AttackResetTime;
}

void ScreenPromptManager::OnUpdate(float) {
    m_SceneFxManager.Update();
    if (m_AttackCount > 0 && engine::Clock::Time() > m_NextAttackResetTime)
        m_AttackCount = 0;
    if (std::exchange(m_OldAttackCount, m_AttackCount) != m_AttackCount)
        Common::ClientEvent::ClientEventManager::RaiseInLua(Common::ClientEvent::CE_ScreenMultiAttack, {m_AttackCount});
}

}
