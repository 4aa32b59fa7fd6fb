/*
 * Moves the arena's clock, steps the units by it, and answers lookups in the level's tables.
 * Created publishes the object in ArenaContext, where ZarnScene's Created expects it; Started then
 * settles the highest level and sets the clock. Within a frame the time moves first, then sound
 * slots are freed by it, then the units are updated, and PostUpdate follows late in the frame.
 * SetPasused halts all of this and tells the units. Sounds and effects are started on request,
 * with the same clock deciding when a sound's slot is free again.
 */
#include "client/arena/stage/ZarnSceneManager.h"

#include "client/arena/base/ArenaContext.h"
#include "client/arena/base/ObjectPoolManager.h"
#include "client/arena/stage/CameraControl.h"
#include "client/arena/stage/Collectible.h"
#include "client/resources/startup/ServerManager.h"
#include "client/ui/loading/UILoadingPanel.h"
#include "engine/frame/Clock.h"

namespace Vortak {

namespace {

constexpr float EffectSeconds = 2;

}

void ZarnSceneManager::Created() {
    ArenaContext::Get().manager = this;
}

void ZarnSceneManager::Started() {
    // A new role's first game begins behind the loading screen.
    Ombrin::UILoadingPanel* const loading = Ombrin::UILoadingPanel::Instance();
    if (Ombrin::ServerManager::instance().firstGame && loading)
        loading->CloseDirect(false);
    ArenaContext::Get().isInZarnGame = true;
    if (levelExps) {
        // The table can only raise the designer's number: with MaxLevel 30, rows up to 25 leave it
        // at 30, and rows up to 40 make it 40.
        for (const LevelExp& entry : levelExps->levelExps)
            MaxLevel = std::max(MaxLevel, entry.Level);
    }
    // From here on EachFrame adds frame times instead of reading the real clock, so a pause leaves
    // no jump in CurrTime.
    CurrTime = engine::Clock::RealTime();
}

void ZarnSceneManager::EachFrame() {
    if (m_isPaused)
        return;
    // A pause returns before this, so DeltaTime then keeps the value of the last running frame and
    // does not drop to 0.
    DeltaTime = engine::Clock::FrameTime();
    CurrTime += DeltaTime;
    m_hitSounds.Free(CurrTime);
    m_collectSounds.Free(CurrTime);
    m_skillSounds.Free(CurrTime);
    ArenaContext::Get().units.Update(DeltaTime);
}

void ZarnSceneManager::LateInFrame() {
    if (!m_isPaused)
        ArenaContext::Get().units.PostUpdate();
}

void ZarnSceneManager::SetPasused(bool isPaused) {
    m_isPaused = isPaused;
    // Adds 1 for a pause and 0 for a resume, so the count never falls. After two pauses and one
    // resume it is 2 and the arena runs: a single resume ends them both.
    m_pauseCount += isPaused;
    ArenaContext::Get().units.Pause(isPaused);
}

int ZarnSceneManager::GetLevelExp(int level) const {
    // Asked before the table, so the limit holds even without one. With MaxLevel 30, level 30
    // gives -1 and level 29 the number in its row.
    if (level >= MaxLevel)
        return -1;
    if (!levelExps)
        return 0;
    const auto found = std::ranges::find(levelExps->levelExps, level, &LevelExp::Level);
    return found == levelExps->levelExps.end() ? 0 : found->Exp;
}

void ZarnSceneManager::OnPlayerPowerChanged(int power) const {
    const engine::Ref<UnitPlayer> player = ArenaContext::Get().Player();
    if (!player)
        return;
    // The factors are replaced, not multiplied, so repeated calls do not add up. Without a player
    // nothing is kept for later; the call has to be made again once he exists.
    const PowerAttack factors = powerAttack ? powerAttack->At(power) : PowerAttack();
    player->powerAttackMul = factors.AttackMul;
    player->powerHPMul = factors.HPMul;
}

ZarnSceneManager::Template ZarnSceneManager::At(const Templates& templates, int index) {
    // A negative index wraps to a huge number, so one comparison guards both ends. The -1 that
    // GetCollectIdxById gives without a table thus ends as no template.
    const auto place = static_cast<std::size_t>(index);
    return place < templates.size() ? templates[place] : nullptr;
}

int ZarnSceneManager::GetCollectIdxById(int id) const {
    return collects ? collects->IndexOf(id) : -1;
}

ZarnSceneManager::Template ZarnSceneManager::GetCollect(int position) const {
    return collects ? At(collects->objList, position) : nullptr;
}

void ZarnSceneManager::CamZoom(float zoom) const {
    if (!CamControl)
        return;
    // Nothing here turns this off again, so it stays on after the first zoom.
    CamControl->enableDynamicZoom = true;
    CamControl->defaultZoom = zoom;
}

void ZarnSceneManager::PlayHitSound() {
    // EachFrame frees no slots during a pause, so sounds begun then would hold theirs until it
    // ends.
    if (!m_isPaused)
        m_hitSounds.Play(GetTransform(), OnHitAudio, CurrTime);
}

void ZarnSceneManager::PlayCollectSound() {
    if (!m_isPaused)
        m_collectSounds.Play(GetTransform(), OnCollectAudio, CurrTime);
}

void ZarnSceneManager::PlaySkillSound(int index) {
    const auto place = static_cast<std::size_t>(index);
    if (place < SkillAudio.size())
        m_skillSounds.Play(GetTransform(), SkillAudio[place], CurrTime);
}

void ZarnSceneManager::PlayDieEffect(engine::Vector3 place) const {
    if (DieEffect && !m_isPaused)
        ObjectPoolManager::Spawn(DieEffect, place, engine::NoRotation, EffectSeconds);
}

void ZarnSceneManager::PlaySpwanEffect(engine::Vector3 place) const {
    if (SpawnEffect && !m_isPaused)
        ObjectPoolManager::Spawn(SpawnEffect, place, engine::NoRotation, EffectSeconds);
}

void ZarnSceneManager::Fields(engine::FieldList& fields) {
    fields.Add("DamageMax", &ZarnSceneManager::DamageMax);
    fields.Add("DamageMin", &ZarnSceneManager::DamageMin);
    fields.Add("DamgeMul", &ZarnSceneManager::DamgeMul);
    fields.Add("DamageFloatCeil", &ZarnSceneManager::DamageFloatCeil);
    fields.Add("DamageFloatFloor", &ZarnSceneManager::DamageFloatFloor);
    fields.Add("Bullets", &ZarnSceneManager::Bullets);
    fields.Add("StaticTargetPos", &ZarnSceneManager::StaticTargetPos);
    fields.Add("explodeEffect", &ZarnSceneManager::explodeEffect);
    fields.Add("bornEffect", &ZarnSceneManager::bornEffect);
    fields.Add("sceneItems", &ZarnSceneManager::sceneItems);
    fields.Add("effetcts", &ZarnSceneManager::effetcts);
    fields.Add("collects", &ZarnSceneManager::collects);
    fields.Add("skills", &ZarnSceneManager::skills);
    fields.Add("levelExps", &ZarnSceneManager::levelExps);
    fields.Add("powerAttack", &ZarnSceneManager::powerAttack);
    fields.Add("cam", &ZarnSceneManager::cam);
    fields.Add("BossWalls", &ZarnSceneManager::BossWalls);
    fields.Add("CamControl", &ZarnSceneManager::CamControl);
    fields.Add("DieEffect", &ZarnSceneManager::DieEffect);
    fields.Add("ImmuEffect", &ZarnSceneManager::ImmuEffect);
    fields.Add("SpawnEffect", &ZarnSceneManager::SpawnEffect);
    fields.Add("OnCollectAudio", &ZarnSceneManager::OnCollectAudio);
    fields.Add("OnHitAudio", &ZarnSceneManager::OnHitAudio);
    fields.Add("SkillAudio", &ZarnSceneManager::SkillAudio);
    fields.Add("MaxLevel", &ZarnSceneManager::MaxLevel);
    fields.Add("FreeExpPoints", &ZarnSceneManager::FreeExpPoints);
    fields.Add("usePhysic", &ZarnSceneManager::usePhysic);
}

}
