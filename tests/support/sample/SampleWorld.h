#pragma once

#include "engine/runtime/Runtime.h"
#include "tests/support/ScratchFolder.h"

// The world of content/, packed and entered as the client does it.
class SampleWorld {
public:
    explicit SampleWorld(const std::string& contentFolder);
    // False when it cannot be packed.
    bool IsPacked() const { return m_isPacked; }
    // Until the scene stands.
    void Enter();
    bool End() { return m_runtime.End(); }

    engine::Runtime& GetRuntime() { return m_runtime; }

private:
    ScratchFolder m_folder;
    bool m_isPacked;
    engine::Runtime m_runtime;
};
