/*
 * Gives a mortal its mark on first request and settles who frees it: the thing itself when no
 * reference is held at its end, otherwise the last reference to go.
 */
#include "engine/life/Mortal.h"

#include "engine/base/Text.h"

namespace engine {

LifeMark& Mortal::Life() const {
    if (!m_life) {
        static std::uint64_t lastNumber = 0;
        m_life = new LifeMark;
        m_life->number = ++lastNumber;
        if (!m_isDead)
            m_life->target = const_cast<Mortal*>(this);
    }
    return *m_life;
}

std::string Mortal::Describe() const {
    return ReadableTypeName(typeid(*this));
}

void Mortal::Die() {
    if (std::exchange(m_isDead, true) || !m_life)
        return;
    if (m_life->references > 0)
        m_life->epitaph = Describe();
    m_life->target = nullptr;
    // Moved out of the mark first, so the mark no longer holds the companion while TargetDied
    // runs.
    if (const auto companion = std::move(m_life->companion))
        companion->TargetDied();
}

void Mortal::LeaveLife() {
    Die();
    if (m_life && m_life->references == 0)
        delete m_life;
    else if (m_life)
        m_life->isOrphaned = true;
    m_life = nullptr;
}

void Mortal::BeginNewLife() {
    LeaveLife();
    m_isDead = false;
}

Mortal::~Mortal() {
    LeaveLife();
}

}
