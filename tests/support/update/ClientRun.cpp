/*
 * Runs the client from its start through the update to the beginning of the game, against update
 * servers that belong to the test. An Installation lays out the packaged files and a release, and
 * keeps the application version that a ClientRun takes over when it is made, so Install comes
 * first. The run puts its own loading screen and Android layer in place, then steps frames until
 * Game learns that the update has ended.
 */
#include "tests/support/update/ClientRun.h"

#include <filesystem>
#include <thread>

#include "client/config/ConfigForCore.h"
#include "client/core/base/OmbrinGame.h"
#include "client/platform/android/DesktopAndroid.h"
#include "client/platform/android/PluginTool.h"
#include "client/resources/filelist/FileListFiles.h"
#include "client/resources/startup/ServerManager.h"
#include "client/resources/update/UpdateController.h"
#include "client/resources/web/WebRequestorManager.h"
#include "engine/device/Device.h"
#include "engine/files/File.h"
#include "engine/files/Zip.h"
#include "engine/frame/Frame.h"

namespace Ombrin {

namespace {

// As much of the game root as the start needs.
class Game : public OmbrinGame {
public:
    void Created() override { s_instance = this; }
    // The start is a chain of callbacks: the service configuration loads, OnLoaded begins the
    // update, and OnUpdateEnd sets isBegun. With another code than SERVER_INFO_LOADED the chain
    // stops, and isBegun stays false.
    void StartGame() override { ServerManager::instance().StartLoadServiceConf(engine::Bind<&Game::OnLoaded>(this)); }
    void OnUpdateEnd() override { isBegun = true; }
    void SetChannelUrl2Lua(const std::string&) override {}
    void OnQuitGame() override {}
    void AndroidCheckServiceRuning() override {}
    void SetAvatarLightStatus(bool) override {}
    void SetBackGroundFrameRate() override {}
    void OnLoaded(int code) {
        if (code == ServerManager::SERVER_INFO_LOADED)
            UpdateController::instance().StartUpdate();
    }

    bool isBegun = false;
};

}

void ReadingPlayer::ShowUpdateConfirm(const ConfirmQuestion& question) {
    questions.push_back(question.content);
    for (const auto& [beginning, first] : answers) {
        // The answer is posted and not called here, so that the asker gets control back before its
        // callback runs. The lambda holds its own copy of that callback, because the question is
        // only a reference.
        if (question.content.starts_with(beginning))
            engine::MainThread::Post([action = first ? question.onOk : question.onCancel] { action(); });
    }
}

// The members depend on their order: the server is built from the end points of updates, and only
// then is there an address to hand back to updates.
Installation::Installation(const std::string& source)
    : sourceFolder(source), updates(source + "/content/startup"), server(ByEndPoint(updates.EndPoints())) {
    updates.SetAddress(server.Address());
    engine::CopyFile(source + "/content/resources/system_static_string.txt",
                     folder / "resources/system_static_string.txt");
}

void Installation::Install(const Release& release, const std::string& version,
                           const std::function<bool(const std::string&)>& carried) {
    applicationVersion = version;
    // Only the packaged files go. What was downloaded lies under "data" and outlives the new
    // application.
    std::filesystem::remove_all(folder / "packaged");
    WriteStartUpFiles(sourceFolder + "/content/startup", folder / "packaged", server.Address());
    release.Write(folder / "packaged/DataAndroid", carried);
}

// An empty file and one that cannot be read give the same empty result as a missing one.
std::string Installation::Downloaded(std::string_view name) const {
    const std::string path = folder / "data/DataAndroid/" + std::string(name);
    return engine::FileExists(path) ? engine::ReadFile(path).value_or("") : "";
}

ClientRun::ClientRun(const std::string& applicationVersion) : m_runtime(AddFileListTypes) {
    engine::Device::Set("applicationVersion", applicationVersion);
    engine::Device::Set("network", 2);
    // The installed object belongs to LoadingServices; player merely points to it.
    player = &LoadingServices::Install(std::make_unique<ReadingPlayer>());
    Common::InstallConfigForCore();
    InstallWebForCore();
    auto android = std::make_unique<DesktopAndroid>();
    android->Set(PluginTool::XjPluginName, "InstallApk", [this](const engine::ValueList& arguments) {
        installed.push_back(arguments.at(0).To<std::string>());
    });
    Android::Install(std::unique_ptr<Android>(std::move(android)));
}

// Ends the runtime while the members still exist, since the InstallApk handler writes into
// installed through this.
ClientRun::~ClientRun() {
    m_runtime.End();
}

void ClientRun::Start() {
    engine::Object::Create("GameManager")->AddComponent<Game>()->GetObject().Persist();
    ServerManager::instance().LoadPlatFromInfo();
}

bool ClientRun::IsInTheGame() const {
    // The cast holds only while the instance is the Game that Start creates, so Start has to come
    // before.
    return static_cast<Game&>(*OmbrinGame::Instance()).isBegun;
}

bool ClientRun::ReachesTheGame() {
    Start();
    // Either outcome ends the waiting, and the second check tells them apart. Running out of
    // frames gives false as well.
    return StepUntil([&] { return IsInTheGame() || !installed.empty(); }) && IsInTheGame();
}

bool ClientRun::StepUntil(const std::function<bool()>& isTrue, int frames) {
    for (int frame = 0; frame < frames; ++frame) {
        if (isTrue())
            return true;
        engine::Frame::Step(0.002);
        // The short sleep gives other threads real time to work. The default 20000 frames are 40
        // seconds on the engine's clock but can pass in little more than 4 real ones.
        std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    return false;
}

std::string PackageContent(const std::string& name, int version, std::size_t size) {
    const std::string part = name + " " + std::to_string(version) + " ";
    std::string content;
    // Whole parts are appended, so the content may run past the size: "a.bundle 2 " has 11
    // characters, and 273 of them make 3003 for a size of 3000.
    while (content.size() < size)
        content += part;
    return content;
}

// The version is part of the contents, so releases of the same names but different versions differ
// in each package.
Release MakeTestRelease(const std::vector<std::string>& names, int version) {
    Release release;
    for (const std::string& name : names)
        release.packages[name] = PackageContent(name, version);
    release.packages["config_dat/xml_config_dat.zip"] =
        engine::MakeZip({{"xml_config.dat", PackageContent("configuration", version)}}).value();
    return release;
}

}
