/*
 * Brings the engine up, runs frames until something asks for the end, and takes it all down in a
 * fixed order. Window, signals and Quit meet in the condition that Run hands to Frame::Run. What
 * belongs to one run lives in Parts, while the wish to quit is one flag for the whole process.
 */
#include "engine/runtime/Runtime.h"

#include <atomic>
#include <csignal>

#include "engine/audio/Audio.h"
#include "engine/audio/OpenAlOutput.h"
#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/device/Device.h"
#include "engine/frame/Clock.h"
#include "engine/graphics/Graphics.h"
#include "engine/object/ObjectWorld.h"
#include "engine/web/Web.h"
#include "engine/window/Window.h"

namespace engine {

namespace {

// Static and atomic, because a signal handler and other threads set it while the frame loop reads
// it.
std::atomic<bool> s_isQuitting = false;
// A signal handler may touch an atomic only if it is lock-free.
static_assert(std::atomic<bool>::is_always_lock_free);

// Lets the system's wish to end the process end the frames instead, for as long as they run.
class EndSignals {
public:
    // Keeps the handlers that were there before, for the destructor to put back.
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
    std::unique_ptr<Window> window;
    std::optional<PhaseStep> picture;
    // True unless TakePicture is called, so that a run that never wanted a picture can end well.
    bool hasPicture = true;
};

Runtime::Runtime(const std::function<void()>& addTypes) : m_parts(std::make_unique<Parts>()) {
    // An earlier run in this process may have left it set, and Run would then stop at once.
    s_isQuitting = false;
    AddEngineTypes();
    if (addTypes)
        addTypes();
}

// After an explicit End the parts are gone, and this second call returns at once.
Runtime::~Runtime() {
    End();
}

bool Runtime::OpenWindow(const WindowSettings& settings) {
    m_parts->window = Window::Open(settings);
    if (m_parts->window)
        Audio::Use(OpenAlOutput::OpenSpeakers);
    return m_parts->window != nullptr;
}

void Runtime::TakePicture(std::string path, double seconds) {
    // Stays false until the file is written, so End reports failure if the run stops early.
    m_parts->hasPicture = false;
    auto backend = MakeOffscreenOpenGl();
    if (!backend) {
        LogError("No picture for {0}: nothing here can draw", path);
        return Quit();
    }
    Device::SetGraphics(backend->DeviceName());
    Graphics::Use(std::move(backend));
    // Runs at each end of frame and does nothing until the time is reached. Then it quits whether
    // or not saving worked, so a failure cannot keep the run going.
    m_parts->picture.emplace(Phase::EndOfFrame, [this, path = std::move(path), seconds] {
        if (Clock::UnscaledTime() < seconds)
            return;
        m_parts->hasPicture = Screen::SavePng(path);
        if (m_parts->hasPicture)
            LogInfo("The picture is in {0}", path);
        else if (Screen::Frame().Exists())
            LogError("The picture cannot be written to {0}", path);
        else
            LogError("No picture for {0}: there is nothing to be seen", path);
        Quit();
    });
}

void Runtime::Run() {
    // Lives as long as this call; afterwards the signals act as they did before.
    const EndSignals signals;
    const Window* const window = m_parts->window.get();
    // Quit may come before Run: the flag is not reset here, so no frame is wanted then.
    Frame::Run([window] { return !s_isQuitting && !(window && window->WantsToClose()); });
}

void Runtime::Quit() {
    s_isQuitting = true;
}

bool Runtime::End() {
    if (!m_parts)
        return true;
    // While the services still stand, so that "destroyed" hooks can use them.
    ObjectWorld::TellQuit();
    // Destroying one root can take others with it, so each is checked when its turn comes.
    for (const Ref<Object>& root : Object::Roots()) {
        if (root)
            root->DestroyNow();
    }
    // Read before the parts that hold it are destroyed.
    const bool hasPicture = m_parts->hasPicture;
    m_parts.reset();
    EndServices();
    // Counted last, when nothing that could hold an object is meant to be left.
    const std::size_t left = ObjectWorld::ObjectCount();
    if (left > 0)
        LogError("{0} objects were left over", left);
    return left == 0 && hasPicture;
}

}
