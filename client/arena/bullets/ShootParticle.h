#pragma once

#include "client/arena/bullets/BulletRules.h"
#include "client/arena/fight/Ability.h"

namespace Vortak {

// One volley. Its children are the bullets; it places them, starts them and takes them back, and goes back to its pool
// when its time is over.
class ShootParticle final : public engine::Component {
public:
    _BulletInit initType = _BulletInit::SelfPosAndRot;
    int bulletCount = 1;
    float lifeTime = 5;
    // Of each bullet; 0 or less: no limit.
    int hitNum = -1;
    // How far bullets are apart: exactly with `fixedArrange`, else by chance.
    float randomOffset = 0, randomAngle = 0;
    bool fixedArrange = false;
    // Where they come from: the shooter, or the bullet that launched this volley. Else from here.
    bool followOwner = false, followParentSkill = false;
    float circleOffsetAngle = 0;
    // Follows the changing ability while it lasts.
    bool synBulletPost = false;
    // In which targets are looked for.
    float range = 0;
    float beatBack = 0;
    float emitCD = 0;
    // Of an enemy's volley; else a copy of the ability that launched it, which may be gone by now.
    AbilityData ability;
    float speedMul = 1, scaleMul = 1;

    // What bullets ask of it.
    AttackInstance attInstance;
    int srcLayer = 0;
    engine::LayerMask targetMask;

    static void Fields(engine::FieldList& fields);

    void Shoot(Ability& by, int layer, AttackInstance attack, const engine::Ref<Bullet>& launchedBy);
    // With its own settings.
    void Shoot(int layer, AttackInstance attack);
    // Ends it now.
    void End();
    // It runs, and this ability has launched it.
    bool IsOf(const Ability& one) const { return m_launcher.Get() == &one; }

    void BackFreeBullet(Bullet& bullet);
    void EachFrame() override;

private:
    struct Aim {
        engine::Vector3 place{0};
        engine::Quaternion turn = engine::NoRotation;
        engine::Ref<Unit> target;
    };

    void Begin(int layer);
    void ReadAbility();
    void Synchronise();
    // Of the whole volley.
    float EmitLifeTime() const;
    engine::Ref<Bullet> GetFreeBullet();
    void Emit(int count);
    // False when the bullet has to be left out.
    bool TakeAim(Aim& aim) const;
    engine::Ref<Unit> FindTarget(bool isNearest) const;
    void Place(Bullet& bullet, Aim& aim, int step) const;
    static std::vector<engine::Ref<Bullet>> BulletsOf(const engine::Transform& volley);
    // Among the others.
    static void NotePlace(Bullet& bullet);

    engine::Ref<Ability> m_launcher;
    engine::Ref<Bullet> m_parentBullet;
    std::vector<engine::Ref<Bullet>> m_freeBullets;
    bool m_knowsPlaces = false;
    // He may be gone.
    engine::Vector3 m_shooterPlace{0};
    double m_startTime = 0;
    float m_currEmitCD = 0, m_lastSynTime = 0;
    int m_currEmitNum = 0;
    bool m_isDestroyed = false, m_soundTriggered = false;
};

}
