/*
 * Loads effects, panels, cutscenes, models and creatures ahead of their use, as the configuration
 * lists them for login, character creation, a scene, a task or an AI. The work itself is done by
 * neighbours such as PreloadOwners and CharacterServices; this code chooses what they get, by
 * level, occupation, weapon or task status. Hidden actors that are to be removed later are kept in
 * two maps, one for creatures and one for previews in character creation, each with its own way of
 * clearing. Packages found missing on the way are moved forward in the download.
 */
#include "client/resources/preload/PreloadResManager.h"

#include "client/config/CurrentScene.h"
#include "client/config/PlayerConfigManager.h"
#include "client/config/SheetCfgManager.h"
#include "client/config/XmlCfgManager.h"
#include "client/core/neighbours/EntityServices.h"
#include "client/core/neighbours/PanelServices.h"
#include "client/resources/loading/ResourceProcessor.h"
#include "client/resources/partial/MiniClientManager.h"
#include "engine/base/Text.h"
#include "schema/config/creature.pb.h"
#include "schema/config/effect.pb.h"
#include "schema/config/scene.pb.h"
#include "schema/config/state_machine.pb.h"

namespace Ombrin {

using namespace Common::Config;
using Common::FindSheet;
using enum EFxResPreloadType;

namespace {

template <class List>
void PreloadFxResList(const List& effects, EFxResPreloadType type = EFxResPreload_Default) {
    for (const std::string& effect : effects)
        CharacterServices::Get().PreloadFx(effect, type);
}

template <class List>
void PreloadCinemaResList(const List& cutscenes) {
    for (const int id : cutscenes)
        PreloadOwners::Get().PreloadCutscene(id);
}

// Those of the player's occupation, and of the weapon. Of several entries the first counts.
template <class EffectList, class CutsceneList>
void PreloadForPlayer(const EffectList& effects, const CutsceneList& cutscenes) {
    const std::optional<UserFacts> user = EntityServices::Get().User();
    // Without a user there is no occupation to compare, so nothing is preloaded.
    if (!user)
        return;
    const auto isOfPlayer = [&](const auto& entry) { return entry.occ() == user->occupation; };
    if (const auto* const own = FindFirst(effects, isOfPlayer)) {
        PreloadFxResList(own->fx_res());
        // The weapon's effects come on top of those of the occupation, and are looked for only
        // inside the occupation's entry.
        const auto* const ofWeapon = FindFirst(
            own->weapon_fx(), [&](const auto& entry) { return entry.weapon_occu() == user->weaponOccupation; });
        if (ofWeapon)
            PreloadFxResList(ofWeapon->fx_res());
    }
    if (const auto* const own = FindFirst(cutscenes, isOfPlayer))
        PreloadCinemaResList(own->cinema_id());
}

// The actor must exist; both callers test that first. The number is a creature's id or an
// occupation, so creature 3 and the preview of occupation 3 are both called preload_creature_3.
void Hide(const PreloadOwners::Actor& actor, int number) {
    actor->SetName(engine::Format("preload_creature_{0}", number));
    actor->SetActive(false);
}

void RemoveAll(std::map<int, PreloadOwners::Actor>& actors) {
    // The map is empty before the first actor is removed; the loop runs over the old content,
    // which lives until the loop ends.
    for (const auto& [id, actor] : std::exchange(actors, {}))
        PreloadOwners::Get().RemoveActor(actor);
}

}

void PreloadResManager::OnInit() {
    using namespace Common::ClientEvent;
    // One handler serves all three, so each of these events must carry the task's id and its
    // status as its first two integers.
    for (const ClientEventID event : {CE_Task_InitNotify, CE_Task_DataChange, CE_Task_Remove})
        ClientEventManager::GetInstance().RegisterEvent(event,
                                                        engine::Bind<&PreloadResManager::TaskToPreloadRes>(this));
}

const CfgPreloadConfig* PreloadResManager::cfgPreloadConfig() {
    // A missing configuration is not remembered as such: while the pointer is null, each call
    // looks again. Callers test the result once and use the member directly after that.
    if (!m_cfgPreloadConfig)
        m_cfgPreloadConfig = Common::XmlCfgManager::GetInstance().GetXmlConfigByName<CfgPreloadConfig>("preload_cfg");
    return m_cfgPreloadConfig;
}

void PreloadResManager::LoginPreloadRes() {
    // The first call raises the flag, and later ones end here while it is up.
    if (std::exchange(m_staGameHasPreloadRes, true) || !cfgPreloadConfig())
        return;
    for (const std::string& panel : m_cfgPreloadConfig->sta_ui_res())
        PanelServices::Get().PreloadPanel(panel);
    PreloadFxResList(m_cfgPreloadConfig->sta_fx_res(), EFxResPreload_Always);
    // Without autoRemove these creatures don't enter the map, so Clear leaves them alone when a
    // scene is entered.
    for (const int id : m_cfgPreloadConfig->sta_creature_id())
        PreloadCreature(id, false);
    PreloadOwners::Get().KeepAllBones(m_cfgPreloadConfig->cache_bone_res());
}

void PreloadResManager::PreloadCreature(int id, bool autoRemove) {
    // Ids below 1, creatures already in the map and ids without a sheet all become null and end
    // here.
    const auto* const creature = id < 1 || m_preloadActorList.contains(id) ? nullptr : FindSheet<CfgCreatureSheet>(id);
    if (!creature)
        return;
    std::vector<std::string> missing;
    const PreloadOwners::Actor actor = PreloadOwners::Get().CreateCreature(*creature, missing);
    if (!actor)
        return;
    // The figure is kept although parts of it are absent; their packages are only asked for
    // sooner.
    if (!missing.empty())
        MiniClientManager::GetInstance().RaiseResPriority(missing);
    Hide(actor, id);
    if (autoRemove)
        m_preloadActorList[id] = actor;
}

void PreloadResManager::PreLoadCreatePlayerRes() {
    const auto& players = Common::PlayerConfigManager::GetInstance();
    for (const CfgCreatePlayerInfo& info : players.GetCreateInfos()) {
        for (const CfgCreatePlayerStyleInfo& style : info.style_info())
            PreLoadCreateInfo(info.occu(), style);
    }
    PreloadFxResList(players.GetCreatePreloadFxs(), EFxResPreload_External);
}

void PreloadResManager::PreLoadCreateInfo(int occu, const CfgCreatePlayerStyleInfo& info) {
    // This switch covers the whole style, its effects and state effects included.
    if (!info.preload())
        return;
    PreloadOwners& owners = PreloadOwners::Get();
    if (!info.prefab().empty()) {
        std::vector<std::string> missing;
        const std::string path = Common::Resource::ResourceProcessor::GetInstance().GetResPath(
            info.prefab(), EBundleType::EBundle_CharacterPrefab);
        // A model whose packages are absent is not preloaded; its packages move forward in the
        // download instead.
        if (MiniClientManager::GetInstance().CheckResExistByPath(path, missing, true))
            owners.PreloadModel(info.prefab());
        else
            MiniClientManager::GetInstance().RaiseResPriority(missing);
        // Tested apart from the model, so the animation can be preloaded while the model is still
        // missing. Prefab "a" with animation "run" gives the key "a/run".
        if (!info.animation().empty() && owners.HasAnimation(info.prefab(), info.animation()))
            owners.PreloadAnimation(info.prefab() + "/" + info.animation());
    } else if (!m_preloadCreateRoleList.contains(occu)) {
        // A style without a prefab gets a whole preview, one for each occupation: once one is in
        // the map, further such styles of that occupation make no other.
        if (const PreloadOwners::Actor preview = owners.CreateRolePreview(occu, info)) {
            Hide(preview, occu);
            m_preloadCreateRoleList[occu] = preview;
        }
    }
    PreloadAfx(FindSheet<ConfAnimationFxSet>(info.afx_id()), EFxResPreload_Default);
    const auto* const states = info.anim_id() < 1 ? nullptr : FindSheet<CfgSimpleAniFsm>(info.anim_id());
    // The test of the pointer in the condition lets the loop end at once when there is no sheet.
    for (int i = 0; states && i < states->state_list_size(); ++i) {
        for (const int id : states->state_list(i).effect_list()) {
            if (const auto* const effect = FindSheet<ConfEffect>(id))
                CharacterServices::Get().PreloadFx(effect->fx_name(), EFxResPreload_Default);
        }
    }
}

void PreloadResManager::ClearPreLoadCreateInfo() {
    RemoveAll(m_preloadCreateRoleList);
}

void PreloadResManager::EnterGameScenePreloadRes() {
    // Done before the tests below, so the creatures and effects of the last scene go even when
    // nothing new can be chosen.
    Clear();
    const std::optional<UserFacts> user = EntityServices::Get().User();
    if (!user || !cfgPreloadConfig())
        return;
    const auto isForLevel = [&user](const CfgPreloadRes& entry) {
        // Both ends belong to the range: with 10 and 20, levels 10 and 20 fit and 21 does not.
        return entry.min_lv() <= user->role_lv && user->role_lv <= entry.max_lv();
    };
    for (const CfgPreloadRes& panel : m_cfgPreloadConfig->ui_res()) {
        // Panels go by the device and not by the player's level: an entry with min_lv 2 is
        // preloaded at device levels 0 to 2, but not at 3.
        if (panel.min_lv() >= PreloadOwners::Get().DeviceLevel())
            PanelServices::Get().PreloadPanel(panel.key());
    }
    for (const CfgPreloadRes& effect : m_cfgPreloadConfig->fx_res()) {
        if (isForLevel(effect))
            CharacterServices::Get().PreloadFx(effect.key(), EFxResPreload_External);
    }
    for (const CfgPreloadRes& creature : m_cfgPreloadConfig->creature_res()) {
        // A key that is no number becomes 0, which PreloadCreature turns away.
        if (isForLevel(creature))
            PreloadCreature(engine::ParseInteger32(creature.key()).value_or(0), true);
    }
    // With no models configured KeepModels is not called, and what it was told before still holds.
    // If there are some but none fits the level, it gets an empty list, and then no model is kept.
    if (m_cfgPreloadConfig->cache_npc_res().empty())
        return;
    std::vector<std::string> models;
    for (const CfgPreloadRes& model : m_cfgPreloadConfig->cache_npc_res()) {
        if (isForLevel(model))
            models.push_back(model.key());
    }
    PreloadOwners::Get().KeepModels(models);
}

// What the scene lists for everybody comes first, then the entries for the player's occupation and
// weapon.
void PreloadResManager::LoadSceneToPreloadRes() {
    const CfgSceneSheet& scene = CurrentScene();
    PreloadFxResList(scene.preload_fx_res());
    PreloadCinemaResList(scene.preload_cinema_id());
    PreloadForPlayer(scene.preload_fx(), scene.preload_cinema());
}

void PreloadResManager::TaskToPreloadRes(const Common::ClientEvent::ClientEvent& event) {
    OnTaskPreloadRes(event.GetParameter<int>(0), event.GetParameter<int>(1));
}

void PreloadResManager::OnTaskPreloadRes(int taskID, int taskStatusType) {
    // A status of 0 names nothing to preload, and neither does an id below 1.
    if (taskID <= 0 || taskStatusType == 0 || !cfgPreloadConfig())
        return;
    // An entry without statuses is passed over in favour of a later one with the same id. Once one
    // is chosen, only its statuses are searched, even if a later entry has the wanted one.
    const auto* const task = FindFirst(m_cfgPreloadConfig->task_preload(), [taskID](const CfgTaskPreloadRes& entry) {
        return entry.task_id() == taskID && entry.status_size() > 0;
    });
    const auto* const status =
        task ? FindFirst(task->status(), &CfgTaskStatusPreloadRes::task_status, taskStatusType) : nullptr;
    if (!status)
        return;
    PreloadFxResList(status->fx_res());
    PreloadCinemaResList(status->cinema_id());
    PreloadForPlayer(status->occu_fx(), status->cinema());
}

void PreloadResManager::OnAIPreloadRes(int cutsceneID, const std::string& fxStr) {
    for (const std::string_view effect : engine::Split(fxStr, ';')) {
        // Empty parts are skipped, so "a;;b;" preloads just a and b.
        if (!effect.empty())
            CharacterServices::Get().PreloadFx(std::string(effect), EFxResPreload_Default);
    }
    if (cutsceneID > 0)
        PreloadOwners::Get().PreloadCutscene(cutsceneID);
}

// The previews of character creation stay; ClearPreLoadCreateInfo removes those.
void PreloadResManager::Clear() {
    m_preLoadSkillList.clear();
    RemoveAll(m_preloadActorList);
    CharacterServices::Get().RemovePreloadFx();
}

}
