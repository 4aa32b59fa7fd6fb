#pragma once

namespace engine {

struct WindowSettings;

// One run of the engine: brings it up, runs its frames and takes everything down again. The client has one, and so has
// every tool or test that runs a whole world.
class Runtime {
public:
    // Adds the types of the engine, then with `addTypes` those of the application.
    explicit Runtime(const std::function<void()>& addTypes = {});
    ~Runtime();
    Runtime(const Runtime&) = delete;
    Runtime& operator=(const Runtime&) = delete;

    // Shows what is drawn in a window, lets sounds be heard, and ends the run when the player closes it. False, with a
    // log line, where there is no display.
    bool OpenWindow(const WindowSettings& settings);
    // Draws without a window or a display. After so many seconds the picture goes into a PNG file and the run ends.
    void TakePicture(std::string path, double seconds);

    // Frames in real time, until somebody quits or the system asks the process to end. Tests call Frame::Step instead.
    void Run();
    // From any thread. The running frame is the last one.
    static void Quit();

    // Tells all components to quit, destroys all objects and ends the services. False, with a log line, when something
    // is left over, or the picture was not taken. Done by the destructor at the latest.
    bool End();

private:
    struct Parts;
    std::unique_ptr<Parts> m_parts;
};

// Everything in the engine that content can name. A folder that has such types adds its function here.
void AddEngineTypes();

}
