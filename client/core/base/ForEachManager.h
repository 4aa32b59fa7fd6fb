#pragma once

#include "engine/base/Log.h"
#include "engine/life/Ref.h"

namespace Ombrin {

// Calls the managers of a list in its order, also those that it gets meanwhile. One that fails is logged and the next
// goes on.
template <class T, class Call>
void ForEachManager(const std::vector<engine::Ref<T>>& managers, Call call) {
    for (std::size_t i = 0; i < managers.size(); ++i) {
        T* const manager = managers[i].Get();
        if (!manager)
            continue;
        try {
            call(*manager);
        } catch (...) {
            engine::LogError("{0}: {1}", manager->Describe(), engine::CurrentErrorText());
        }
    }
}

}
