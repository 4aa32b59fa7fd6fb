#pragma once

#include "engine/base/Descriptor.h"

// A port of this machine whose connections are neither made nor refused, as if the server had gone from the network.
class DeafPort {
public:
    DeafPort();
    int Number() const { return m_number; }

private:
    engine::Descriptor m_listener, m_only;
    int m_number = 0;
};
