#include "engine/runtime/Runtime.h"

#include <atomic>
#include <csignal>

#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/object/ObjectWorld.h"
#include "engine/web/Web.h"

namespace engine {

namespace {

std::atomic<bool> s_isQuitting = false;
static_assert(std::atomic<bool>::is_always_lock_free);

// Lets the system's wish to end the process end the frames instead, for as long as they run.
class EndSignals {
public:
    EndSignals() {
        for (std::size_t i = 0; i < std::size(Signals); ++i)
            m_previous[i] = std::signal(Signals[i], [](int) { s_isQuitting = true; });
    }
    ~EndSignals() {
        for (std::size_t i = 0; i < std::size(Signals); ++i)
            std::signal(Signals[i], m_previous[i]);
    }

private:
    static constexpr int Signals[] = {SIGINT, SIGTERM};
    void (*m_previous[std::size(Signals)])(int);
};

}

struct Runtime::Parts {
    PhaseStep web{Phase::Results, Web::Update};
};

Runtime::Runtime(const std::function<void()>& addTypes) : m_parts(std::make_unique<Parts>()) {
    s_isQuitting = false;
    AddEngineTypes();
    if (addTypes)
        addTypes();
}

Runtime::~Runtime() {
    End();
}

void Runtime::Run() {
    const EndSignals signals;
    Frame::Run([] { return !s_isQuitting; });
}

void Runtime::Quit() {
    s_isQuitting = true;
}

bool Runtime::End() {
    if (!m_parts)
        return true;
    // While the services still stand, so that "destroyed" hooks can use them.
    ObjectWorld::TellQuit();
    for (const Ref<Object>& root : Object::Roots()) {
        if (root)
            root->DestroyNow();
    }
    m_parts.reset();
    EndServices();
    const std::size_t left = ObjectWorld::ObjectCount();
    if (left > 0)
        LogError("{0} objects were left over", left);
    return left == 0;
}

}
