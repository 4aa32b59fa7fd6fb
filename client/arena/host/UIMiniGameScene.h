#pragma once

#include "client/arena/stage/ZarnScene.h"
#include "client/characters/states/AniStateTypes.h"
#include "client/resources/loading/LoadingTask.h"
#include "client/ui/framework/panels/UISceneBase.h"
#include "client/ui/game/figures/ModelPlace.h"
#include "client/ui/game/scenes/SceneGuest.h"
#include "engine/render/Light.h"

namespace Ombrin {
class MiniGamePlayerEntity;
}

namespace Vortak {

// The scene behind the arena's panel. A script names the level: it is loaded and begins, as often as the script wants.
// While this is seen the world's input rests.
class UIMiniGameScene final : public Ombrin::UISceneBase, public Ombrin::SceneGuest {
public:
    // Carries the player's unit, and whatever shows him. And the parents of the level and of the floor.
    engine::Ref<engine::Transform> instance, scene, floor;
    // Along x and z.
    engine::Vector2 _terrainSize{50};

    static void Fields(engine::FieldList& fields);

    // Begins a game in this level on that floor. One that was played before is over, with all that came of it; what
    // scripts set before the first one holds.
    void SynLevelParam(int lvId, int meshId);
    int m_CurLvId() const { return m_lvId; }

    // Somebody who looks like the player, in these things; what is 0 stays as the copy has it.
    void CreatePlayerEntity(int shenbingID, int fashionID, int wingID, int fabaoID, int mountID);
    void ReleasePlayerEntity();
    void PlayerPlayAni(Ombrin::EAniStateType state) const;
    void OnWingChange(int wingId) const;
    void OnFabaoChange(int fabaoId) const;
    void OnMountChange(int mountId) const;

    void AttachParentNode(const Actor& acInstance, const Packages& miniResList) override;
    void SetInstancePos(const Ombrin::Common::Config::CfgUISceneCameraInfo&) override;
    void DestroyEntityObj() override { m_figure.Clear(); }
    void InstanceAnim(bool effectStatue, const std::string& anim) override;
    // "death" and "stand".
    void PlayInstanceAnim(const std::string& anim) override;
    void SetWeaponGray(float gray) override;
    void PlayAddFxByAnimationID4ActorByID(int fxID, bool play_audio) override;

    void Enabled() override;
    void Disabled() override;
    void Destroyed() override { EndGame(); }
    void PanelsClosed() override { StartOver(); }

protected:
    void OnStart() override;

private:
    using Loading = Ombrin::Common::Resource::LoadingTaskPtr;

    void DimWorld();
    void EndGame();
    // All is as before the first game.
    void StartOver();
    void OnLevelLoaded(Ombrin::Common::Resource::AssetResource& level);
    void OnFloorLoaded(Ombrin::Common::Resource::AssetResource& tile);
    Ombrin::MiniGamePlayerEntity* Hero() const;
    void PlaceHero(const Ombrin::MiniGamePlayerEntity& hero) const;

    // Off while the arena has a light of its own.
    std::vector<engine::Ref<engine::Light>> m_worldLights;
    int m_lvId = 0, m_floorId = 0;
    bool m_isPlayed = false;
    Loading m_levelLoading, m_floorLoading;
    engine::Ref<ZarnScene> m_level;
    engine::Ref<engine::Object> m_tile;

    // The copy of the player is an entity.
    std::int32_t m_heroId = 0;
    // What a panel puts there.
    Ombrin::ModelPlace m_figure;
};

}
