/*
 * Drives the two scenes that interface panels show behind them, the wardrobe and the war soul's
 * stage, from script calls. Each row wraps a rule in a lookup that finds its target at the moment
 * of the call: the current scene, the player's copy inside the wardrobe, or the camera that orbits
 * there. The rule then passes the script's plain numbers and texts on, often grouped into one
 * structure. Rows that work on the copy have no effect until the wardrobe has one, so scripts
 * create it first.
 */
#include "client/api/ApiTables.h"
#include "client/characters/effects/AttachedFxManager.h"
#include "client/entities/modules/CompanionEffects.h"
#include "client/entities/modules/MagicWeaponModule.h"
#include "client/entities/modules/MountModule.h"
#include "client/entities/modules/WingModule.h"
#include "client/ui/game/scenes/OmbrinUISceneManager.h"
#include "client/ui/game/scenes/UIWardrobeSceneBg.h"
#include "client/ui/game/scenes/UIZhanhunScene.h"

// The wardrobe, and the stage of a war soul. While the scene behind the present panel is another one nothing happens.
namespace Ombrin {

namespace {

using Common::EFxType;
using Text = const std::string&;
using Look = UIWardrobeSceneBg::Look;

// Given as the first argument of ChangeFashion when a script changes the fashion alone.
constexpr int NoWeapon = 0;

template <class T>
T* FindStage() {
    // Asks for the current scene as a T and gives a plain pointer, null when the current scene is
    // of another type. The pointer is meant for the running call only, since the panel and its
    // scene may change before the next one.
    return OmbrinUISceneManager::GetInstance().Current<T>().Get();
}
// For rules that need just the wardrobe scene; they run even while it has no copy of the player.
template <class F>
auto InWardrobe(F rule) {
    return LuaLookup<&FindStage<UIWardrobeSceneBg>>(rule);
}
// The same for the war soul's stage, so its rows stay quiet while the wardrobe is the current
// scene, and the other way round.
template <class F>
auto WithSoul(F rule) {
    return LuaLookup<&FindStage<UIZhanhunScene>>(rule);
}
// The copy of the player, the pet, and the camera that goes around them in the world.
WardrobePlayerEntity* FindCopy() {
    // Two things can be missing here, the scene and the copy in it. Both end as null, so the rules
    // behind OnCopy can take a reference without a check of their own.
    const UIWardrobeSceneBg* const wardrobe = FindStage<UIWardrobeSceneBg>();
    return wardrobe ? wardrobe->Copy() : nullptr;
}
// For rules on the player's copy. A change sent before the copy exists is dropped and not repeated
// later, so it has to come after the row that creates the copy.
template <class F>
auto OnCopy(F rule) {
    return LuaLookup<&FindCopy>(rule);
}
SimpleCamera* FindOrbit() {
    const UIWardrobeSceneBg* const wardrobe = FindStage<UIWardrobeSceneBg>();
    // The camera is held by the scene, so it is reached through the wardrobe and is null without
    // it.
    return wardrobe ? wardrobe->Orbit().Get() : nullptr;
}
template <class F>
auto OnOrbit(F rule) {
    return LuaLookup<&FindOrbit>(rule);
}

constexpr auto AddEffect = [](UIWardrobeSceneBg& wardrobe, bool isForPet, int effect) {
    const WardrobePlayerEntity* const copy = wardrobe.Copy();
    // With isForPet set, only the pet counts: if there is none, the figure stays empty and the
    // effect is not put on the player instead. Without it the copy's actor is taken, or an empty
    // figure when there is no copy. This is why the row uses InWardrobe and not OnCopy: a pet can
    // get its effect while no copy exists.
    const ModelPlace::Figure figure = isForPet ? wardrobe.Pet() : copy ? copy->Actor() : ModelPlace::Figure();
    if (figure)
        Common::AttachedFxManager::GetInstance().AddFxByEffectID4Actor(effect, figure, {EFxType::EFx_Static});
};

constexpr auto SetScale = [](WardrobePlayerEntity& copy, float scale) {
    // A copy can be there without a current body; the scale is then skipped and not remembered
    // here, so a script has to set it again afterwards.
    if (const auto body = copy.curInstance())
        body->SetLogicScale(scale);
};

// The wrapper of each row decides what must exist for it to act: InWardrobe needs the scene,
// OnCopy also the player's copy, OnOrbit the camera. A new row should take the narrowest one that
// covers what its rule touches.
LuaRows WardrobeRows() {
    return {
        {"InitDardrobeScene",
         InWardrobe([](UIWardrobeSceneBg& wardrobe, bool isInWorld) { wardrobe.InitScene(isInWorld); })},
        {"InitWardrobeLight", InWardrobe([](UIWardrobeSceneBg& wardrobe, Text path) { wardrobe.InitLight(path); })},
        {"SetWardrobeCameraParam",
         InWardrobe([](UIWardrobeSceneBg& wardrobe, int camera, int occ) { wardrobe.SetCameraParam(camera, occ); })},
        {"AddCameraInfo",
         OnOrbit([](SimpleCamera& camera, float distance, float pitch, float yaw) {
             // The three numbers form one record, in the order distance, pitch, yaw.
             camera.AddCameraInfo({distance, pitch, yaw});
         }),
         {0}},
        {"GetSimpleCameraIndex", OnOrbit([](SimpleCamera& camera) { return camera.GetCurIndex(); })},
        {"StartSimpleCamera", OnOrbit([](SimpleCamera& camera, int index, bool smooth, bool keepsSide) {
             camera.StartSimpleCamera(index, {smooth, keepsSide});
         })},

        {"CreateWardrobePlayerEntity", InWardrobe([](UIWardrobeSceneBg& wardrobe, int godWeapon, int fashion, int wing,
                                                     int fabao, int qihai, int jianpo) {
             wardrobe.CreatePlayerEntity({godWeapon, fashion, wing, fabao, qihai, jianpo});
         })},
        {"CreateWardrobePlayerEntityByOcc",
         InWardrobe([](UIWardrobeSceneBg& wardrobe, int godWeapon, int fashion, int wing, int fabao, int qihai,
                       int jianpo, int occ, int lianpu) {
             // The script gives occ before lianpu, but lianpu belongs to the look and occ is
             // passed apart. Arguments 1 to 8 become the look {1, 2, 3, 4, 5, 6, 8} with occ 7, so
             // swapping the last two would compile and still be wrong.
             wardrobe.CreatePlayerEntityByOcc({godWeapon, fashion, wing, fabao, qihai, jianpo, lianpu}, occ);
         })},
        {"ReleaseWardrobePlayerEntity",
         InWardrobe([](UIWardrobeSceneBg& wardrobe) { wardrobe.ReleasePlayerEntity(); })},
        {"CreateWardrobePetInstance", InWardrobe([](UIWardrobeSceneBg& wardrobe, int pet, int effects) {
             wardrobe.CreatePetInstance(pet, effects);
         })},
        {"ReleaseWardrobePetInstance", InWardrobe([](UIWardrobeSceneBg& wardrobe) { wardrobe.ReleasePetInstance(); })},

        {"OnWardrobeShenbingChange", OnCopy([](WardrobePlayerEntity& copy, int id) { copy.ChangeWeapon(id); })},
        {"OnWardrobeFashionChange",
         OnCopy([](WardrobePlayerEntity& copy, int id) { copy.ChangeFashion(NoWeapon, id); })},
        {"OnWardrobeWingChange", OnCopy([](WardrobePlayerEntity& copy, int id) { copy.wingModule()->ChangeWing(id); })},
        {"OnWardrobeFabaoChange",
         OnCopy([](WardrobePlayerEntity& copy, int id) { copy.magicWeaponModule()->ChangeMagicWeapon(id); })},
        {"OnWardrobeMountChange", InWardrobe([](UIWardrobeSceneBg& wardrobe, int id, bool silence) {
             // Unlike the neighbouring changes, the mount is handled by the scene and not by the
             // copy, so this call reaches the wardrobe even without one.
             wardrobe.OnWardrobeMountChange(id, silence);
         })},
        {"OnWardrobeQihaiChange",
         OnCopy([](WardrobePlayerEntity& copy, int id) { copy.huoyueduModule()->ChangeHuoyueduFxID(id); })},
        {"OnWardrobeJianpoChange",
         OnCopy([](WardrobePlayerEntity& copy, int id) { copy.jianpoModule()->ChangeJianpoFxID(id); })},
        {"OnWardrobeFlyStateChange", OnCopy([](WardrobePlayerEntity& copy, int state, bool markServer, bool change) {
             // The state is cast unchecked and must be a value of EFlyStateType; the two flags
             // travel together as options.
             copy.SetFlyStatus(static_cast<EFlyStateType>(state), {markServer, change});
         })},
        {"OnWardrobeAddAttachFx", OnCopy([](WardrobePlayerEntity& copy, int id) { copy.AddAttachFx(id); })},
        {"OnWardrobeRemoveAttachFx", OnCopy([](WardrobePlayerEntity& copy, int id) { copy.RemoveAttachFxByID(id); })},
        {"SetWardrobePlayerFsmID", OnCopy([](WardrobePlayerEntity& copy, int id) { copy.SetFsm(id); })},
        {"SetWardrobeEffectID", InWardrobe(AddEffect)},

        {"OnWardrobeSetPlayerRotate",
         InWardrobe([](UIWardrobeSceneBg& wardrobe, float x, float y, float z, float radius, float height) {
             // The first three numbers form a vector, followed by the radius and the height; the
             // pet's row below packs its numbers alike.
             wardrobe.SetPlayerRotate({{x, y, z}, radius, height});
         })},
        {"OnWardrobeSetPetRotate",
         InWardrobe([](UIWardrobeSceneBg& wardrobe, float x, float y, float z, float radius, float height) {
             wardrobe.SetPetRotate({{x, y, z}, radius, height});
         })},
        {"SetWardrobePlayerActive",
         InWardrobe([](UIWardrobeSceneBg& wardrobe, bool isActive) { wardrobe.SetPlayerActive(isActive); })},
        {"SetWardrobePetActive", InWardrobe([](UIWardrobeSceneBg& wardrobe, bool isActive) {
             // The pet may be missing while the wardrobe is shown, so it is tested before its
             // object is switched.
             if (wardrobe.Pet())
                 wardrobe.Pet()->GetObject().SetActive(isActive);
         })},
        {"SetWardrobePlayerScale", OnCopy(SetScale)},
        {"SetWardrobePlayerOffset", InWardrobe([](UIWardrobeSceneBg& wardrobe, float x, float y, float z) {
             wardrobe.SetPlayerOffset({x, y, z});
         })},
        {"SetWardrobePlayerForward", InWardrobe([](UIWardrobeSceneBg& wardrobe, float x, float y, float z) {
             wardrobe.SetPlayerForward({x, y, z});
         })},
    };
}

LuaRows SoulRows() {
    return {
        {"CreateZhanhunNpc",
         WithSoul([](UIZhanhunScene& stage, int npc, int effects) { stage.CreateInstance(npc, effects); })},
        {"ShowPinEffect",
         WithSoul([](UIZhanhunScene& stage, int grade, Text effect) { stage.ShowPinEffect(grade, effect); })},
        {"ShowZhanhunActive", WithSoul([](UIZhanhunScene& stage, int npc, int effects, Text effect) {
             // The order changes here: the script names the soul first and the effect last, while
             // PlayActiveEffect wants the effect's text first. The number called effects and the
             // text called effect are different things.
             stage.PlayActiveEffect(effect, npc, effects);
         })},
        {"ZhanhunPinUpgrade", WithSoul([](UIZhanhunScene& stage, int grade, Text active, Text effect) {
             stage.PlayPinUpgradeEffect(grade, active, effect);
         })},
        {"ZhanhunUpgrade",
         WithSoul([](UIZhanhunScene& stage, Text effect, int npc, int effects, Text pin, Text activePin) {
             // Here the script's order already matches the call, with the main effect first and
             // the two pin texts at the end.
             stage.PlayUpgradeEffect(effect, npc, effects, pin, activePin);
         })},
    };
}

}

void AddStagesToScripts(LuaModule& globals) {
    LuaModule facade = globals.Module("Voltis").Module("CallCorvaneFromLua");
    // Both sets go into the same module, so scripts reach wardrobe and soul through one table and
    // a name used in one set should not be reused in the other.
    facade.Add(WardrobeRows());
    facade.Add(SoulRows());
}

}
