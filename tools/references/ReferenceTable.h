/*
 * Says as plain data which field of the sources refers to what. A row of ReferenceTable joins a
 * field to one of the Meanings, and a Meaning points either at another field, whose values are the
 * known ones, or at a kind of package. Rows form chains: PlaySound(403) leads to ConfAudio.id, and
 * ConfAudio.audio_name leads on to an audio package. Vocabularies and OnlyOnce hold rules of other
 * kinds, for the words that values begin with and for values that may not be repeated. Everything
 * is tied to the mentions by the text of a field's name, so the spelling must agree exactly.
 */
#pragma once

#include "client/resources/loading/BundleNames.h"

// The fields by which sources refer to one another, named as in Mentions.h.

// What has the value in this field, or else the package that is called so.
struct Meaning {
    // The field whose values count as known, spelled as Mentions builds it: the type of the record
    // without its package, a dot, and the field. It is empty in a Meaning that goes by package.
    // Each of the Meanings below sets just one of the two.
    std::string_view field;
    // EBundle_Invalid marks a Meaning that goes by field. A new one for a package has to set this
    // and leave the field empty; with neither it would point at nothing.
    Ombrin::EBundleType package = Ombrin::EBundleType::EBundle_Invalid;
    // How the package is called, with {0} in the place of the value. The default takes the value
    // as it is, while "icon/{0}" turns the icon "tea" into "icon/tea". It matters only beside a
    // kind of package.
    std::string_view name = "{0}";
};

// One step from a field to what its values name. A field with two meanings has two rows, as
// CfgPortal.scene_id has for CfgSceneSheet.id and for Scene.id, so a search by field must go on
// after the first match.
struct Reference {
    // Matches Mention::field, so each form from Mentions.h can stand here. The keys of
    // CfgPreloadConfig are named by the field that holds their record, because a key means a
    // panel's package in ui_res, a creature in creature_res and an effect's package in fx_res; the
    // type of the record alone might not tell these apart.
    std::string_view field;
    Meaning meaning;
};

namespace Meanings {

using enum Ombrin::EBundleType;

// These go by field. Panel and Style are found by a name and not by an id. Script has no record
// behind it: Mentions::ReadScripts makes Script.name from the modules and the script files, and
// files are entered by their ScriptPlace, so "a/b/C" is met there as "a_b/c". Scene and
// PlayedScene are two lists: a row below ties each Scene.id to a CfgSceneSheet.id, but none asks
// for the reverse.
constexpr Meaning Creature{"CfgCreatureSheet.id"}, Look{"CfgCreatureArtSheet.id"}, Scene{"CfgSceneSheet.id"},
    PlayedScene{"Scene.id"}, Entity{"PBEntityData.entity_id"}, Drop{"Drop.id"}, Item{"CfgItemSheet.id"},
    Skill{"CfgSkillSheet.id"}, Stage{"CfgSkillLogicSheet.id"}, Expression{"CfgSkillExpressSheet.id"},
    Special{"ConfSkillSpecial.id"}, Buff{"CfgBuffSheet.id"}, FxSet{"ConfAnimationFxSet.id"}, Sound{"ConfAudio.id"},
    States{"ConfFSMInfo.id"}, Poses{"CfgSimpleAniFsm.id"}, Steps{"CfgZoneStateEffect.id"}, Avatar{"CfgAvatarInfo.id"},
    TalkCamera{"CfgDialogCameraSheet.id"}, StageCamera{"CfgUISceneCameraSheet.id"}, Clothes{"CfgFashionSheet.id"},
    Model{"CfgModelSheet.id"}, Weapon{"CfgShenbing.id"}, Mount{"CfgMountSheet.id"}, Wings{"CfgWingSheet.id"},
    Pet{"CfgPetSheet.id"}, MagicWeapon{"CfgFabaoSheet.id"}, Cutscene{"CfgCutsceneInfo.id"},
    Panel{"CfgUIPanelInfo.name"}, Style{"CfgStyleInfo.name"}, Script{"Script.name"};

// These go by package, so their field is empty. SoundPackage takes the name of a package, whereas
// Sound takes the id of a ConfAudio record; ScenePackage and Scene differ in the same way. An
// Animator value names a group of packages, so one member has to speak for it: "wolf" becomes
// "wolf/stand", and a group without that member would not be found.
constexpr Meaning FxPackage{"", EBundle_Fx}, SoundPackage{"", EBundle_Audio}, ScenePackage{"", EBundle_Scene},
    CutscenePackage{"", EBundle_Cinema}, PanelPackage{"", EBundle_UIPrefab}, StagePackage{"", EBundle_UIScenePanel},
    Figure{"", EBundle_CharacterPrefab}, Bones{"", EBundle_CharacterBone}, Body{"", EBundle_CharacterMesh},
    Thing{"", EBundle_ItemPrefab}, Material{"", EBundle_Mat}, Icon{"", EBundle_UIIcon, "icon/{0}"},
    // Everybody can stand.
    Animator{"", EBundle_CharacterAnim, "{0}/stand"};

}

