/*
 * Plays effects in the world, at once or one after the other, and counts blows until a pause ends
 * the row. A request gets its place when it is made, then starts or waits in the queue. OnUpdate
 * drives both halves: it removes effects that have ended, which lets waiting ones start, and
 * reports a changed count to the scripts.
 */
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
    // Only a loaded effect counts as playing, so a request that comes while another still loads
    // doesn't wait for it.
    if (needQueue && std::ranges::any_of(m_activeFxInstanceList, IsPlaying))
        m_activeSceneFxList.push_back(std::move(data));
    else
        PlaySceneFxImmediately(data);
}

bool SceneFxManager::PlaySceneFxImmediately(const SceneFxData& data) {
    const Ref<FxInstance> effect = FxManager::GetInstance().GetFxInstance(data.m_FxName, Common::EFxType::EFx_Scene);
    if (!effect)
        return false;
    effect->GetTransform().SetLocalPlace(data.m_pos, engine::NoRotation);
    m_activeFxInstanceList.push_back(effect);
    // The sound waits for the loading too, so that it begins with the picture. An empty instance
    // gets no callback, but is in the list, and Update clears it away.
    if (!effect->empty())
        effect->AddLoadedCallback(engine::Bind(this, [sound = data.m_audioID](FxInstance& loaded) {
            loaded.Play();
            SoundManager::GetInstance().PlaySound(sound);
        }));
    return true;
}

void SceneFxManager::Update() {
    // Goes backwards because entries are erased on the way. What PlayQueueSceneFx appends lands at
    // index i or above, so it is first looked at in the next Update.
    for (std::size_t i = m_activeFxInstanceList.size(); i-- > 0;) {
        const Ref<FxInstance> effect = m_activeFxInstanceList[i];
        // One that can't be shown gives way as one that has ended.
        if (effect && !effect->empty() && !(effect->isLoaded() && effect->IsEnd()))
            continue;
        if (effect)
            FxManager::GetInstance().AddCache(effect);
        m_activeFxInstanceList.erase(m_activeFxInstanceList.begin() + static_cast<std::ptrdiff_t>(i));
        PlayQueueSceneFx();
    }
}

void SceneFxManager::PlayQueueSceneFx() {
    bool isStarted = false;
    while (!isStarted && !m_activeSceneFxList.empty()) {
        // An entry that gives no effect is dropped and the next one tried. It is popped only after
        // the call, which reads it by reference.
        isStarted = PlaySceneFxImmediately(m_activeSceneFxList.front());
        m_activeSceneFxList.pop_front();
    }
}

void ScreenPromptManager::OnInit() {
    if (const auto* const common = Common::SettingMgr::GetInstance().common())
        m_attackResetTime = common->attack_reset_time();
}

void ScreenPromptManager::AddAttackCount(int num) {
    m_attackCount += num;
    // Each call moves the end of the row: with 3 seconds, blows at 10 and 12 keep the count until
    // just after 15.
    m_nextAttackResetTime = engine::Clock::Time() + m_attackResetTime;
}

void ScreenPromptManager::OnUpdate(float) {
    m_sceneFxManager.Update();
    if (m_attackCount > 0 && engine::Clock::Time() > m_nextAttackResetTime)
        m_attackCount = 0;
    // Compares with the count of the last update, so several blows in between are told once, as a
    // sum. A reset to 0 is told as well.
    if (std::exchange(m_oldAttackCount, m_attackCount) != m_attackCount)
        Common::ClientEvent::ClientEventManager::RaiseInLua(Common::ClientEvent::CE_ScreenMultiAttack, {m_attackCount});
}

}
