/*
 * Adds the arena's types to the engine's type registry in one place: level tables, stage and unit
 * components, bullets and the interface. The includes are needed because the registry is given the
 * types themselves as template arguments. A new arena type that the engine has to know belongs in
 * one of these lists.
 */
#include "client/arena/ArenaTypes.h"

#include "client/arena/base/ObjectPoolManager.h"
#include "client/arena/bullets/BulletTrigger.h"
#include "client/arena/bullets/ShootParticle.h"
#include "client/arena/host/UIMiniGameScene.h"
#include "client/arena/stage/AvatarSpawner.h"
#include "client/arena/stage/CameraControl.h"
#include "client/arena/stage/Collectible.h"
#include "client/arena/stage/GameControl.h"
#include "client/arena/stage/SpawnerPoints.h"
#include "client/arena/stage/Trigger.h"
#include "client/arena/stage/VisualScripts.h"
#include "client/arena/stage/ZarnSceneManager.h"
#include "client/arena/ui/Overlays.h"
#include "client/arena/ui/UIBuffIcons.h"
#include "client/arena/ui/UIHUD.h"
#include "client/arena/ui/UIMainControl.h"
#include "client/arena/ui/UITextOverlay.h"
#include "client/arena/units/UnitAI.h"
#include "client/arena/units/UnitAnimation.h"

namespace Vortak {

// Takes nothing and returns nothing; its whole effect is on the shared registry. PooledCopy is not
// among the types, as ObjectPoolManager::Make adds that component from code.
void AddArenaTypes() {
    using engine::Types;
    // Tables of a level.
    Types::Add<Effect_DB, Ability_DB, Collectible_DB, AvatarLevelDB, AvatarPowerDB>();
    Types::Add<UIMiniGameScene, ObjectPoolManager, GameControl, ZarnSceneManager, ZarnScene, CameraControl, Collectible,
               AvatarSpawner>();
    Types::Add<SceneSpawnerPoints, CollectSpawnerPoints, AvatarSpawnerPoints, MoveSpawnerPoints, ZarnPath, Trigger,
               TrailController, PlayerControl, Movement, AudioManager, AbilityManager>();
    Types::Add<UnitPlayer, UnitAI, UnitAnimation, ShootParticle, Bullet, BulletTrigger>();
    // The visual scripts keep a list of their own behind this call, so their types are added there
    // and not here.
    AddVisualScriptTypes();

    using namespace Vortak_UI;
    // The using directive above holds only to the end of this function, and lets the interface
    // types be named without their namespace.
    Types::Add<UIMainControl, UIHUD, ZarnTouchInput, ZarnJoystick, UIPauseMenu, UIGameOver, UIMessage, UIOverlayManager,
               UIUnitOverlay, UIPlayerHitEffect, UIBuffIcons, UITextOverlay, UIItemCallback, UIAbilityButton, UICursor,
               UIObjectiveDisplay>();
}

}