constexpr Reference ReferenceTable[] = {
    // Creatures, and what they do.
    {"CfgCreatureClientInfo.art_id", Meanings::Look},
    {"CfgCreatureClientInfo.attach_fx_id", Meanings::FxSet},
    {"CfgCreatureClientInfo.born_fx_id", Meanings::FxSet},
    {"CfgCreatureClientInfo.death_fx_id", Meanings::FxSet},
    {"CfgCreatureSkill.skill_id", Meanings::Skill},
    {"CfgCreatureSheet.pickup_drop_id", Meanings::Drop},
    {"CfgGatherData.drop_id", Meanings::Drop},
    {"CfgCreatureArtSheet.prefab_name", Meanings::Figure},
    {"CfgCreatureArtSheet.animator_name", Meanings::Animator},
    {"CfgCreatureArtSheet.fsm_id", Meanings::States},
    {"CfgCreatureArtSheet.attach_fx_id", Meanings::FxSet},
    {"CfgCreatureArtSheet.born_fx_id", Meanings::FxSet},
    {"CfgCreatureArtSheet.death_fx_id", Meanings::FxSet},
    {"CfgCreatureArtSheet.avatar_id", Meanings::Avatar},
    {"CfgCreatureArtSheet.zone_effect_id", Meanings::Steps},
    {"CfgCreatureArtSheet.dialog_camera_id", Meanings::TalkCamera},
    {"ConfFSMInfo.basic_ids", Meanings::States},
    {"ConfFSMStateInfo.audio", Meanings::Sound},
    {"CfgPlayerNpcFsmInfo.fsm_id", Meanings::States},
    {"CfgNPCBehaviourInfo.npc_sheet_id", Meanings::Creature},
    {"CfgNPCBehaviourInfo.map_id_list", Meanings::Scene},
    {"ConfMonsterInfo.scene_id", Meanings::Scene},
    {"ConfMonsterInfo.npc_id", Meanings::Creature},

    // Skills, effects and sounds.
    {"CfgSkillSheet.skill_stage", Meanings::Stage},
    {"ConfSkillUI.icon", Meanings::Icon},
    {"CfgSkillLogicSheet.skill_id", Meanings::Skill},
    {"CfgSkillLogicSheet.skill_show_id", Meanings::Expression},
    {"CfgSkillLogicSheet.skill_show_id_jifei", Meanings::Expression},
    {"CfgSExpressSpec.speciaID", Meanings::Special},
    {"ConfAnimationFxSet.specialEffectID_list", Meanings::Special},
    {"ConfEffect.fx_Name", Meanings::FxPackage},
    {"ConfAudio.audio_name", Meanings::SoundPackage},
    {"CfgZoneEffect.audio", Meanings::Sound},
    {"CfgBuffSheet.icon_name", Meanings::Icon},
    {"CfgBuffSheet.buff_show_afxid", Meanings::FxSet},
    {"CfgBuffSheet.buff_delete_afxid", Meanings::FxSet},
    {"CfgBulletClientInfo.prefab_name", Meanings::Figure},
    {"CfgBulletClientInfo.born_afx", Meanings::FxSet},
    {"CfgBulletClientInfo.attach_afx", Meanings::FxSet},
    {"CfgBulletClientInfo.dead_afx", Meanings::FxSet},
    {"CfgFightStatic.cd_end_effect", Meanings::FxPackage},
    {"CfgFightStatic.roll_afx_id", Meanings::FxSet},
    {"CfgXPActiveSkill.active_skill", Meanings::Skill},
    {"CfgXPActiveSkill.unactive_skill", Meanings::Skill},
    {"ConfHeadInfo.style", Meanings::Style},

    // Scenes and cutscenes.
    {"CfgSceneClient.scene_res", Meanings::ScenePackage},
    {"CfgSceneClient.music_id", Meanings::Sound},
    {"CfgSceneClient.cinema_id", Meanings::Cutscene},
    {"CfgCreatureInfo.sheet_id", Meanings::Creature},
    {"CfgScenePortalInfo.scene_id", Meanings::Scene},
    {"CfgPortal.scene_id", Meanings::Scene},
    {"CfgPortal.scene_id", Meanings::PlayedScene},
    {"CfgCutsceneInfo.res", Meanings::CutscenePackage},

    // What players wear, carry and lead.
    {"CfgPlayerTemplete.avatar_id", Meanings::Avatar},
    {"CfgPlayerTemplete.zone_effect_id", Meanings::Steps},
    {"CfgPlayerTemplete.dialog_camera_id", Meanings::TalkCamera},
    {"CfgPlayerTemplete.ride_dialog_camera_id", Meanings::TalkCamera},
    {"CfgPlayerTemplete.fly_dialog_camera_id", Meanings::TalkCamera},
    {"CfgPlayerGenderInfo.bone", Meanings::Bones},
    {"CfgPlayerGenderInfo.animator", Meanings::Animator},
    {"CfgPlayerGenderInfo.fsm_id", Meanings::States},
    {"CfgCreatePlayerStyleInfo.fashion_id", Meanings::Clothes},
    {"CfgCreatePlayerStyleInfo.weapon_id", Meanings::Weapon},
    {"CfgCreatePlayerStyleInfo.anim_id", Meanings::Poses},
    {"CfgCreatePlayerStyleInfo.afx_id", Meanings::FxSet},
    {"CfgSelectPlayerInfo.fsm_id", Meanings::Poses},
    {"CfgFashionInfo.id", Meanings::Clothes},
    {"CfgFashionModelInfo.model_id", Meanings::Model},
    {"CfgFashionModelInfo.attach_fx_id", Meanings::FxSet},
    {"CfgModelSheet.mesh", Meanings::Body},
    {"CfgModelSheet.mesh_mid", Meanings::Body},
    {"CfgModelMatSheet.mat_name", Meanings::Material},
    {"CfgShenbingClient.icon", Meanings::Icon},
    {"CfgShenbingClient.prefab", Meanings::Thing},
    {"CfgShenbingClient.fx_list", Meanings::FxSet},
    {"CfgShenbingClient.ui_scene_id", Meanings::StageCamera},
    {"CfgMountClientInfo.prefab_name", Meanings::Figure},
    {"CfgMountClientInfo.animator_name", Meanings::Animator},
    {"CfgMountClientInfo.avatar_id", Meanings::Avatar},
    {"CfgMountClientInfo.attach_fx_id", Meanings::FxSet},
    {"CfgMountClientInfo.show_afx_id", Meanings::FxSet},
    {"CfgMountClientInfo.hide_afx_id", Meanings::FxSet},
    {"CfgMountClientInfo.zone_effect_id", Meanings::Steps},
    {"CfgMountClientInfo.ui_scene_id", Meanings::StageCamera},
    {"CfgMountClientInfo.ui_simplefsm_id", Meanings::Poses},
    {"CfgWingClientInfo.prefab_name", Meanings::Figure},
    {"CfgWingClientInfo.animator_name", Meanings::Animator},
    {"CfgWingClientInfo.icon", Meanings::Icon},
    {"CfgWingClientInfo.effects", Meanings::FxSet},
    {"CfgWingClientInfo.ui_scene_id", Meanings::StageCamera},
    {"CfgPetClientInfo.prefab_name", Meanings::Figure},
    {"CfgPetClientInfo.animator_name", Meanings::Animator},
    {"CfgPetClientInfo.avatar_id", Meanings::Avatar},
    {"CfgPetClientInfo.fsm_id", Meanings::States},
    {"CfgPetClientInfo.icon", Meanings::Icon},
    {"CfgPetClientInfo.effects", Meanings::FxSet},
    {"CfgPetClientInfo.ui_scene_id", Meanings::StageCamera},
    {"CfgPetClientInfo.ui_simplefsm_id", Meanings::Poses},
    {"CfgPetSkill.skill_id", Meanings::Skill},
    {"CfgFabaoClientInfo.prefab_name", Meanings::Figure},
    {"CfgFabaoClientInfo.animator_name", Meanings::Animator},
    {"CfgFabaoClientInfo.icon", Meanings::Icon},
    {"CfgFabaoClientInfo.afx_id", Meanings::FxSet},
    {"CfgFabaoClientInfo.ui_scene_id", Meanings::StageCamera},
    {"CfgMountConfig.default_mount_id", Meanings::Mount},
    {"CfgPetConfig.default_pet_id", Meanings::Pet},
    {"CfgFabaoConfig.default_fabao_id", Meanings::MagicWeapon},
    {"CfgItemClient.icon", Meanings::Icon},
    {"CfgItemClient.drop_mesh", Meanings::Thing},
    {"CfgItemClient.drop_fx", Meanings::FxSet},
    {"CfgItemClient.drop_audio", Meanings::Sound},
    {"CfgItemEntityConfig.pick_afx_id", Meanings::FxSet},
    {"CfgFlyHudConfig.fly_effect", Meanings::FxPackage},

    // Panels.
    {"CfgUIPanelInfo.name", Meanings::PanelPackage},
    {"CfgUIPanelInfo.ui_scene_bg", Meanings::StagePackage},
    {"CfgUIPanelInfo.open_audio", Meanings::Sound},
    {"CfgUIPanelInfo.bg_music_id", Meanings::Sound},
    {"CfgUISceneCameraInfo.panelName", Meanings::Panel},
    {"ConfUIScenePreLoad.scenename", Meanings::StagePackage},
    {"CfgZhanhunClient.ui_scene_camera_id", Meanings::StageCamera},

    // What is loaded early, and what stands in for the rest.
    {"CfgPreloadConfig.sta_ui_res", Meanings::PanelPackage},
    {"CfgPreloadConfig.sta_creature_id", Meanings::Creature},
    {"CfgPreloadConfig.sta_fx_res", Meanings::FxPackage},
    {"CfgPreloadConfig.ui_res.key", Meanings::PanelPackage},
    {"CfgPreloadConfig.creature_res.key", Meanings::Creature},
    {"CfgPreloadConfig.fx_res.key", Meanings::FxPackage},
    {"CfgPreloadConfig.cache_npc_res.key", Meanings::Figure},
    {"CfgMiniClientConfig.def_mount_id", Meanings::Mount},
    {"CfgMiniClientConfig.def_pet_id", Meanings::Pet},
    {"CfgMiniClientConfig.def_wing_id", Meanings::Wings},
    {"CfgMiniClientConfig.def_fabao_id", Meanings::MagicWeapon},
    {"CfgDefWeaponInfo.id", Meanings::Weapon},
    {"CfgDefNpcInfos.def_npc_id", Meanings::Creature},
    {"CfgDefNpcInfo.id", Meanings::Creature},

    // The server's world.
    {"World.skill", Meanings::Skill},
    {"World.roll", Meanings::Skill},
    {"Scene.id", Meanings::Scene},
    {"Arrival.from", Meanings::Scene},
    {"Moment.entity_id", Meanings::Entity},
    {"Drop.Thing.sheet", Meanings::Item},
    {"PBEntityData.sheet_id", Meanings::Creature},
    {"PBRoleMainData.shenbing_id", Meanings::Weapon},
    {"PBRoleMainData.wing_id", Meanings::Wings},
    {"PBRoleMainData.mount_id", Meanings::Mount},
    {"PBRoleMainData.pet_id", Meanings::Pet},
    {"PBRoleMainData.fabao_id", Meanings::MagicWeapon},
    {"PBFashionShowData.id", Meanings::Clothes},
    {"Progress.scene_id", Meanings::Scene},
    {"Progress.mount", Meanings::Mount},
    {"Progress.wings", Meanings::Wings},
    {"Progress.pet", Meanings::Pet},
    {"Progress.magic_weapon", Meanings::MagicWeapon},

    // Packages that name others for the game to find.
    {"Ombrin.NodeLevelInfo.fx.fx", Meanings::FxPackage},
    {"Ombrin.Flock.model", Meanings::Figure},
    {"Ombrin.Common.CutsceneNpc.model", Meanings::Figure},
    {"Ombrin.Common.CutsceneNpc.animatorName", Meanings::Animator},
    {"Ombrin.Common.CutsceneFx.fx", Meanings::FxPackage},

    // Scripts.
    {"require", Meanings::Script},
    {"icon", Meanings::Icon},
    {"SetImageIcon", Meanings::Icon},
    {"PlaySound", Meanings::Sound},
    {"PlayCutscene", Meanings::Cutscene},
    {"opens", Meanings::Panel},
    {"Panels.Open", Meanings::Panel},
    {"Panels.OpenWith", Meanings::Panel},
    {"Panels.Close", Meanings::Panel},
};

