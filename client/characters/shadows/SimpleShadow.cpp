/*
 * Passes one character's position and spot size to SimpleShadowMgr at each update, if it is active
 * and its layer may have shadows.
 */
#include "client/characters/shadows/SimpleShadow.h"

#include "client/characters/shadows/SimpleShadowMgr.h"

namespace Ombrin {

void SimpleShadow::Init(const engine::Ref<engine::Transform>& character) {
    constexpr float Size = 0.8f;
    m_character = character;
    const engine::Transform* const holder = character ? character->Parent() : nullptr;
    const float scale = holder ? holder->LocalScale().x : 1;
    // A holder scaled by 2 gives 0.4; a scale of zero or less keeps 0.8.
    m_size = scale > 0 ? Size / scale : Size;
}

void SimpleShadow::OnUpdate(engine::Quaternion /*rotation*/) const {
    if (m_isActive && m_character && SimpleShadowMgr::GetInstance().CanShowShadow(m_character->GetObject().Layer()))
        SimpleShadowMgr::GetInstance().AddShadow(m_character->Position(), m_size);
}

}
