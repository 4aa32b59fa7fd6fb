#pragma once

#include "engine/life/Delegate.h"

namespace Ombrin {

// The packages without which somebody is not seen as he is: an installation may lack them for now.
class AwaitedPackages {
public:
    // Moves them to the front of the download. True when there are some: `arrived` is called once they are there, or
    // can't be had, unless others are awaited by then.
    bool Await(const std::vector<std::string>& paths, engine::Delegate<void(bool isSuccess)> arrived);
    void Forget();

private:
    std::int64_t m_registration = -1;
};

}
