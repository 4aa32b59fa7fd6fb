/*
 * Steers the pet each frame: ChooseState settles what it does, then the function for that state
 * acts. Follow and Fight fall back to Idle when they are done, and the next frame turns Idle into
 * following, fighting or strolling. Walking goes through Step, which tests the ground first.
 * Without an owner, or with the pet AI switched to 0, nothing happens and the state is kept.
 */
#include "client/entities/modules/LogicUserPetAIState.h"

#include "client/config/CurrentScene.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/kinds/PetEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/manager/UserPetManager.h"
#include "client/entities/modules/MoveModule.h"
#include "client/entities/modules/PropertyModule.h"
#include "client/entities/modules/SkillModule.h"
#include "client/entities/modules/UseSkillModule.h"
#include "client/world/navigation/NavMeshManager.h"
#include "engine/base/Random.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

using engine::Vector3;

namespace {

const Common::Config::CfgPetConfig& Config() {
    return UserPetManager::GetInstance().petConfig();
}

float GroundDistance(Vector3 a, Vector3 b) {
    // Height is left out, so a player flying high above the pet counts as near.
    return Utils::fastApproxDistance(a.x, a.z, b.x, b.z);
}

}

float LogicUserPetAIState::DistanceTo(const CharacterEntity& owner) const {
    return GroundDistance(m_pet.position(), owner.position());
}

void LogicUserPetAIState::OnUpdate() {
    const CharacterEntity* const owner = m_pet.petOwner();
    if (UserPetManager::GetInstance().aiState() == 0 || !owner)
        return;
    ChooseState(*owner);
    switch (m_curState) {
    case ePetAIState::Follow:
        Follow(*owner);
        break;
    case ePetAIState::Fight:
        Fight(*owner);
        break;
    case ePetAIState::Patrol:
        Patrol(*owner);
        break;
    default:
        break;
    }
}

void LogicUserPetAIState::ChooseState(const CharacterEntity& owner) {
    // It ends when the pet has caught up.
    if (m_curState == ePetAIState::Follow)
        return;
    // The order is the priority: keeping up, then fighting, then strolling. Following starts above
    // force_follow_dis but ends below min_follow_dis: with 8 and 2 it starts at 8.1, goes on at 5
    // and ends at 1.9, so the pet doesn't waver at one limit.
    if (DistanceTo(owner) > Config().force_follow_dis())
        ChangeState(ePetAIState::Follow, owner);
    else if (IsCanFighting(owner))
        ChangeState(ePetAIState::Fight, owner);
    else if (m_curState == ePetAIState::Idle)
        ChangeState(ePetAIState::Patrol, owner);
}

void LogicUserPetAIState::ChangeState(ePetAIState state, const CharacterEntity& owner) {
    // Asking for the present state changes nothing; a stroll under way keeps its goal and time.
    if (state == m_curState)
        return;
    if (m_curState != ePetAIState::Fight)
        m_pet.aiController()->Stop(0);
    if (state == ePetAIState::Patrol) {
        // The first goal lies one unit from the player, on the pet's side: with the player at x =
        // 10 and the pet at 4 it is 9. The new time keeps Patrol from replacing it at once.
        m_partrolRealPos = owner.position() - engine::Normalized(owner.position() - m_pet.position());
        DrawPatrolTime();
    }
    m_curState = state;
}

void LogicUserPetAIState::DrawPatrolTime() {
    m_patrolTime =
        engine::Clock::Time() + engine::Random::Range(Config().patrol_interal_min(), Config().patrol_interal_max());
}

bool LogicUserPetAIState::IsCanFighting(const CharacterEntity& owner) const {
    const BaseEntity* const target = FindEntity(m_pet.GetAttackTargetID());
    // Measured from the player, not from the pet: with a follow distance of 8 and a skill range of
    // 5, a target up to 13 away will do.
    return target && owner.propertyModule().IsFighting() && !CurrentScene().forbid_use_pet_skill() &&
           GroundDistance(owner.position(), target->position()) <= Config().force_follow_dis() + Config().skill_range();
}

