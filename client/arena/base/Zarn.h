#pragma once

#include "engine/life/Event.h"
#include "engine/object/Layers.h"
#include "engine/object/Object.h"

namespace Vortak {

class Ability;
struct Effect;
class Unit;
class UnitPlayer;

// The layers by which the arena's things tell one another apart.
struct ArenaLayer {
    enum Number {
        Player = 8,
        AIUnit = 9,
        ShootObject = 10,
        Collectible = 11,
        Trigger = 12,
        Terrain = 13,
        // The four walls at the edges of the picture, off which bullets bounce.
        Camera = 14,
        // Fades out while it hides the player.
        SceneTransparent = 15,
        Collecter = 17,
        Fly = 19,
    };
};

// What happens in the arena, for whoever shows it. Listeners subscribe while they are active.
struct Zarn {
    engine::Event<const std::string&> onGameMessage;
    engine::Event<bool> onGameOver;
    engine::Event<> onObjectiveCompleted, onTimeWarning, onTimeUp;
    engine::Event<Unit&> onNewUnit;
    // The player's, for as long as it is not `expired`.
    engine::Event<std::shared_ptr<const Effect>> onGainEffect;
    engine::Event<> onResetAllEffect;
    // What was gathered since the last level, and what this level needs: 0 or less at the highest.
    engine::Event<int, int> onPlayerExpChange;
    // Positive from an attack, negative where hit points were taken directly.
    engine::Event<float> onPlayerDamaged;
    engine::Event<> onPlayerDestroyed, onPlayerRespawned;
    engine::Event<Ability&> onSwitchAbility;
    // And the place of the one that it replaces.
    engine::Event<Ability&, int> onNewAbility;
    engine::Event<const std::string&> onFireFail, onFireAltFail, onAbilityActivationFail;
    engine::Event<UnitPlayer&> onPlayerLevelUp;
    // A reward box lies there now, or is gone.
    engine::Event<bool, engine::Object&> onRewardBoxChange;
    engine::Event<float> onCameraShake;
};

}
