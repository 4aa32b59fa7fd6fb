#pragma once

#include "client/core/neighbours/LoadingServices.h"
#include "devserver/updates/UpdateServices.h"
#include "engine/runtime/Runtime.h"
#include "tests/support/ScratchFolder.h"

namespace Ombrin {

// A player who reads the loading screen and answers its questions. Those without an answer stay open.
struct ReadingPlayer : LoadingServices {
    void SetLoadingProgress(float value) override { progress = value; }
    void SetLoadingText(const std::string& text) override { texts.push_back(text); }
    void ShowUpdateConfirm(const ConfirmQuestion& question) override;

    float progress = 0;
    std::vector<std::string> texts;
    // The contents of the questions.
    std::vector<std::string> questions;
    // By the beginning of a question: whether to press the first button.
    std::map<std::string, bool> answers;
};

// An installation on a device, and the web servers. The application carries the files of content/startup and a release.
struct Installation {
    explicit Installation(const std::string& sourceFolder);

    // Puts another application in place of this one. With `carried` it lacks some of its packages.
    void Install(const Release& release, const std::string& version,
                 const std::function<bool(const std::string&)>& carried = {});
    // Empty when there is none.
    std::string Downloaded(std::string_view name) const;

    const std::string sourceFolder;
    ScratchFolder folder;
    UpdateServices updates;
    HttpServer server;
    std::string applicationVersion;
};

// One run of the client, from its start to the moment when the game itself begins.
class ClientRun {
public:
    // On the device that the folders belong to.
    explicit ClientRun(const std::string& applicationVersion);
    explicit ClientRun(const Installation& installation) : ClientRun(installation.applicationVersion) {}
    ~ClientRun();

    void Start();
    bool IsInTheGame() const;
    // Starts it. False when it hands over to a new application instead, or stays where it is.
    bool ReachesTheGame();
    static bool StepUntil(const std::function<bool()>& isTrue, int frames = 20000);

    // Applications that were handed to the system.
    std::vector<std::string> installed;
    ReadingPlayer* player;

private:
    engine::Runtime m_runtime;
};

// "a.bundle 2 a.bundle 2 ...", so long.
std::string PackageContent(const std::string& name, int version, std::size_t size = 3000);
// These packages, and a zipped configuration.
Release MakeTestRelease(const std::vector<std::string>& names, int version);

}
