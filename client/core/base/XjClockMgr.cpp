/*
 * Stores each timer with its absolute end time. A step runs those that are due, slides the waiting
 * ones forward in their order and cuts off the rest.
 */
#include "client/core/base/XjClockMgr.h"

#include "engine/base/Log.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

void XjClockMgr::Add(float delay, engine::Delegate<void()> callback) {
    if (callback)
        m_actives.push_back({engine::Clock::Time() + delay, std::move(callback)});
}

void XjClockMgr::DoUpdate(float /*frameTime*/) {
    const double now = engine::Clock::Time();
    std::size_t waiting = 0;
    for (std::size_t i = 0; i < m_actives.size(); ++i) {
        // Taken out first, because a callback that calls Add may reallocate the vector.
        XjClockInfo clock = std::move(m_actives[i]);
        if (now < clock.endTime)
            m_actives[waiting++] = std::move(clock);
        else
            engine::Guarded("clock", [&clock] { clock.callback(); });
    }
    m_actives.erase(m_actives.begin() + static_cast<std::ptrdiff_t>(waiting), m_actives.end());
}

}