// Fields that begin with one of a few words: "hurt#30". devserver/game/Fights.h tells what they do.
struct Vocabulary {
    // Spelled as in Reference, but its values are texts that begin with a word, not ids.
    std::string_view field;
    // Only the words, without what follows them: "hurt#30" goes by "hurt". Mentions splits at
    // commas, so "hurt#30,push#2" arrives as two values, each with a word of its own. A word that
    // the game learns has to be entered here as well.
    std::vector<std::string> words;
};

// A vector that owns memory can't be a constexpr variable, so this is const and is filled at
// start-up, unlike the tables around it. Being inline, it is one array for all sources that
// include this header. Initializers of other globals should not read it, as it may not be filled
// yet.
inline const Vocabulary Vocabularies[] = {
    {"ConfSkillActionInfo.action_type", {"hurt", "heal", "state", "push", "leap", "roll"}},
    {"CfgSkillTargetActionInfo.area_type", {"there", "around", "self", "fly"}},
};

// Each value of these stands only once.
constexpr std::string_view OnlyOnce[] = {
    "CfgCutsceneInfo.id",
    "CfgScenePortalInfo.scene_id",
    "CfgUIPanelInfo.name",
    "CfgStyleInfo.name",
    "Scene.id",
    "PBEntityData.entity_id",
    "Drop.id",
};
