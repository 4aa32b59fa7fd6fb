/*
 * Carries one body through a step of Bullet: Take copies settings, place and velocity in, Give
 * copies the result out. The transform's move count, remembered in between, shows whether somebody
 * else has moved the object since. The body's solid hulls are children of one compound shape,
 * rebuilt only when a hull, its solid or its place relative to the body changes.
 */
#include "engine/physics/SimulatedBody.h"

#include <cmath>

#include "engine/physics/RigidBody.h"

namespace engine {

namespace {

constexpr Vector3 Gravity{0, -9.81f, 0};
constexpr float LeastMass = 1e-10f;
constexpr float MostMass = 1e10f;
constexpr float HighestSpeed = 1e4f;
constexpr float TurnDamping = 0.05f;
constexpr btScalar SamePlace = 1e-4f;

btVector3 FreeAxes(Axes frozen) {
    return {frozen.x ? 0.0f : 1.0f, frozen.y ? 0.0f : 1.0f, frozen.z ? 0.0f : 1.0f};
}

// Adds up squared differences of the origin and the three rows, so the limit is squared too and no
// root is needed.
bool AreAlike(const btTransform& a, const btTransform& b) {
    btScalar difference = a.getOrigin().distance2(b.getOrigin());
    for (int row = 0; row < 3; ++row)
        difference += a.getBasis()[row].distance2(b.getBasis()[row]);
    return difference < SamePlace * SamePlace;
}

// NaN or infinity in one component spreads to the squared length. So does a value whose square
// overflows.
bool IsFinite(const btVector3& vector) {
    return std::isfinite(vector.length2());
}

bool IsFinite(const btTransform& place) {
    return IsFinite(place.getOrigin()) && std::isfinite(place.getRotation().length2());
}

}

SimulatedBody::SimulatedBody(BodyParts& parts) : m_parts(parts) {
    m_rigid.setUserPointer(this);
    m_rigid.setActivationState(DISABLE_DEACTIVATION);
    // Take applies gravity itself, because the component can switch it off.
    m_rigid.setFlags(m_rigid.getFlags() | BT_DISABLE_WORLD_GRAVITY);
    m_rigid.setDamping(0, TurnDamping);
    Follow();
}

// Needs at least one member. An index out of range, such as -1, which becomes huge when unsigned,
// gives the first.
Hull* SimulatedBody::Member(int child) const {
    const auto index = static_cast<std::size_t>(child);
    return m_members[index < m_members.size() ? index : 0].first;
}

// Goes on from where somebody put it.
void SimulatedBody::Follow() {
    const Transform& transform = m_parts.owner.GetTransform();
    const btTransform place(ToBullet(transform.Rotation()), ToBullet(transform.Position()));
    // Noted even when the place is not finite: the body then keeps its last place and does not
    // read the same one again.
    m_moveCount = transform.MoveCount();
    if (!IsFinite(place))
        return;
    m_rigid.setWorldTransform(place);
    m_rigid.setInterpolationWorldTransform(place);
}

void SimulatedBody::Assemble() {
    decltype(m_members) wanted;
    for (Hull* const hull : m_parts.hulls) {
        if (hull->leaf && !hull->isTrigger)
            wanted.emplace_back(hull, hull->shape.Solid());
    }
    // Brings world places into the body's space: unturned, with the body at x = 5 and a hull at x
    // = 7, the child sits at x = 2.
    const btTransform toBody = m_rigid.getWorldTransform().inverse();
    const auto isInPlace = [&](int child) {
        return AreAlike(m_shape.getChildTransform(child), toBody * Member(child)->shape.At().place);
    };
    bool isSame = wanted == m_members;
    // Places are compared only when the lists match, since m_members may still name hulls that are
    // gone.
    for (int child = 0; isSame && child < m_shape.getNumChildShapes(); ++child)
        isSame = isInPlace(child);
    if (isSame)
        return;
    // The compound points plainly at shapes that m_members keeps alive, so its children go before
    // the list is replaced.
    while (m_shape.getNumChildShapes() > 0)
        m_shape.removeChildShapeByIndex(m_shape.getNumChildShapes() - 1);
    m_members = std::move(wanted);
    for (const auto& [hull, solid] : m_members)
        m_shape.addChildShape(toBody * hull->shape.At().place, solid.get());
    // Adding a child only widens the box; without this it would keep room for the removed ones.
    m_shape.recalculateLocalAabb();
}

// The order matters: children are placed relative to the body, so Follow comes before Assemble,
// and inertia needs the finished shape.
void SimulatedBody::Take() {
    RigidBody& owner = m_parts.owner;
    if (owner.GetTransform().MoveCount() != m_moveCount)
        Follow();
    Assemble();

    // NaN would pass through the clamp. Zero and negative masses become LeastMass.
    const float mass = std::isnan(owner.m_mass) ? 1 : std::clamp(owner.m_mass, LeastMass, MostMass);
    btVector3 inertia(0, 0, 0);
    m_shape.calculateLocalInertia(mass, inertia);
    m_rigid.setMassProps(mass, inertia);
    m_rigid.setLinearFactor(FreeAxes(owner.m_frozenMoves));
    m_rigid.setAngularFactor(FreeAxes(owner.m_frozenTurns));

    // Bullet multiplies a force by the linear factor as it is applied, so the factor has to be set
    // before this.
    if (owner.m_usesGravity)
        m_rigid.applyCentralForce(ToBullet(Gravity * mass));

    btVector3 velocity = ToBullet(owner.m_velocity);
    if (!IsFinite(velocity))
        velocity.setZero();
    else if (velocity.length() > HighestSpeed)
        velocity *= HighestSpeed / velocity.length();
    m_rigid.setLinearVelocity(velocity * m_rigid.getLinearFactor());
}

void SimulatedBody::Give() {
    RigidBody& owner = m_parts.owner;
    Transform& transform = owner.GetTransform();
    const btTransform& place = m_rigid.getWorldTransform();
    // When the result is not finite, the transform is left alone and the body returns to it at
    // rest.
    if (!IsFinite(place) || !IsFinite(m_rigid.getAngularVelocity())) {
        Follow();
        m_rigid.setAngularVelocity({0, 0, 0});
        owner.m_velocity = Vector3(0);
        return;
    }
    if (owner.m_frozenMoves != Axes::All())
        transform.SetPosition(FromBullet(place.getOrigin()));
    if (owner.m_frozenTurns != Axes::All())
        transform.SetRotation(FromBullet(place.getRotation()));
    // Read at once, so that the count shows whatever moves it from here on.
    transform.LocalToWorld();
    m_moveCount = transform.MoveCount();
    owner.m_velocity = FromBullet(m_rigid.getLinearVelocity());
}

}
