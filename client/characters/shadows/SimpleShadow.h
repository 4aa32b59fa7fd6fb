#pragma once

#include "engine/object/Object.h"

namespace Ombrin {

// A soft spot under one character. Its owner keeps it, and steps it once a frame.
class SimpleShadow {
public:
    void Init(const engine::Ref<engine::Transform>& character);
    void OnUpdate(engine::Quaternion rotation = engine::NoRotation) const;
    void SetActive(bool isActive) { m_isActive = isActive; }
    void Dispose() { m_character = nullptr; }

private:
    engine::Ref<engine::Transform> m_character;
    float m_size = 0;
    bool m_isActive = true;
};

}
