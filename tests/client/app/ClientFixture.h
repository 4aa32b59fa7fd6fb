#pragma once

#include <thread>

#include "client/app/Main.h"
#include "client/app/Neighbours.h"
#include "client/app/ProjectSettings.h"
#include "client/core/base/ClientStateMgr.h"
#include "client/core/neighbours/PanelServices.h"
#include "client/types/ClientTypes.h"
#include "devserver/game/GameServer.h"
#include "devserver/operator/OperatorServices.h"
#include "devserver/updates/UpdateServices.h"
#include "engine/assets/PackageFile.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/files/File.h"
#include "engine/frame/Frame.h"
#include "engine/object/Object.h"
#include "engine/runtime/Runtime.h"
#include "tests/support/ScratchFolder.h"
#include "tests/support/folders/Folders.h"
#include "tests/support/panels/AskedPanels.h"
#include "tools/config/ConfigPacker.h"
#include "tools/release/Scripts.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace Ombrin {

inline const std::string Content = SourceFolder() + "/content";
// What the files of content/startup say.
inline const std::string GamePort = ":30000", WebServer = "127.0.0.1:8090";
constexpr std::int32_t ResourceVersion = 10000001;
constexpr std::int32_t FirstServer = 101, SecondServer = 102;

inline DevServer::World SmallWorld() {
    DevServer::World world;
    world.add_scene()->set_id(1001);
    world.add_male_name("Alder");
    world.add_gateway_id(FirstServer);
    return world;
}

inline std::vector<EndPoint> Join(std::vector<EndPoint> some, const std::vector<EndPoint>& others) {
    some.insert(some.end(), others.begin(), others.end());
    return some;
}

// The client as a player gets it, with the scripts and the configuration of content/, and all servers that it asks. A
// script plays.
class ClientFixture : public testing::Test {
protected:
    ClientFixture() {
        SetSdk(R"("checksToken": true, "account": {"userId": "7", "userName": "Ann", "token": "known token"})");
        WriteStartUpFolder();
        WriteResources();
        ApplyProjectSettings();
        const std::string packages = folder / "packaged/DataAndroid";
        Tools::PackConfiguration(Content + "/config/manifest.xml", packages + "/config_dat");
        release = Release::FromFolder(packages);
        release.packages["DataAndroid"] = engine::MakePackage(
            "DataAndroid", {{"manifest.data", R"({"type":"engine.PackageManifest","fields":{"packages":[
                                                 {"name":"scenes/sample.bundle"},{"name":"scenes/garden.bundle"}]}})"}});
        release.packages["scenes/sample.bundle"] =
            engine::MakePackage("scenes/sample.bundle", {{"sample.scene", "{}"}});
        release.packages["scenes/garden.bundle"] =
            engine::MakePackage("scenes/garden.bundle", {{"garden.scene", "{}"}});
        for (const std::string& path : engine::ListAllFiles(Content + "/scripts"))
            engine::CopyFile(path, folder.Path() + path.substr(Content.size()));
        engine::CopyFile(SourceFolder() + "/tests/client/app/Traveller.lua", folder / "scripts/Logic/Traveller.lua");
        EXPECT_TRUE(ReplaceScript("Logic/Game.lua", engine::ReadFile(Content + "/scripts/Logic/Game.lua").value_or("") +
                                                        "coroutine.start(require 'Logic/Traveller')\n"));
    }
    ~ClientFixture() override { EXPECT_TRUE(runtime.End()); }

    void WriteStartUpFolder() {
        for (const std::string& path : engine::ListAllFiles(Content + "/startup")) {
            std::string text = engine::ReadFile(path).value_or("");
            text = engine::ReplaceAll(std::move(text), GamePort, ":" + std::to_string(game.Port()));
            text = engine::ReplaceAll(std::move(text), WebServer, web.Address().substr(std::strlen("http://")));
            engine::ReplaceFile(folder.Path() + path.substr(Content.size()), text);
        }
        updates.SetAddress(web.Address());
        WriteStartUpFiles(folder / "startup", folder / "packaged", web.Address());
    }
    void WriteResources() {
        for (const char* const name : {"project.json", "system_static_string.txt"})
            engine::CopyFile(Content + "/resources/" + name, folder / "resources/" + name);
        for (const std::string name : {"client_desc.bin", "msg_desc.bin"})
            engine::CopyFile(BuildFolder() + "/generated/" + name, folder / "resources/DataAndroid/config_dat/" + name);
    }
    // What the channel SDK answers from now on.
    void SetSdk(const std::string& answers) {
        engine::ReplaceFile(folder / "data/client/phone.json", R"({"channelSdk": {)" + answers + "}}");
    }
    // The game's own accounts take its place.
    void LeaveChannel() {
        for (const char* const record : {"packaged/ad_id.xml", "startup/ad_id.xml"})
            engine::DeleteFile(folder / record);
    }
    // False when it is no Lua; the release has it all the same.
    bool ReplaceScript(const std::string& name, const std::string& text) {
        engine::ReplaceFile(folder / "scripts/" + name, text);
        return AddScripts(release, folder / "scripts");
    }
    void Publish() {
        release.Write(folder / "packaged/DataAndroid");
        updates.Publish(release, ResourceVersion);
    }
    void Start() {
        Publish();
        Run();
    }
    void Run() {
        InstallNeighbours();
        // Nobody looks.
        PanelServices::Install(std::make_unique<PanelServices>());
        panels = &PanelOwners::Install(std::make_unique<AskedPanels>());
        engine::Object::Create("GameManager")->AddComponent<Main>();
    }

    static bool StepUntil(const std::function<bool()>& isTrue) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
        while (!isTrue() && std::chrono::steady_clock::now() < end) {
            engine::Frame::Step(0.002);
            std::this_thread::sleep_for(std::chrono::microseconds(100));
        }
        return isTrue();
    }
    bool StepUntilLogged(std::string_view text) {
        return StepUntil([&] { return log.Contains(text); });
    }
    static bool StepTo(EGameStateType state) {
        return StepUntil([&] { return ClientStateMgr::GetInstance().cur_stateType() == state; });
    }

    engine::LogCapture log;
    ScratchFolder folder;
    Release release;
    GameServer game{SmallWorld()};
    UpdateServices updates{folder / "startup"};
    OperatorServices services{{"known token"}};
    HttpServer web{ByEndPoint(Join(updates.EndPoints(), services.EndPoints()))};
    engine::Runtime runtime{AddClientTypes};
    AskedPanels* panels = nullptr;
};

}
