/*
 * Closes the descriptor once, as its number becomes -1.
 */
#include "engine/base/Descriptor.h"

#include <unistd.h>

namespace engine {

void Descriptor::Close() {
    if (m_number >= 0)
        ::close(std::exchange(m_number, -1));
}

}
