#include "client/arena/stage/ZarnSceneManager.h"

#include "client/arena/base/ArenaContext.h"
#include "client/arena/base/ObjectPoolManager.h"
#include "client/arena/stage/Collectible.h"
#include "engine/frame/Clock.h"

namespace Vortak {

void ZarnSceneManager::Created() {
    ArenaContext::Get().manager = this;
}

void ZarnSceneManager::Started() {
    ArenaContext::Get().isInZarnGame = true;
    if (levelExps) {
        for (const LevelExp& entry : levelExps->levelExps)
            MaxLevel = std::max(MaxLevel, entry.Level);
    }
    CurrTime = static_cast<float>(engine::Clock::RealTime());
}

void ZarnSceneManager::EachFrame() {
    if (m_isPaused)
        return;
    DeltaTime = engine::Clock::FrameTime();
    CurrTime += DeltaTime;
    ArenaContext::Get().units.Update(DeltaTime);
}

void ZarnSceneManager::LateInFrame() {
    if (!m_isPaused)
        ArenaContext::Get().units.PostUpdate();
}

void ZarnSceneManager::SetPasused(bool isPaused) {
    m_isPaused = isPaused;
    ArenaContext::Get().units.Pause(isPaused);
}

ZarnSceneManager::Template ZarnSceneManager::At(const Templates& templates, int index) {
    const auto place = static_cast<std::size_t>(index);
    return place < templates.size() ? templates[place] : nullptr;
}

int ZarnSceneManager::GetLevelExp(int level) const {
    if (level >= MaxLevel || !levelExps)
        return -1;
    const auto found = std::ranges::find(levelExps->levelExps, level, &LevelExp::Level);
    return found == levelExps->levelExps.end() ? 0 : found->Exp;
}

// From the last entry to the first, which is how the table is meant.
float ZarnSceneManager::ByPower(int power, float PowerAttack::*factor) const {
    if (!powerAttack)
        return 1;
    const auto& entries = powerAttack->powerAttack;
    const auto found = std::find_if(entries.rbegin(), entries.rend(),
                                    [power](const PowerAttack& entry) { return entry.Power <= power; });
    return found == entries.rend() ? 1 : *found.*factor;
}

int ZarnSceneManager::GetCollectIdxById(int id) const {
    if (!collects)
        return -1;
    const auto found = std::ranges::find_if(collects->objList, [id](const Template& pickUp) {
        const auto collectible = pickUp && pickUp->Root() ? pickUp->Root()->GetComponent<Collectible>() : nullptr;
        return collectible && collectible->ID == id;
    });
    return found == collects->objList.end() ? -1 : static_cast<int>(found - collects->objList.begin());
}

ZarnSceneManager::Template ZarnSceneManager::GetCollect(int position) const {
    return collects ? At(collects->objList, position) : nullptr;
}

engine::Ref<Ombrin::Rendering::Optimize::GPUAnimationData> ZarnSceneManager::GetBatchChr(int avatarId) const {
    const auto found = m_batchAnimInfo.find(avatarId);
    return found == m_batchAnimInfo.end() ? nullptr : found->second;
}

void ZarnSceneManager::PlayDieEffect(engine::Vector3 place) const {
    PlayEffect(DieEffect, place);
}

void ZarnSceneManager::PlaySpwanEffect(engine::Vector3 place) const {
    PlayEffect(SpawnEffect, place);
}

void ZarnSceneManager::PlayEffect(const Template& effect, engine::Vector3 place) const {
    constexpr float Seconds = 2;
    if (effect && !m_isPaused)
        ObjectPoolManager::Spawn(effect, place, engine::NoRotation, Seconds);
}

void LevelExp::Fields(engine::FieldList& fields) {
    fields.Add("Level", &LevelExp::Level);
    fields.Add("Exp", &LevelExp::Exp);
}

void AvatarLevelDB::Fields(engine::FieldList& fields) {
    fields.Add("levelExps", &AvatarLevelDB::levelExps);
}

void PowerAttack::Fields(engine::FieldList& fields) {
    fields.Add("Power", &PowerAttack::Power);
    fields.Add("AttackMul", &PowerAttack::AttackMul);
    fields.Add("HPMul", &PowerAttack::HPMul);
}

void AvatarPowerDB::Fields(engine::FieldList& fields) {
    fields.Add("powerAttack", &AvatarPowerDB::powerAttack);
}

void ZarnSceneManager::Fields(engine::FieldList& fields) {
    fields.Add("DamageMax", &ZarnSceneManager::DamageMax);
    fields.Add("DamageMin", &ZarnSceneManager::DamageMin);
    fields.Add("DamgeMul", &ZarnSceneManager::DamgeMul);
    fields.Add("DamageFloatCeil", &ZarnSceneManager::DamageFloatCeil);
    fields.Add("DamageFloatFloor", &ZarnSceneManager::DamageFloatFloor);
    fields.Add("Bullets", &ZarnSceneManager::Bullets);
    fields.Add("explodeEffect", &ZarnSceneManager::explodeEffect);
    fields.Add("bornEffect", &ZarnSceneManager::bornEffect);
    fields.Add("sceneItems", &ZarnSceneManager::sceneItems);
    fields.Add("StaticTargetPos", &ZarnSceneManager::StaticTargetPos);
    fields.Add("StaticTargetPosParent", &ZarnSceneManager::StaticTargetPosParent);
    fields.Add("BossWalls", &ZarnSceneManager::BossWalls);
    fields.Add("DieEffect", &ZarnSceneManager::DieEffect);
    fields.Add("ImmuEffect", &ZarnSceneManager::ImmuEffect);
    fields.Add("SpawnEffect", &ZarnSceneManager::SpawnEffect);
    fields.Add("effetcts", &ZarnSceneManager::effetcts);
    fields.Add("collects", &ZarnSceneManager::collects);
    fields.Add("skills", &ZarnSceneManager::skills);
    fields.Add("levelExps", &ZarnSceneManager::levelExps);
    fields.Add("powerAttack", &ZarnSceneManager::powerAttack);
    fields.Add("cam", &ZarnSceneManager::cam);
    fields.Add("OnCollectAudio", &ZarnSceneManager::OnCollectAudio);
    fields.Add("OnHitAudio", &ZarnSceneManager::OnHitAudio);
    fields.Add("SkillAudio", &ZarnSceneManager::SkillAudio);
    fields.Add("MaxLevel", &ZarnSceneManager::MaxLevel);
    fields.Add("FreeExpPoints", &ZarnSceneManager::FreeExpPoints);
}

}
