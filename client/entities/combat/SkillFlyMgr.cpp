/*
 * Moves effects along a path from one entity to another, frame by frame. Add only queues a flight
 * with its start and duration; OnUpdate then takes it through waiting, flying and ended, and
 * removes it once its effects are handed back. The flags isStarted and isEnd carry that state
 * between frames, and both ends of the path are found through PlaceOn, which looks the entity up
 * afresh at each call.
 */
#include "client/entities/combat/SkillFlyMgr.h"

#include "client/characters/actors/ClientCommon.h"
#include "client/characters/effects/FxManager.h"
#include "client/config/RecordViews.h"
#include "client/entities/manager/EntityManager.h"
#include "engine/frame/Clock.h"
#include "schema/config/effect.pb.h"

namespace Ombrin {

using namespace Common::Config;
using Common::ClientCommon;
using Common::FxManager;
using engine::Clock;
using engine::Vector3;

namespace {

// The values of ConfFlyAnimationFxSet::flyType; a chain is made of straight flights.
enum FlyType { Straight, Arc, Chain, Waves };

// None without the entity.
std::optional<Vector3> PlaceOn(std::int32_t entityID, int attachMode, int bone, Vector3 offset) {
    const auto* const entity = FindCharacter(entityID);
    if (!entity)
        return {};
    const auto mode = static_cast<EAttachModeType>(attachMode);
    const bool isOnBone = mode == EAttachModeType::EAttachMode_UserBone || mode == EAttachModeType::EAttachMode_Follow;
    // Only the two bone modes follow a bone; the others use the entity's own position. The offset
    // is added as it stands and does not turn with the entity.
    return offset +
           (isOnBone ? entity->entityDisplay().GetBonePosition(static_cast<EBoneType>(bone), 0) : entity->position());
}

}

void SkillFlyMgr::Add(std::int32_t srcEntityID, std::int32_t targetID, const ConfFlyAnimationFxSet& effects,
                      float delayTime) {
    const BaseEntity* const target = FindEntity(targetID);
    if (!target || target->isUseFake())
        return;
    const float speed = effects.speed() > 0 ? effects.speed() : ClientCommon::Default_FlySpeed;
    // The flight keeps a pointer to the record and reads it each frame, so the record must outlive
    // the flight. The duration is fixed here, before the delay has passed.
    m_flyList.push_back({srcEntityID, targetID, &effects, Clock::Time() + delayTime,
                         ClientCommon::ComputeFlyTime(srcEntityID, targetID, speed)});
}

// One that arrives is seen there for a frame.
void SkillFlyMgr::OnUpdate(float /*frameTime*/) {
    for (SkillFly& flight : m_flyList) {
        // The comparison is strict, so even with a delay of 0 a flight waits until the clock has
        // moved past the moment of Add. Once begun, it also makes its first move in the same
        // update.
        if (!flight.isStarted && Clock::Time() > flight.begin_time)
            flight.Begin();
        if (flight.isEnd)
            flight.Stop();
        else if (flight.isStarted)
            flight.Fly();
    }
    // An ended flight that still holds effects is kept, because Stop has to return them in the
    // next update. One that never got any goes at once.
    std::erase_if(m_flyList, [](const SkillFly& flight) { return flight.isEnd && flight.fxs.empty(); });
}

void SkillFlyMgr::SkillFly::Aim() {
    target = PlaceOn(tar_id, fly_afx->targetstickmode(), fly_afx->targetstickbone(), stickOffestPos(*fly_afx))
                 .value_or(target);
}

void SkillFlyMgr::SkillFly::Begin() {
    isStarted = true;
    Aim();
    if (fly_afx->flytype() == Waves)
        wave = FlightPaths::Wave::Random();
    const BaseEntity* const caster = FindEntity(src_id);
    const Common::EFxType type = caster ? caster->FxType(Common::FxCause::Skill) : Common::EFxType::EFx_Player;
    bool isFirst = true;
    for (const ConfEffect& effect : fly_afx->animationfx().effect_list()) {
        const engine::Ref<Common::FxInstance> fx = FxManager::GetInstance().GetFxInstance(effect.fx_name(), type);
        // The first effect alone sets the start that all of them share. This happens before the
        // null check, so the start is set even if that effect could not be had.
        if (std::exchange(isFirst, false))
            start =
                PlaceOn(src_id, effect.fx_stickmode(), effect.fx_stickbone(), stickOffestPos(effect)).value_or(start);
        if (!fx)
            continue;
        fx->SetPostion(start);
        fx->Play();
        fxs.push_back({fx, effect.deletedelay() / 1000});
    }
}

void SkillFlyMgr::SkillFly::Fly() {
    Aim();
    // Runs from 0 at the start to 1 on arrival: half a second into a flight of 2 seconds gives
    // 0.25. A late frame may give more than 1, and a duration of 0 counts as arrived, which also
    // avoids the division.
    const float part = totalNeedTime > 0 ? static_cast<float>(Clock::Time() - begin_time) / totalNeedTime : 1;
    Vector3 position(0);
    switch (fly_afx->flytype()) {
    case Straight:
    case Chain:
        position = FlightPaths::Line(start, target, part);
        break;
    case Arc:
        position = FlightPaths::Parabola(start, target, fly_afx->parabolaheight(), part);
        break;
    case Waves:
        position = FlightPaths::Along(wave, start, target, part);
        break;
    default:
        // An unknown type ends unmoved, and the next update returns its effects.
        isEnd = true;
        return;
    }
    isEnd = isEnd || part >= 1;
    for (const Flying& flying : fxs) {
        if (!flying.fx)
            continue;
        flying.fx->LookAtTarget(target);
        flying.fx->SetPostion(position);
    }
}

void SkillFlyMgr::SkillFly::Stop() {
    // The exchange empties fxs, which lets OnUpdate erase the flight in the same pass.
    for (const Flying& flying : std::exchange(fxs, {}))
        FxManager::GetInstance().AddCache(flying.fx, flying.stay);
}

}
