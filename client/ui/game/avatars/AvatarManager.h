#pragma once

#include "client/core/base/SingleManager.h"

namespace Ombrin {

// Each avatar that is shown has a place of its own far below the world, by its number: the lowest that is free.
class AvatarManager : public SingletonBase<AvatarManager> {
public:
    int GetAvatarIndex();
    // Nothing for a number that nobody was given.
    void RemoveAvatarIndex(int index);

private:
    std::vector<bool> m_isTaken;
};

}
