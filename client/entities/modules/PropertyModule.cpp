/*
 * Keeps a character's fight values between the Lua scripts and the rest of the client. Maximum hit
 * points and action points are fetched from the scripts on demand and remembered for one frame.
 * Changed hit points travel the other way: AddHp, ReduceHp and RevertCurActualHp end in SetCurHp,
 * which raises a flag, and the next OnUpdate sends the latest value.
 */
#include "client/entities/modules/PropertyModule.h"

#include "client/entities/kinds/CharacterEntity.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

namespace {

// The scripts are asked once a frame, whoever wants to know.
template <class Remembered, class Ask>
auto AskOnceAFrame(Remembered& remembered, std::int32_t entityId, const Ask& ask) {
    // The frame is stamped before the scripts are asked, so a nested call in the same frame gets
    // the older value instead of asking again.
    if (std::exchange(remembered.frame, engine::Clock::Frame()) != engine::Clock::Frame())
        remembered.value = ask(entityId);
    return remembered.value;
}

// Servers may name any numbers. The end of the scale stands for what lies beyond it.
std::int64_t Sum(std::int64_t a, std::int64_t b) {
    std::int64_t sum = 0;
    const bool isBeyond = __builtin_add_overflow(a, b, &sum);
    using Scale = std::numeric_limits<std::int64_t>;
    // Two numbers can only overflow when their signs agree, so the sign of b tells which end was
    // passed: the maximum plus 1 stays the maximum.
    return !isBeyond ? sum : b > 0 ? Scale::max() : Scale::min();
}

}

int PropertyModule::Fight_Mode() {
    // Kept until Clear, not for a frame.
    if (!m_values.scriptFightMode)
        m_values.scriptFightMode = CallLuaMethodManager::GetEntityFightMode(m_ownerEntity.entityID());
    return *m_values.scriptFightMode;
}

std::int64_t PropertyModule::maxHp() {
    return AskOnceAFrame(m_values.maxHp, m_ownerEntity.entityID(), CallLuaMethodManager::GetEntityMaxHp);
}

void PropertyModule::SetMaxHp(std::int64_t hp) {
    if (hp == m_values.maxHp.value)
        return;
    m_values.maxHp.value = hp;
    CallLuaMethodManager::SetEntityMaxHp(m_ownerEntity.entityID(), hp);
}

int PropertyModule::currentAp() {
    return AskOnceAFrame(m_values.currentAp, m_ownerEntity.entityID(), CallLuaMethodManager::GetEntityCurAp);
}

int PropertyModule::maxAp() {
    return AskOnceAFrame(m_values.maxAp, m_ownerEntity.entityID(), CallLuaMethodManager::GetEntityMaxAp);
}

float PropertyModule::hpPercent() {
    const std::int64_t max = maxHp();
    return max <= 0 ? 0 : static_cast<float>(m_values.currentHp) / static_cast<float>(max);
}

void PropertyModule::SetCurHp(std::int64_t hp) {
    // The flag gathers changes: 100 to 80 and then 80 again still has to be told.
    m_values.isHpToTell |= std::exchange(m_values.currentHp, hp) != hp;
}

void PropertyModule::AddHp(std::int64_t change) {
    SetCurHp(std::min(Sum(m_values.currentHp, change), maxHp()));
}

void PropertyModule::ReduceHp(std::int64_t change) {
    SetCurHp(std::max<std::int64_t>(Sum(m_values.currentHp, -change), 0));
}

void PropertyModule::SetCurActualHp(std::int64_t hp) {
    m_values.actualHp = hp;
    ++m_values.pendingActions;
}

void PropertyModule::RevertCurActualHp() {
    // With 80 and then 50 noted, the first revert shows nothing and the second shows 50. Surplus
    // reverts are ignored.
    if (m_values.pendingActions > 0 && --m_values.pendingActions == 0)
        SetCurHp(m_values.actualHp);
}

void PropertyModule::OnUpdate(float /*deltaTime*/) {
    // SetScriptHp leaves this flag alone, so a value from the scripts is not by itself sent back
    // to them.
    if (std::exchange(m_values.isHpToTell, false))
        CallLuaMethodManager::SetEntityCurHp(m_ownerEntity.entityID(), m_values.currentHp);
}

void PropertyModule::Clear() {
    BaseEntityModule::Clear();
    m_values = {};
    Radius = 0.5f;
}

}
