#pragma once

#include "devserver/all/LocalServers.h"
#include "engine/base/Log.h"
#include "engine/runtime/Runtime.h"
#include "tests/support/ScratchFolder.h"
#include "tests/support/hand/Hand.h"

#include <gtest/gtest.h>

namespace Ombrin {
class BaseEntity;
}

// The client as players get it, with all of its content, against all servers that it asks. Somebody plays it by its
// widgets and keys, in real time.
class Journey : public testing::Test {
public:
    // What he does, and what must be seen then. It waits for this, and never for a time.
    struct Step {
        const char* name;
        std::function<void()> act;
        std::function<bool()> isSeen;
    };

    static std::function<void()> Click(std::string path);
    static std::function<void()> Hold(engine::Key key);
    static std::function<void()> LetGo(engine::Key key);
    static std::function<void()> Tap(engine::Key key);
    // Again and again, a little apart, until the other is true.
    static std::function<bool()> Pressing(std::string path, std::function<bool()> isOver,
                                          void (*press)(const std::string&) = &Hand::Click);
    static std::function<bool()> Sees(std::string path);
    static bool IsInGame();
    // Who lives here by the record of this number, such as the wolf of the garden; none while there is nobody.
    static Ombrin::BaseEntity* Find(std::int32_t sheet);
    static constexpr std::int32_t Wolf = 2002;
    // The server has it, and the clients will know it only after their next update.
    static constexpr std::int32_t NewScene = 1099;

    // Of somebody who has played before, and of a newcomer.
    static const std::vector<Step> IntoTheGame, IntoTheGarden;

protected:
    // With so many players on each line of a scene; 0 is as the world has it.
    explicit Journey(int playersALine = 0);
    ~Journey() override;

    // Begins the client, also again after End.
    void Begin();
    void End();
    // In place of the whole installation one with these packages; the web servers have all. While the client is down.
    void InstallOnly(const std::function<bool(const std::string& package)>& carried);
    // A newer release, in which a text of a script reads otherwise.
    void Publish(const std::string& script, const std::string& from, const std::string& to);
    // Others who walk to and fro on the terrace.
    void SendRobots(int count);
    // Ends with the first step that fails. Its picture lies in the build's folder "journey".
    void Play(const std::vector<Step>& steps);

    ScratchFolder m_folder;
    GameServer m_game;
    WebServers m_web;
    engine::LogCapture m_log;
    std::optional<engine::Runtime> m_runtime;

private:
    static bool StepUntil(const std::function<bool()>& isTrue, double seconds);
    static void SavePicture(const std::string& name);
};
