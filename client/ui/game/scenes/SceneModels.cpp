#include "client/ui/game/scenes/SceneModels.h"

#include "client/characters/effects/AttachedFxManager.h"
#include "client/characters/models/CreateRoleManager.h"
#include "client/characters/models/ShenbingAttachManager.h"
#include "client/characters/models/WingInstanceManager.h"
#include "client/config/PlayerConfigManager.h"
#include "client/config/SheetCfgManager.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/WingModule.h"
#include "client/resources/partial/AwaitedPackages.h"
#include "client/ui/framework/panels/UISceneBase.h"
#include "client/ui/game/figures/ModelRotate.h"
#include "client/ui/game/figures/PanelFigure.h"
#include "client/ui/game/scenes/OmbrinUISceneManager.h"
#include "client/ui/game/scenes/UIMarrySceneBg.h"
#include "client/ui/game/scenes/UISceneBg.h"
#include "schema/codec/Records.h"
#include "schema/config/fabao.pb.h"
#include "schema/config/huoyuedu.pb.h"
#include "schema/config/mount.pb.h"
#include "schema/config/pet.pb.h"
#include "schema/config/shenbing.pb.h"
#include "schema/config/wing.pb.h"

namespace Ombrin {

using Common::ActorInstance;
using Common::CharacterInstance;
using Common::EFxType;
using Common::FindSheet;
using namespace Common::Config;
using engine::Ref;
using engine::Vector3;
using enum Common::EActorPriorityType;
using enum ModleEntityType;

namespace {

// For dressed players, and for scenes with several places.
constexpr std::int32_t PlayerCamera = 1, PlacesCamera = 5000;

struct SceneFigure : PanelFigure {
    // What it does at first.
    std::string animation;
    // For the choice of the camera.
    std::int32_t occupation = 0;
};
using Build = std::optional<SceneFigure>;

std::string DefaultAnimation(int style, std::int32_t godWeaponId) {
    std::string animation = Common::PlayerConfigManager::GetInstance().GetPlayerUISceneDefaultAnim(style, godWeaponId);
    return animation.empty() ? "stand" : animation;
}

SceneFigure With(PanelFigure figure, std::string animation = {}) {
    return {std::move(figure), std::move(animation), 0};
}

// What belongs to a player, standing by itself.

template <class Sheet>
constexpr PanelFigure::Bound UsualBound = PanelFigure::Person;
template <>
constexpr PanelFigure::Bound UsualBound<CfgFabaoSheet>{{0, 0, 0}, 0.7f, 0.1f};

template <class Sheet>
Build BuildCompanion(ModelSelection& selection) {
    const std::string pose = std::is_same_v<Sheet, CfgFabaoSheet> ? "" : "stand";
    std::optional<PanelFigure> figure =
        CompanionFigure<Sheet>(selection.id, PanelWish(LayerUtils::UIScenetLayer, EFxType::EFx_UI, pose));
    if (!figure)
        return {};
    // The panel says what hangs on pets and mounts.
    if (std::is_same_v<Sheet, CfgPetSheet> || std::is_same_v<Sheet, CfgMountSheet>)
        figure->effects = selection.attachFxId;
    if (!figure->bound && !std::is_same_v<Sheet, CfgWingSheet>)
        figure->bound = UsualBound<Sheet>;
    return With(*std::move(figure), pose);
}

// One without bounds is not meant to be touched, nor to stand there.
Build BuildMount(ModelSelection& selection) {
    const CfgMountSheet* const sheet = FindSheet<CfgMountSheet>(selection.id);
    return sheet && sheet->client_info().has_control_info() ? BuildCompanion<CfgMountSheet>(selection) : Build();
}

Build BuildWings(ModelSelection& selection) {
    // Without wings the stage is shown all the same.
    if (selection.id == 0)
        return SceneFigure();
    Build figure = BuildCompanion<CfgWingSheet>(selection);
    if (figure && figure->body) {
        CharacterInstance& wings = *figure->body;
        wings.AddLoadedCallback(
            engine::Delegate<void(bool)>(Bind(&wings, [&wings](bool) { wings.PlayAlphaEffect(1); })));
    }
    return figure;
}

// Creatures, which stand for effects that a player can have, or for themselves.

template <class Sheet>
Build BuildSymbol(ModelSelection& selection) {
    const Sheet* const sheet = FindSheet<Sheet>(selection.id);
    std::optional<PanelFigure> figure = sheet ? CreatureFigure(sheet->npc_id()) : std::nullopt;
    if (!figure)
        return {};
    figure->effects = std::is_same_v<Sheet, CfgJianpoSheet> ? selection.attachFxId : sheet->fx_id();
    figure->sceneCamera = sheet->ui_scene_id();
    return With(*std::move(figure));
}

Build BuildEscort(ModelSelection& selection) {
    std::optional<PanelFigure> figure = CreatureFigure(selection.creatureId, "stand");
    if (!figure)
        return {};
    figure->sceneCamera = PlacesCamera;
    figure->bound = PanelFigure::Person;
    return With(*std::move(figure), "stand");
}

// Players.

Build BuildUser(ModelSelection& selection) {
    const UserEntity* const user = FindUser();
    if (!user)
        return {};
    SceneFigure figure;
    figure.body = user->GetCloneEntityInstance({.layer = LayerUtils::UIScenetLayer});
    figure.sceneCamera = PlayerCamera;
    figure.occupation = selection.occupation;
    figure.animation = DefaultAnimation(user->Style(), user->GodWeaponId());
    return figure;
}

void GiveWings(const SceneFigure& player, std::int32_t wingId) {
    const auto wings =
        CompanionFigure<CfgWingSheet>(wingId, PanelWish(LayerUtils::UIScenetLayer, EFxType::EFx_UI, "stand"));
    if (!player.body || !wings || !wings->body)
        return;
    wings->body->GetObject().SetLayer(LayerUtils::UIScenetLayer);
    WingInstanceManager::GetInstance().InitAnim(wings->body, FindSheet<CfgWingSheet>(wingId));
    HangWings(player.body, wings->body, wingId);
    // They go with the player, and the wait with them.
    CharacterInstance& shown = *wings->body;
    const auto arrived = [&shown](bool isSuccess) {
        if (isSuccess)
            shown.BecomeReal();
    };
    AwaitedPackages().Await(wings->missing, engine::Delegate<void(bool)>(Bind(&shown, arrived)));
}

Build BuildMiniGame(ModelSelection& selection) {
    Build figure = BuildUser(selection);
    if (figure && FindUser()->wingModule())
        GiveWings(*figure, FindUser()->wingModule()->WingId());
    return figure;
}

Build BuildDressed(ModelSelection& selection) {
    SceneFigure figure;
    figure.body = Common::PlayerInstanceUtils::CreateInstance(
        selection.godWeaponId, selection.style, Wearing({selection.dressId, selection.weaponLook}),
        {.layer = LayerUtils::UIScenetLayer, .in_ui = true}, figure.missing);
    figure.sceneCamera = selection.slot < 0 ? PlayerCamera : PlacesCamera;
    figure.occupation = selection.occupation;
    figure.animation = DefaultAnimation(selection.style, selection.godWeaponId);
    if (selection.canRotate)
        figure.bound = PanelFigure::Person;
    return figure;
}

Build BuildWinged(ModelSelection& selection) {
    Build figure = BuildDressed(selection);
    if (figure)
        GiveWings(*figure, selection.id);
    return figure;
}

SceneFigure BuildRole(std::int32_t weaponId, int style, const PBProto::PBRoleFashionShow& fashions) {
    SceneFigure figure;
    figure.body = Common::CreateRoleManager::GetInstance().CreateRoleInstance(weaponId, style, &fashions,
                                                                              {.canRotate = true}, figure.missing);
    return figure;
}

Build BuildFashion(ModelSelection& selection) {
    const UserEntity* const user = FindUser();
    if (!user)
        return {};
    if (selection.godWeaponId < 1)
        selection.godWeaponId = user->GodWeaponId();
    PBProto::PBRoleFashionShow fashions;
    *fashions.mutable_show_data() = Wearing({selection.dressId});
    SceneFigure figure = BuildRole(selection.godWeaponId, user->Occupation(), fashions);
    constexpr std::int32_t Nobody = 255;
    if (figure.body)
        figure.body->m_EntityID = Nobody;
    figure.sceneCamera = PlayerCamera;
    figure.occupation = selection.occupation;
    figure.animation = DefaultAnimation(user->Style(), user->GodWeaponId());
    return figure;
}

// God weapons, in the hands of somebody whom they suit.

const CfgShenbing* WeaponRecord(std::int32_t id) {
    const auto* const weapon = FindSheet<CfgShenbing>(id);
    return OMBRIN_PRESENT(weapon, client) ? weapon : nullptr;
}

int BearerOf(const CfgShenbing& weapon) {
    return Common::ShenbingAttachManager::GetPlayerOccByWeapon(FindUser()->Occupation(), weapon.occu());
}

// The first is for its appearance, where there are more.
std::string PoseOf(const CfgShenbing& weapon) {
    return weapon.client().ui_anim_size() > 1 ? weapon.client().ui_anim(0).anim() : "";
}

Build BuildGodWeapon(ModelSelection& selection) {
    const CfgShenbing* const weapon = FindUser() ? WeaponRecord(selection.id) : nullptr;
    if (!weapon)
        return {};
    SceneFigure figure;
    figure.body = Common::PlayerInstanceUtils::CreateInstance(
        selection.id, BearerOf(*weapon), {},
        {.priorityType = EActorPriority_Story, .layer = LayerUtils::UIScenetLayer, .is_ui_weapon = true, .in_ui = true},
        figure.missing);
    if (figure.body)
        selection.shownWeaponId = selection.id;
    figure.sceneCamera = weapon->client().ui_scene_id();
    figure.animation = PoseOf(*weapon);
    if (figure.animation.empty())
        figure.animation = "stand";
    return figure;
}

Build BuildGodWeaponShow(ModelSelection& selection) {
    const UserEntity* const user = FindUser();
    const CfgShenbing* const weapon = user && user->pbEntityData() ? WeaponRecord(selection.id) : nullptr;
    if (!weapon)
        return {};
    if (const Ref<UISceneBg> stage = OmbrinUISceneManager::GetInstance().Current<UISceneBg>())
        stage->ShowActiveEffect(selection.effect);
    const int style = selection.isWon ? BearerOf(*weapon) : user->Occupation();
    SceneFigure figure = BuildRole(selection.id, style, user->pbEntityData()->fashion_view());
    figure.sceneCamera = selection.cameraId != 0 ? selection.cameraId : weapon->client().ui_scene_id();
    selection.animation = selection.isWon ? PoseOf(*weapon) : DefaultAnimation(style, selection.id);
    figure.animation = selection.animation;
    if (figure.body) {
        figure.body->GetObject().SetActive(false);
        selection.untilShown = selection.delay;
    }
    return figure;
}

struct Recipe {
    ModleEntityType kind;
    // Nothing without all that it needs. A figure without a body could not be made.
    Build (*build)(ModelSelection& selection);
    // Whose camera it has.
    ModleEntityType cameraKind;
    // The stage may have a mirror for people.
    std::optional<bool> mirror = {};
};

constexpr Recipe Recipes[] = {
    {User, &BuildUser, User, true},
    {Pet, &BuildCompanion<CfgPetSheet>, Pet, false},
    {UnrealPet, &BuildCompanion<CfgPetSheet>, UnrealPet, false},
    {Mount, &BuildMount, Mount, false},
    {UnrealMount, &BuildMount, UnrealMount, false},
    {MagicWeapon, &BuildCompanion<CfgFabaoSheet>, MagicWeapon, false},
    {SubMagicWeapon, &BuildCompanion<CfgFabaoSheet>, SubMagicWeapon, false},
    {Wing, &BuildWings, Wing, false},
    {SubWing, &BuildWings, SubWing, false},
    {Huoyuedu, &BuildSymbol<CfgHuoyueduSheet>, Huoyuedu, false},
    {Jianpo, &BuildSymbol<CfgJianpoSheet>, Jianpo, false},
    {Fashion, &BuildFashion, Fashion, true},
    {GodWeapon, &BuildGodWeapon, GodWeapon, false},
    {GodWeaponShow, &BuildGodWeaponShow, GodWeaponShow, true},
    {GodWeaponChange, &BuildGodWeaponShow, GodWeaponChange, true},
    {Multiple, &BuildDressed, Multiple},
    {Player, &BuildDressed, Player},
    {PlayerWithWing, &BuildWinged, Player},
    {Escort, &BuildEscort, Escort},
    {MiniGame, &BuildMiniGame, User, true},
};

void PutInto(UISceneBase& scene, const SceneFigure& figure, const Recipe& recipe, int slot) {
    CharacterInstance& body = *figure.body;
    if (recipe.kind != Fashion)
        body.GetObject().SetLayer(LayerUtils::UIScenetLayer);
    if (figure.effects != 0)
        Common::AttachedFxManager::GetInstance().AddFxByAnimationID4ActorByID(
            figure.effects, figure.body,
            {.type = EFxType::EFx_UI, .layer = LayerUtils::UIScenetLayer, .hasSounds = recipe.kind == Jianpo});
    if (slot < 0)
        scene.AttachParentNode(figure.body, figure.missing);
    else
        scene.AttachParentNodeByIndex(figure.body, slot, figure.missing);
    if (const CfgUISceneCameraInfo* const camera = OmbrinUISceneManager::GetInstance().GetCameraParams(
            recipe.cameraKind, figure.sceneCamera, figure.occupation))
        scene.SetInstancePos(*camera);
    if (recipe.mirror)
        scene.SetMirrorStatus(*recipe.mirror);
    body.GetTransform().SetLocalPlace(Vector3(0), engine::NoRotation);
    if (figure.bound) {
        body.GetObject().GetOrAddComponent<ModelRotate>();
        figure.SetBound(*figure.bound);
    }
    if (!figure.animation.empty())
        body.PlayAnimation(figure.animation);
    if (figure.animations != 0)
        body.InitSimpleAniFsm(figure.animations);
}

// False without the player, or the creature that he marries.
bool CreatePair(UIMarrySceneBg& scene, const ModelSelection& selection) {
    scene.DestroyEntityObj();
    if (!FindUser())
        return false;
    const auto stand = [&scene](const PanelFigure& figure, UIMarrySceneBg::Partner place) {
        if (!figure.body)
            return;
        figure.body->GetObject().SetLayer(LayerUtils::UIScenetLayer);
        scene.AttachParentNode(figure.body, place, figure.missing);
        figure.body->GetTransform().SetLocalPlace(Vector3(0), engine::NoRotation);
        figure.body->PlayAnimation("stand");
    };
    PanelFigure player, other;
    player.body = FindUser()->GetCloneEntityInstance({.layer = LayerUtils::UIScenetLayer, .is_show_weapon = false});
    stand(player, UIMarrySceneBg::Player);
    if (selection.marryType == 0) {
        std::optional<PanelFigure> creature = CreatureFigure(selection.marryNpcId);
        if (!creature)
            return false;
        other = *std::move(creature);
    } else {
        other.body = Common::PlayerInstanceUtils::CreateInstance(
            selection.godWeaponId, selection.style, Wearing({selection.dressId, selection.weaponLook}),
            {.priorityType = EActorPriority_Story, .layer = LayerUtils::UIScenetLayer, .is_show_weapon = false},
            other.missing);
    }
    stand(other, UIMarrySceneBg::Other);
    return true;
}

// False when something is missing for it.
bool CreateFigure(engine::Object& scene, ModelSelection& selection) {
    if (selection.kind == Marry) {
        const Ref<UIMarrySceneBg> pair = scene.GetComponent<UIMarrySceneBg>();
        return !pair || CreatePair(*pair, selection);
    }
    const auto* const recipe = std::ranges::find(Recipes, selection.kind, &Recipe::kind);
    if (recipe == std::end(Recipes))
        return false;
    const Ref<UISceneBase> stage = scene.GetComponent<UISceneBase>();
    if (!stage)
        return true;
    const Build figure = recipe->build(selection);
    if (figure && figure->body)
        PutInto(*stage, *figure, *recipe, selection.slot);
    return figure && recipe->kind != MiniGame;
}

}

void CreateSceneModel(engine::Object& scene, ModelSelection& selection) {
    constexpr Vector3 Middle{0}, Stage{0, 0, -20};
    if (const Ref<UISceneBase> stage = scene.GetComponent<UISceneBase>(); stage && selection.kind != Invalid) {
        if (selection.slot < 0)
            stage->DestroyEntityObj();
        else
            stage->DestroyEntityObjByIndex(selection.slot);
    }
    scene.GetTransform().SetLocalPosition(Middle);
    if (selection.kind == Invalid || CreateFigure(scene, selection))
        scene.GetTransform().SetLocalPosition(Stage);
}

}
