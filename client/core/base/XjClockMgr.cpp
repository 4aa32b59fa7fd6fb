#include "client/core/base/XjClockMgr.h"

#include "engine/base/Log.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

void XjClockMgr::Add(float delay, engine::Delegate<void()> callback) {
    if (callback)
        m_Actives.push_back({engine::Clock::Time() + delay, std::move(callback)});
}

void XjClockMgr::DoUpdate(float /*frameTime*/) {
    const double now = engine::Clock::Time();
    std::size_t waiting = 0;
    for (std::size_t i = 0; i < m_Actives.size(); ++i) {
        XjClockInfo clock = std::move(m_Actives[i]);
        if (now < clock.endTime)
            m_Actives[waiting++] = std::move(clock);
        else
            engine::Guarded("clock", [&clock] { clock.callback(); });
    }
    m_Actives.erase(m_Actives.begin() + static_cast<std::ptrdiff_t>(waiting), m_Actives.end());
}

}
