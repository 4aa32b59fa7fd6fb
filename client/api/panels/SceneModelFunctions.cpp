/*
 * Lets scripts put figures into the 3D scenes behind the panels and animate them there. No row
 * takes a panel id: calls go to OmbrinUISceneManager, which knows the current scene, and LuaLookup
 * with one of the finders gets the scene or figure that a rule works on. What a call acts on is
 * therefore whatever is current at that moment, so a figure has to be shown before it can be
 * animated. Sounds, attached effects and wings are handed to managers of their own.
 */
#include "client/api/panels/PanelFunctions.h"
#include "client/characters/effects/AttachedFxManager.h"
#include "client/characters/models/WingInstanceManager.h"
#include "client/config/SheetCfgManager.h"
#include "client/entities/combat/AnimationFxManager.h"
#include "client/ui/game/scenes/OmbrinUISceneManager.h"
#include "client/ui/game/scenes/UISceneBg.h"
#include "schema/config/huoyuedu.pb.h"

// What stands in the 3D scene behind the panel that was opened last.
namespace Ombrin {

namespace {

using engine::Ref;
using engine::Vector3;
using Text = const std::string&;

OmbrinUISceneManager& Scenes() {
    return OmbrinUISceneManager::GetInstance();
}

// Nothing happens without a scene of that kind, or without a figure in it.
template <class T>
T* FindStage() {
    // Looked up anew on each call, so a rule does not hold on to a scene that has since been
    // replaced.
    return Scenes().Current<T>().Get();
}
// For rules that need only what UISceneBase offers; OnStage is for those that need a UISceneBg.
template <class F>
auto OnAnyStage(F rule) {
    return LuaLookup<&FindStage<UISceneBase>>(rule);
}
template <class F>
auto OnStage(F rule) {
    return LuaLookup<&FindStage<UISceneBg>>(rule);
}
// Null both when the current scene is not a UISceneBg and when it has no figure yet, so OnFigure
// rules need no checks of their own.
Common::ActorInstance* FindFigure() {
    const Ref<UISceneBg> stage = Scenes().Current<UISceneBg>();
    return stage ? stage->GetEntityObj().Get() : nullptr;
}
template <class F>
auto OnFigure(F rule) {
    return LuaLookup<&FindFigure>(rule);
}
// The finder's parameter is the script's first argument. PlayMultiInstanceAnim(2, "idle") finds
// the figure at place 2 and hands only "idle" to the rule.
Common::ActorInstance* FindFigureAt(int place) {
    const Ref<UIMultipleSceneBg> stage = Scenes().Current<UIMultipleSceneBg>();
    return stage ? stage->GetEntityObj(place).Get() : nullptr;
}
template <class F>
auto OnFigureAt(F rule) {
    return LuaLookup<&FindFigureAt>(rule);
}
// Any scene that is loaded, by its name.
UIMultipleSceneBg* FindScene(Text scene) {
    // The scene is found by name, whether or not it is the current one. An object without a
    // UIMultipleSceneBg counts as not found.
    const Ref<engine::Object> found = Scenes().GetMulPlayerUIScene(scene);
    return found ? found->GetComponent<UIMultipleSceneBg>().Get() : nullptr;
}

// A named function with the full list of parameters, so that its row can supply defaults for the
// last two.
void Show3DModel(int kind, int id, int effects, bool isForced, int occupation) {
    Scenes().Show3DModel(kind, id, effects, isForced, occupation);
}

// These rules know only the figure, not where it came from, so OnFigure and OnFigureAt can share
// them.
constexpr auto Play = [](Common::ActorInstance& figure, Text animation) { figure.PlayAnimation(animation); };
constexpr auto Animate = [](Common::ActorInstance& figure, int animations) { figure.InitSimpleAniFsm(animations); };
constexpr auto AnimateAsRecorded = [](Common::ActorInstance& figure, int animations, Text recording) {
    figure.InitDongbuSimpleAniFsm(animations, recording);
};
// Undoes what either of the two rules above has set up.
constexpr auto StopAnimations = [](Common::ActorInstance& figure) { figure.ClearSimpleAniFsm(); };

constexpr auto ShowSwordSpirit = [](Common::ActorInstance& figure, int id) {
    // An id that is not in the sheet gives null, and then no effect is added. The effect comes
    // from the row's fx_id, not from the id itself.
    const auto* const spirit = Common::FindSheet<Common::Config::CfgJianpoSheet>(id);
    if (spirit)
        Common::AttachedFxManager::GetInstance().AddFxByAnimationID4ActorByID(spirit->fx_id(), figure,
                                                                              {Common::EFxType::EFx_UI});
};

// The scene is not used, but as a parameter it ties the sounds to a current UISceneBg: without
// one, nothing is played.
constexpr auto PlaySounds = [](UISceneBg&, int effects) {
    constexpr std::int32_t Nobody = 0;
    // The sounds belong to no actor, hence the 0 in place of an actor's id.
    const auto playing = AnimationFxManager::PlayAudioByAnimationID(Nobody, effects);
    // Several sounds may start, but the script gets only the number of the first, or 0 if none
    // did.
    return playing.empty() ? 0 : static_cast<int>(playing.front());
};

}

PanelRows SceneModelFunctions() {
    // Defaults fill the last parameters: Show3DModel(1, 20, 0) runs with isForced true and
    // occupation 0. ShowPlayerModel has one for occ alone, so canRotate must be given.
    return {
        {"Show3DModel", &Show3DModel, {true, 0}},
        {"ShowFashionModel", [](int weapon, int dress, int occ) { Scenes().ShowFashionModel(weapon, dress, occ); }},
        {"ShowCreatureModel", [](int place, int sheet, int kind) { Scenes().ShowCreatureModel(place, sheet, kind); }},
        {"ShowGodWeaponModel", [](int weapon, float seconds, Text effect, bool isWon,
                                  int camera) { Scenes().ShowGodWeaponModel(weapon, seconds, effect, isWon, camera); }},
        {"ShowMultipModel", [](int godWeapon, int style, int dress, int weapon,
                               int place) { Scenes().ShowMultipModel(godWeapon, style, dress, weapon, place); }},
        {"ShowMarryModel", [](int type, int godWeapon, int style, int dress, int weapon,
                              int npc) { Scenes().ShowMarryModel(type, godWeapon, style, dress, weapon, npc); }},
        {"ShowPlayerModel",
         [](int weapon, int dress, int godWeapon, int style, bool canRotate, int occ) {
             // Scripts and the manager order these differently: a call with 1, 2, 3, 4 as weapon,
             // dress, godWeapon and style arrives as 3, 4, 2, 1. All four are ints, so the
             // compiler would not notice a mix-up.
             Scenes().ShowPlayerModel(godWeapon, style, dress, weapon, canRotate, occ);
         },
         {0}},
        {"ShowPlayerWithWingModel",
         [](int weapon, int dress, int godWeapon, int style, int wings, bool canRotate, int occ) {
             // The same reordering, with the wings after the weapon. This row has no defaults, so
             // occ has to be given.
             Scenes().ShowPlayerWithWingModel(godWeapon, style, dress, weapon, wings, canRotate, occ);
         }},
        {"Clear3DModel", [] { Scenes().ClearActorInstance(); }},
        {"ClearMulPlayerEntity", LuaLookup<&FindScene>([](UIMultipleSceneBg& scene) { scene.DestroyEntityObj(); })},
        {"ClearMulPlayerByIndex",
         LuaLookup<&FindScene>([](UIMultipleSceneBg& scene, int place) { scene.DestroyEntityObjByIndex(place); })},

        {"SetMUISceneRoot", [](bool isOn) { Scenes().SetMUISceneRoot(isOn); }},
        {"SetMUISceneRootByAvatar", [](bool isOn) { Scenes().SetMUISceneRootByAvatar(isOn); }},
        {"PreviewWardrobeScene", [](Text scene) { Scenes().PreviewWardrobeScene(scene); }},
        {"GetCurBgName", [] { return Scenes().GetCurBgName(); }},

        {"PlayInstanceAnim", OnAnyStage([](UISceneBase& stage, Text anim) { stage.PlayInstanceAnim(anim); })},
        {"ShowInstanceAnim", OnFigure(Animate)},
        {"ClearInstanceSimpleAniFsm", OnFigure(StopAnimations)},
        {"ShowInstanceDongbuAnim", OnFigure(AnimateAsRecorded)},
        {"PlayMultiInstanceAnim", OnFigureAt(Play)},
        {"ShowMultiInstanceAnim", OnFigureAt(Animate)},
        {"ClearMultiInstanceAnim", OnFigureAt(StopAnimations)},
        {"ShowMultiInstanceDongbuAnim", OnFigureAt(AnimateAsRecorded)},

        {"PlayAudioByAnimationID", OnStage(PlaySounds)},
        {"PlayAddFxByAnimationID4ActorByID", OnAnyStage([](UISceneBase& stage, int effects, bool hasSounds) {
             // Goes through the current scene, whereas OnlySetJianpoEffect puts its effect
             // straight on the figure.
             stage.PlayAddFxByAnimationID4ActorByID(effects, hasSounds);
         })},
        {"ShowActiveEffect", OnStage([](UISceneBg& stage, Text effect) { stage.ShowActiveEffect(effect); })},
        {"OnlySetJianpoEffect", OnFigure(ShowSwordSpirit)},
        {"SetPlayerMountId",
         OnStage([](UISceneBg& stage, int mount, float x, float y, float z, float pitch, float yaw, float roll, bool) {
             // The six floats become two vectors, position first and then angles. The script's
             // last argument, a bool, is accepted but not used.
             stage.SetPlayerMountId(mount, {x, y, z}, {pitch, yaw, roll});
         })},
        {"SetPlayerMountAni", OnStage([](UISceneBg& stage, Text anim) { stage.SetPlayerMountAni(anim); })},
        {"SetWingShowAlpha",
         [](bool comeAndGo) { WingInstanceManager::GetInstance().ChangeShowAlphaState(comeAndGo); }},
    };
}

}
