/*
 * Decides where a character's body hangs and whether it is in sight, by comparing what should hold
 * now with what m_state says is shown. Update first lets MountModule change the mount, then asks
 * FindSeat, and calls Take only when the body or the seat differs. Riders follow with an Update of
 * their own before the old mount is given up. Carrying is noted on both sides, in the carrier's
 * load and in the load's carrier, and counts only while the two agree.
 */
#include "client/entities/modules/LookModule.h"

#include "client/characters/actors/ActorManager.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/BuffModule.h"
#include "client/entities/modules/MountModule.h"
#include "client/entities/modules/MoveModule.h"

namespace Ombrin {

using Common::ActorInstance;
using engine::Ref;
using engine::Vector3;

namespace {

LookModule* LookOf(std::int32_t entityId) {
    const auto* const entity = entityId == 0 ? nullptr : FindCharacter(entityId);
    return entity ? &entity->lookModule() : nullptr;
}

bool IsShown(EEntityShowState state) {
    return state == EEntityShowState::ShowMode || state == EEntityShowState::ShowFull;
}

}

void LookModule::Update() {
    MountModule& mount = m_ownerEntity.mountModule();
    const MountModule::Change change = mount.Update();
    const bool isShown = IsShown(m_ownerEntity.entityShowState());
    if (mount.mountInstance())
        mount.mountInstance()->GetObject().SetActive(isShown);

    if (const Ref<ActorInstance> body = m_ownerEntity.entityDisplay().ActorInstance()) {
        Seat seat = FindSeat();
        // Of two that carry one another the first does.
        if (seat.carrier && seat.carrier->GetTransform().IsBelow(body->GetTransform()))
            seat = {};
        const bool isMoved = body != m_state.body || seat != m_state.seat;
        if (isMoved)
            Take(body, std::move(seat));
        const bool isFake = m_ownerEntity.isUseFake() || m_state.isReplaced;
        body->GetObject().SetActive(isShown);
        if (body->isFake() != isFake)
            body->ChangeShowState(isFake);
        // The old value shows the moment it comes into sight: false before and true now replays
        // the animation, true twice does not.
        const bool wasSeen = std::exchange(m_state.isSeen, isShown && !isFake);
        if (isMoved || (m_state.isSeen && !wasSeen))
            m_ownerEntity.stateManager().animator().ReplayAni();
    }
    // The riders move off the old mount first, for Finish puts that model aside or removes it.
    if (change) {
        mount.UpdateRiders();
        mount.Finish(change);
    }

    const Ref<ActorInstance> outermost = Outermost();
    const Ref<ActorInstance>& body = m_state.body;
    const Told told{body, outermost, body ? body->modelCount() : 0, outermost ? outermost->modelCount() : 0};
    if (told == m_state.told)
        return;
    // Noted also without an outermost body, so that the same body is told of again when it comes
    // back.
    m_state.told = told;
    if (outermost)
        m_ownerEntity.OnLookChanged();
}

// A hand goes before a mount. A carrier without a body gives no seat, and the mount is asked
// instead.
LookModule::Seat LookModule::FindSeat() const {
    const LookModule* const carrier = LookOf(m_state.carrier);
    if (carrier && carrier->m_state.load.entity == m_ownerEntity.entityID()) {
        const Load& load = carrier->m_state.load;
        if (const Ref<ActorInstance> body = carrier->m_ownerEntity.entityDisplay().ActorInstance())
            return {.carrier = body, .bone = load.bone, .anchor = load.anchor, .isOnMount = false};
    }
    return m_ownerEntity.mountModule().FindSeat();
}

void LookModule::Take(const Ref<ActorInstance>& body, Seat seat) {
    // Needs the old body and seat, so it comes before both are overwritten.
    Leave();
    m_state.body = body;
    m_state.seat = std::move(seat);
    const Seat& now = m_state.seat;
    body->SetScale(m_state.size * now.scale);
    if (now.carrier)
        now.carrier->AttachActorInstance(body, now.bone, {.bone = now.anchor, .isImmediate = now.isOnMount});
    m_ownerEntity.buffModule().ActionBuffScale();
    if (now.driver != 0 && !m_ownerEntity.IsMyEntity())
        m_ownerEntity.moveModule().OnStand();
    // What it carries hangs on this body now.
    TakeUpAgain();
}

void LookModule::Leave() {
    const Seat left = std::exchange(m_state.seat, {});
    if (left.carrier && m_state.body) {
        left.carrier->UnattachInstance(m_state.body);
        m_state.body->SetRotation(left.carrier->GetTransform().Rotation());
        m_state.body->GetTransform().SetPosition(m_ownerEntity.position());
    }
    // Only a passenger on another's mount goes on from here, and only when Resume returns false;
    // he then gets off where the driver is.
    if (left.driver == 0 || m_ownerEntity.moveModule().Resume())
        return;
    if (const BaseEntity* const driver = FindEntity(left.driver))
        m_ownerEntity.SetPosition(driver->position());
    m_ownerEntity.moveModule().OnStand();
}

bool LookModule::isCarried() const {
    return m_state.seat.carrier && m_state.seat.carrier != m_ownerEntity.mountModule().mountInstance();
}

Ref<ActorInstance> LookModule::Outermost() const {
    return m_state.seat.carrier && m_state.seat.isOnMount ? m_state.seat.carrier
                                                          : m_ownerEntity.entityDisplay().ActorInstance();
}

void LookModule::Carry(std::int32_t entityId, const std::string& bone, const std::string& anchor) {
    LookModule* const load = LookOf(entityId);
    if (!load || !load->m_ownerEntity.entityDisplay().isReady() || !m_ownerEntity.entityDisplay().isReady())
        return;
    PutDown();
    m_state.load = {entityId, bone, anchor};
    // Both sides must be set before the Update, or FindSeat would not find the hand.
    load->m_state.carrier = m_ownerEntity.entityID();
    load->Update();
}

void LookModule::PutDown() {
    LookModule* const load = LookOf(std::exchange(m_state.load, {}).entity);
    // If another has taken it up since, its carrier names that one and it stays there.
    if (load && load->m_state.carrier == m_ownerEntity.entityID()) {
        load->m_state.carrier = 0;
        load->Update();
    }
}

// Load and carrier stay noted, so the next Update of the load finds an empty seat, sees a
// difference and hangs it up again.
void LookModule::PutDownForNow() {
    LookModule* const load = LookOf(m_state.load.entity);
    if (load && load->m_state.seat.carrier == m_state.body)
        load->Leave();
}

void LookModule::TakeUpAgain() {
    if (LookModule* const load = LookOf(m_state.load.entity))
        load->Update();
}

void LookModule::Clear() {
    // Needs m_state.load, so it comes before the state is emptied.
    PutDown();
    BaseEntityModule::Clear();
    m_state = {};
}

}
