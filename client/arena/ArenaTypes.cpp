#include "client/arena/ArenaTypes.h"

#include "client/arena/base/ObjectPoolManager.h"
#include "client/arena/bullets/BulletTrigger.h"
#include "client/arena/bullets/ShootParticle.h"
#include "client/arena/stage/Collectible.h"
#include "client/arena/stage/GameControl.h"
#include "client/arena/stage/ZarnSceneManager.h"
#include "client/arena/units/UnitAI.h"
#include "client/arena/units/UnitAnimation.h"

namespace Vortak {

void AddArenaTypes() {
    // Tables of a level.
    engine::Types::Add<Effect_DB, Ability_DB, Collectible_DB, AvatarLevelDB, AvatarPowerDB>();
    engine::Types::Add<ObjectPoolManager, GameControl, ZarnSceneManager, Collectible>();
    engine::Types::Add<UnitPlayer, UnitAI, UnitAnimation, ShootParticle, Bullet, BulletTrigger>();
}

}
