/*
 * Runs the client's main component in the same process as a game server and follows it until it is
 * in the game or thirty seconds are over. Files, world, server and runtime have to be there before
 * the manager object gets its components, as the visitor needs the server's port.
 */
#include "devserver/visitor/Visitor.h"

#include "client/core/app/Main.h"
#include "client/core/app/Neighbours.h"
#include "client/core/base/ClientStateMgr.h"
#include "client/core/base/OmbrinGame.h"
#include "devserver/game/GameServer.h"
#include "engine/assets/PackageFile.h"
#include "engine/files/File.h"
#include "engine/frame/Frame.h"
#include "engine/runtime/Runtime.h"
#include "tests/support/ScratchFolder.h"
#include "tools/release/Release.h"

#include <gtest/gtest.h>

using namespace Ombrin;

// The client as it is run, from its first frame into the game, against a real server.
TEST(Visitor, WalksFromTheFirstFrameIntoTheGame) {
    const ScratchFolder folder;
    // Without its web servers the client starts with what came with it.
    WriteStartUpFiles(OMBRIN_SOURCE_FOLDER "/content/startup", folder / "packaged", "http://127.0.0.1:1");
    engine::ReplaceFile(
        engine::Folders::Packaged() + "/DataAndroid/DataAndroid",
        engine::MakePackage("DataAndroid", {{"manifest.data", R"({"type":"engine.PackageManifest"})"}}));
    DevServer::World world;
    world.add_scene()->set_id(1001);
    GameServer server(world);
    engine::Runtime runtime;
    // These flags are static and would otherwise keep what earlier code in this process had set.
    OmbrinGame::s_SDKInitialized = OmbrinGame::s_IsLuaReady = false;
    InstallNeighbours();
    const auto manager = engine::Object::Create("GameManager");
    manager->AddComponent<Main>();
    manager->AddComponent<DevServer::Visitor>()->port = server.Port();

    // Begins with None so that back() has something to compare with from the first round on.
    std::vector<EGameStateType> states{EGameStateType::None};
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    // The time limit turns a client that is stuck into a failed comparison below. The state is
    // read once after each step, so one that came and went within a single step would be missing
    // from the list.
    while (states.back() != EGameStateType::Game && std::chrono::steady_clock::now() < end) {
        engine::Frame::Step(0.001);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        if (const auto state = ClientStateMgr::GetInstance().cur_stateType(); state != states.back())
            states.push_back(state);
    }
    using enum EGameStateType;
    EXPECT_EQ(states, (std::vector{None, Launch, Login, CreateRole, Game}));
    EXPECT_EQ(server.PlayerCount(), 1);
    EXPECT_TRUE(runtime.End());
}
