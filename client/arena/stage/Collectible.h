#pragma once

#include "client/arena/base/ObjectPoolManager.h"
#include "client/arena/units/UnitPlayer.h"

namespace Vortak {

// Lies on the floor until the player has it: experience, a heal, an effect, a bomb or a reward box. Some come flying
// when he is near, the others wait until he walks onto them.
class Collectible : public engine::Component {
public:
    using Template = engine::Ref<engine::ObjectTemplate>;

    int ID = -1;
    std::string collectibleName = "Collectible", desp;
    engine::Ref<engine::Sprite> icon;
    // What it gives. Whoever drops it may change the two amounts for this one time.
    int hitPoint = 0, exp = 0;
    // Of the player's full hit points.
    float hpPercent = 0;
    // Holds the game up until a script has shown what was in it.
    bool isBox = false;
    // A bomb.
    bool clearAllUnit = false;
    int effectID = -1;
    Template triggerEffectObj;
    bool autoDestroyEffectObj = true;
    float effectObjActiveDuration = 2;
    bool selfDestruct = false;
    float selfDestructDuration = 5;
    bool blinkBeforeDestroy = false;
    float blinkDuration = 0;
    engine::Ref<engine::Object> blinkObj;

    static void Fields(engine::FieldList& fields);
    void Created() override;
    void Enabled() override;
    void EachFrame() override;
    void Disabled() override;

private:
    bool WaitsForPlayer() const { return clearAllUnit || isBox || hpPercent > 0 || hitPoint > 0; }
    void SetFlying(bool isFlying);
    void FlyTo(engine::Vector3 goal);
    void Give(UnitPlayer& player) const;
    engine::Task Blink();

    int m_effectIdx = -1;
    // As the template has them.
    int m_ownHitPoint = 0, m_ownExp = 0;
    ObjectPoolManager::Loan m_life;
    bool m_isFlying = false;
};

// All that may lie in a level. Drops and scenes name them by `ID`.
class Collectible_DB : public engine::Asset {
public:
    std::vector<Collectible::Template> objList;

    // -1 when there is none.
    int IndexOf(int id) const;
    static void Fields(engine::FieldList& fields);
};

}