void LogicUserPetAIState::Follow(const CharacterEntity& owner) {
    const float distance = DistanceTo(owner);
    // Too far to walk: the pet is set down beside the player. It stays in Follow, and the next
    // frame measures the distance again.
    if (distance >= Config().max_follow_dis()) {
        const float beside = Config().follow_offset();
        m_pet.SetPosition(owner.position() + Vector3(beside, 0, beside));
        m_pet.moveModule().OnStand();
    } else if (distance < Config().min_follow_dis()) {
        m_pet.moveModule().OnStand();
        ChangeState(ePetAIState::Idle, owner);
    } else {
        const Vector3 direction = engine::Normalized(owner.position() - m_pet.position());
        const float step = engine::Clock::FrameTime() * m_pet.moveModule().movingSpeed();
        Step(m_pet.position() + direction * step, direction);
    }
}

void LogicUserPetAIState::Fight(const CharacterEntity& owner) {
    if (DistanceTo(owner) > Config().force_follow_dis()) {
        ChangeState(ePetAIState::Follow, owner);
        return;
    }
    // ChooseState doesn't end a fight whose target is gone, so it happens here.
    if (!IsCanFighting(owner)) {
        ChangeState(ePetAIState::Idle, owner);
        return;
    }
    m_skillTimer += engine::Clock::FrameTime();
    if (m_skillTimer <= Config().use_skill_interval())
        return;
    // Reset before the skill is tried: if a cast or cooldown prevents it, the next try waits a
    // whole interval.
    m_skillTimer = 0;
    UseSkillModule& skills = *m_pet.useSkillModule();
    if (m_pet.ActiveSkill() != 0 && !m_pet.skillModule().isCastingSkill && !skills.IsInClientShowCDStatus() &&
        !skills.IsInCommonCDStaus())
        skills.UseSkillByID(m_pet.ActiveSkill());
}

Vector3 LogicUserPetAIState::PatrolPoint(Vector3 owner, Vector3 inUnitSphere, float radius) {
    static constexpr float Nearest = 0.5f;
    // Pushes a coordinate at least 0.5 away from the player and keeps its sign; 0 goes to the
    // positive side. With radius 3, a draw of (0.1, 0, -0.5) becomes (0.3, 0, -1.5) and then (0.5,
    // 0, -1.5).
    const auto away = [](float value) { return value < 0 ? std::min(value, -Nearest) : std::max(value, Nearest); };
    const Vector3 way = inUnitSphere * radius;
    return owner + Vector3(away(way.x), way.y, away(way.z));
}

void LogicUserPetAIState::Patrol(const CharacterEntity& owner) {
    if (engine::Clock::Time() > m_patrolTime) {
        m_partrolRealPos = PatrolPoint(owner.position(), engine::Random::InsideUnitSphere(), Config().patrol_radius());
        DrawPatrolTime();
    }
    const Vector3 place = m_pet.position();
    const float distance = Utils::GetDistanceEx(place, m_partrolRealPos);
    // Already there: it waits for the next goal, and no direction has to be made from almost no
    // distance.
    if (distance < Utils::C_FLOAT_MIN_VALUE)
        return;
    // The goal takes the pet's height, so the stroll stays level.
    m_partrolRealPos.y = place.y;
    const Vector3 direction = engine::Normalized(m_partrolRealPos - place);
    const float step = engine::Clock::FrameTime() * m_pet.moveModule().movingSpeed();
    // The last step ends on the goal itself: with 0.1 left and a step of 0.3 the pet would
    // otherwise overshoot and turn back.
    Step(step >= distance ? m_partrolRealPos : place + direction * step, direction);
}

void LogicUserPetAIState::Step(Vector3 place, Vector3 direction) {
    // A blocked pet keeps its state and tries again in the next frame.
    if (NavMeshManager::IsBlock(place, m_pet.pathLayer()))
        m_pet.moveModule().OnStand();
    else
        m_pet.MoveToPosition(place, direction);
}

}
