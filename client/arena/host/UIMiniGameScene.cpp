/*
 * Runs a round of the arena inside a UI scene: it loads the level and then its floor, shows the
 * player's figure and clears the round away afterwards. SynLevelParam starts the chain,
 * OnLevelLoaded asks for the floor, and OnFloorLoaded gives the tile to the level. EndGame takes
 * these down and drops the loads, and a repeated SynLevelParam goes through StartOver first. The
 * figure comes in two forms: an entity copied from the user and found by m_heroId, or an actor
 * handed in and held by m_figure.
 */
#include "client/arena/host/UIMiniGameScene.h"

#include "client/arena/base/ArenaContext.h"
#include "client/arena/stage/CameraControl.h"
#include "client/arena/stage/GameControl.h"
#include "client/arena/stage/ZarnSceneManager.h"
#include "client/arena/ui/UIMainControl.h"
#include "client/characters/effects/AttachedFxManager.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/entities/kinds/PlayerCopies.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/MagicWeaponModule.h"
#include "client/entities/modules/MountModule.h"
#include "client/entities/modules/WingModule.h"
#include "client/resources/typed/SharedLoad.h"
#include "client/world/input/CustomManager.h"

namespace Vortak {

using namespace Ombrin;
using Common::AttachedFxManager;
using Common::Resource::AssetResource;
using engine::Object;
using engine::Ref;
using engine::Vector3;

void UIMiniGameScene::OnStart() {
    instance = GetTransform().Find("player");
    scene = GetTransform().Find("scene");
}

void UIMiniGameScene::Enabled() {
    CustomManager::GetInstance().Rest(true);
    DimWorld();
}

void UIMiniGameScene::DimWorld() {
    for (const Ref<engine::Light>& light : Object::FindComponents<engine::Light>()) {
        // Lights below this scene stay on. Lights that were off already are not recorded, so
        // Disabled turns on just what was turned off here.
        if (light->IsEnabled() && !light->GetTransform().IsBelow(GetTransform())) {
            light->SetEnabled(false);
            m_worldLights.push_back(light);
        }
    }
}

void UIMiniGameScene::Disabled() {
    CustomManager::GetInstance().Rest(false);
    // The list is emptied as it is taken, so the next Enabled starts afresh. A light destroyed in
    // the meantime is passed over.
    for (const Ref<engine::Light>& light : std::exchange(m_worldLights, {})) {
        if (light)
            light->SetEnabled(true);
    }
}

void UIMiniGameScene::SynLevelParam(int lvId, int meshId) {
    using namespace Common::Resource;
    // Has to come before the lines below, because StartOver clears m_isPlayed and disposes of the
    // loads.
    if (m_isPlayed)
        StartOver();
    m_isPlayed = true;
    ArenaContext::Get().isInZarnGame = true;
    m_lvId = lvId;
    m_floorId = meshId;
    // Level 3 is asked for as zarn_3. The handle is kept so that EndGame can drop the load, whose
    // callback is bound to this object.
    m_levelLoading = StartLoading("zarn_" + std::to_string(lvId), EBundleType::EBundle_MiniGame,
                                  EAssetType::EAsset_Default, engine::Bind<&UIMiniGameScene::OnLevelLoaded>(this));
}

void UIMiniGameScene::EndGame() {
    GameControl::MiniGameOver();
    ReleasePlayerEntity();
    if (m_level) {
        // Taken down while its object still exists; destroying it comes after.
        m_level->TakeDown();
        m_level->GetObject().Destroy();
    }
    if (m_tile)
        m_tile->Destroy();
    // What still flies or lies there.
    if (const Ref<ZarnSceneManager> manager = ArenaContext::Get().manager)
        ObjectPoolManager::UnspawnBelow(manager->GetTransform());
    // A level that still comes is not wanted any more.
    for (Loading* const loading : {&m_levelLoading, &m_floorLoading}) {
        // The handle is set to null before Dispose, so a second EndGame finds nothing to dispose
        // of. It is not cleared when a load finishes, so finished loads are disposed of here too.
        if (const Loading ended = std::exchange(*loading, nullptr))
            ended->Dispose(Common::Resource::Unused::Closes);
    }
}

void UIMiniGameScene::StartOver() {
    // Clears the last round before the parts are set back. Each part below is optional and passed
    // over if absent.
    EndGame();
    m_isPlayed = false;
    const ArenaContext& arena = ArenaContext::Get();
    if (instance)
        instance->SetLocalPlace(Vector3(0), engine::NoRotation);
    if (arena.manager)
        arena.manager->SetPasused(false);
    if (arena.control)
        arena.control->Begin();
    if (const Ref<UnitPlayer> player = arena.Player())
        player->StartOver();
    if (arena.manager && arena.manager->CamControl)
        arena.manager->CamControl->StartOver();
    if (const auto interface = GetObject().GetComponentInChildren<Vortak_UI::UIMainControl>())
        interface->StartOver();
}

void UIMiniGameScene::OnLevelLoaded(AssetResource& level) {
    using namespace Common::Resource;
    const Ref<Object> object = level.Instantiate<Object>();
    if (!object)
        return;
    object->SetName(level.ResourceName());
    object->GetTransform().SetParent(scene.Get(), engine::Keep::LocalPlace);
    object->GetTransform().SetLocalPosition(Vector3(0));
    object->SetActive(true);
    m_level = object->GetComponent<ZarnScene>();
    // By now he is worth what the scripts say.
    if (const Ref<UnitPlayer> player = ArenaContext::Get().Player(); player && player->startHitPointAtFull)
        player->GainPart(1);
    // Asked for only now, because OnFloorLoaded gives the tile to m_level, which is set above.
    // With floor id 7 the name is floor_7.
    m_floorLoading = StartLoading("floor_" + std::to_string(m_floorId), EBundleType::EBundle_MiniGame,
                                  EAssetType::EAsset_Default, engine::Bind<&UIMiniGameScene::OnFloorLoaded>(this));
}

void UIMiniGameScene::OnFloorLoaded(AssetResource& tile) {
    m_tile = tile.Instantiate<Object>();
    if (!m_tile)
        return;
    m_tile->GetTransform().SetParent(&GetTransform(), engine::Keep::LocalPlace);
    m_tile->SetActive(false);
    if (m_level && floor)
        m_level->OnPrefabLoaded(*floor, *m_tile, instance, _terrainSize);
}

MiniGamePlayerEntity* UIMiniGameScene::Hero() const {
    // Looked up by id at each call instead of keeping a pointer, so an entity removed elsewhere is
    // not reached through a dangling one.
    return m_heroId != 0 ? FindEntity<MiniGamePlayerEntity>(m_heroId) : nullptr;
}

void UIMiniGameScene::CreatePlayerEntity(int shenbingID, int fashionID, int wingID, int fabaoID, int mountID) {
    ReleasePlayerEntity();
    const UserEntity* const user = FindUser();
    const BaseEntity* const copy =
        user ? user->CloneFakeEntity(EEntityType::MiniGame_Player, shenbingID, fashionID) : nullptr;
    // Only the id of the copy is kept, and Hero fetches it back in its own type. 0 stands for
    // none, when there is no user or no copy was made.
    m_heroId = copy ? copy->entityID() : 0;
    const MiniGamePlayerEntity* const hero = Hero();
    if (!hero)
        return;
    // Here and below, ids of 0 or less leave that part as the copy has it.
    if (wingID > 0)
        OnWingChange(wingID);
    if (fabaoID > 0)
        OnFabaoChange(fabaoID);
    if (mountID > 0)
        OnMountChange(mountID);
    PlaceHero(*hero);
    PlayerPlayAni(EAniStateType::ZhanLi);
}

// On his mount, if he rides.
void UIMiniGameScene::PlaceHero(const MiniGamePlayerEntity& hero) const {
    if (const Actor body = hero.curInstance()) {
        body->GetTransform().SetParent(instance.Get(), engine::Keep::LocalPlace);
        body->GetTransform().SetLocalPlace(Vector3(0), engine::NoRotation);
    }
}

void UIMiniGameScene::ReleasePlayerEntity() {
    if (Hero())
        EntityManager::GetInstance().RemoveEntity(m_heroId);
    // Reset even if the entity was already gone, so that a stale id is not looked up again.
    m_heroId = 0;
}

void UIMiniGameScene::PlayerPlayAni(EAniStateType state) const {
    if (const MiniGamePlayerEntity* const hero = Hero())
        hero->stateManager().animator().SetState(state);
}

void UIMiniGameScene::OnWingChange(int wingId) const {
    const MiniGamePlayerEntity* const hero = Hero();
    if (hero && hero->wingModule())
        hero->wingModule()->ChangeWing(wingId);
}

void UIMiniGameScene::OnFabaoChange(int fabaoId) const {
    const MiniGamePlayerEntity* const hero = Hero();
    if (hero && hero->magicWeaponModule())
        hero->magicWeaponModule()->ChangeMagicWeapon(fabaoId);
}

void UIMiniGameScene::OnMountChange(int mountId) const {
    MiniGamePlayerEntity* const hero = Hero();
    if (!hero)
        return;
    hero->mountModule().SetRiding(mountId);
    // The body to attach may be another one after the mount changes, so it is put in place again.
    PlaceHero(*hero);
}

void UIMiniGameScene::PlayInstanceAnim(const std::string& anim) {
    // Names other than these two are ignored. This acts on the copied entity, while InstanceAnim
    // acts on the actor in m_figure.
    if (anim == "death")
        PlayerPlayAni(EAniStateType::Death);
    else if (anim == "stand")
        PlayerPlayAni(EAniStateType::ZhanLi);
}

void UIMiniGameScene::AttachParentNode(const Actor& acInstance, const Packages& miniResList) {
    if (!acInstance || !instance)
        return;
    acInstance->DisableControllerBound();
    acInstance->GetTransform().SetParent(instance.Get());
    m_figure.Take(acInstance, miniResList);
}

// The camera settings are ignored; the node just goes back to the origin of its parent.
void UIMiniGameScene::SetInstancePos(const Common::Config::CfgUISceneCameraInfo&) {
    if (instance)
        instance->SetLocalPosition(Vector3(0));
}

void UIMiniGameScene::InstanceAnim(bool effectStatue, const std::string& anim) {
    const Actor& figure = m_figure.Get();
    if (!figure)
        return;
    // Shown in either case; effectStatue decides only about the animation.
    figure->GetObject().SetActive(true);
    if (effectStatue)
        figure->PlayAnimation(anim);
}

void UIMiniGameScene::SetWeaponGray(float gray) {
    // Does nothing for an actor of another kind, since the cast then gives null.
    if (const auto figure = m_figure.Get().As<Common::CharacterInstance>())
        figure->SetWeaponGray(gray);
}

void UIMiniGameScene::PlayAddFxByAnimationID4ActorByID(int fxID, bool play_audio) {
    if (const Actor& figure = m_figure.Get())
        AttachedFxManager::GetInstance().AddFxByAnimationID4ActorByID(
            fxID, figure,
            {.type = Common::EFxType::EFx_User, .layer = LayerUtils::UIScenetLayer, .hasSounds = play_audio});
}

void UIMiniGameScene::Fields(engine::FieldList& fields) {
    fields.Add("floor", &UIMiniGameScene::floor);
    fields.Add("_terrainSize", &UIMiniGameScene::_terrainSize);
}

}
