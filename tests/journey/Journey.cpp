/*
 * Starts the whole client inside the test process, next to a local game server and local web
 * servers, and plays it in real time. The constructor lays out an installation in a scratch
 * folder, puts the ports of the local servers into its start-up files, and begins the client. A
 * test then hands lists of steps to Play, which runs each act and steps frames until its condition
 * holds. End and Begin restart the client while the folder and the servers stay, so what the
 * servers remember outlives a restart.
 */
#include "Journey.h"

#include <cmath>
#include <filesystem>
#include <thread>

#include "client/app/Neighbours.h"
#include "client/app/ProjectSettings.h"
#include "client/core/base/ClientStateMgr.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/net/codec/MessageProtocal.h"
#include "client/net/robot/RobotClient.h"
#include "client/types/ClientTypes.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Frame.h"
#include "engine/graphics/Graphics.h"
#include "engine/opengl/OpenGl.h"
#include "engine/scenes/Scenes.h"
#include "schema/codec/Codec.h"
#include "schema/protocol/scene.pb.h"
#include "tests/support/folders/Folders.h"
#include "tools/release/Scripts.h"

using namespace Ombrin;

namespace {

const std::string Packages = BuildFolder() + "/packaged/DataAndroid";
// The web servers start with this version; Publish offers the next one, 10000002.
constexpr std::int32_t Version = 10000001;

// The sanitizers make everything ten times as slow.
constexpr double Patience = 60;

DevServer::World WorldWith(int playersALine) {
    DevServer::World world = ReadWorld(SourceFolder() + "/content/server/world.txt", SourceFolder() + "/content");
    for (DevServer::Scene& scene : *world.mutable_scene()) {
        // With 0 the scenes keep what the world file says.
        if (playersALine > 0)
            scene.set_players_a_line(playersALine);
    }
    // It gets nothing but its number, and comes after the loop, so playersALine doesn't reach it.
    world.add_scene()->set_id(Journey::NewScene);
    return world;
}

// An hour of rounds on the terrace. Who comes later walks further behind.
std::string RecordOfAWalk() {
    Net::MessageProtocal codec;
    PBProto::PBRobotSendingRecord record;
    for (int second = 0; second < 3600; ++second) {
        PBProto::PBMsgSceneEntityMoveReport move;
        constexpr float Radius = 4, Turn = 0.4f;
        // One report a second: at 0.4 radians a second a round takes about 15.7 seconds, beginning
        // at x = 4, z = 0.
        const float angle = Turn * static_cast<float>(second);
        move.mutable_pos()->set_x(Radius * std::cos(angle));
        move.mutable_pos()->set_y(0.5f);
        move.mutable_pos()->set_z(Radius * std::sin(angle));
        // The length of arc walked in a second, 4 * 0.4 = 1.6, so that the speed agrees with the
        // way between two reports.
        move.set_speed(Radius * Turn);
        PBProto::PBRobotSendingPacket& packet = *record.add_packet();
        packet.set_sending_time(static_cast<float>(second));
        packet.set_sending_data(codec.EncodeMessage(PBProto::MSGID_SCENE_ENTITY_MOVE_REPORT, move)->Buffer);
    }
    return Encode(record);
}

}

// The web servers take the folder and the game server, so the header must go on declaring those
// two before them.
Journey::Journey(int playersALine)
    : m_game(WorldWith(playersALine), 0, ReadRulebook(SourceFolder() + "/content", WorldWith(playersALine), Packages)),
      m_web(m_game, m_folder / "startup", Packages, Version, 0, 0) {
    // Wherever the content leads to servers, these take their place.
    const std::string content = SourceFolder() + "/content";
    const auto copy = [this](const std::string& from, const std::string& to) {
        // A file that can't be read is written as an empty one.
        std::string text = engine::ReadFile(from).value_or("");
        text = engine::ReplaceAll(std::move(text), ":30000", ":" + std::to_string(m_game.Port()));
        text = engine::ReplaceAll(std::move(text), ":8091", ":" + std::to_string(m_web.PortOfVoices()));
        // Cut from the last colon on, so the colon comes along: an address that ends in :5123
        // gives ":5123".
        text = engine::ReplaceAll(std::move(text), ":8090", m_web.Address().substr(m_web.Address().rfind(':')));
        engine::ReplaceFile(to, text);
    };
    // The part of the path behind the content folder is kept, so "startup/a.txt" lies under the
    // same name in the scratch folder.
    for (const std::string& path : engine::ListAllFiles(content + "/startup"))
        copy(path, m_folder.Path() + path.substr(content.size()));
    copy(content + "/resources/phone.json", engine::Folders::Own() + "/phone.json");
    std::filesystem::create_directory_symlink(Packages, m_folder / "packaged/DataAndroid");
    WriteStartUpFiles(m_folder / "startup", m_folder / "packaged", m_web.Address());
    // The link can't be made while something else has its name.
    std::filesystem::remove(m_folder / "resources");
    std::filesystem::create_directory_symlink(BuildFolder() + "/resources", m_folder / "resources");
    Begin();
}

// Ends the client before the members go, while its servers and its folder still exist.
Journey::~Journey() {
    End();
}

void Journey::Begin() {
    // End has to come first: a runtime still held would be destroyed here without the check that
    // End makes.
    m_runtime.emplace(AddClientTypes);
    engine::Screen::SetSize(1280, 720);
    ApplyProjectSettings();
    // Also on a machine without one.
    engine::Device::Set("network", static_cast<int>(engine::Reachability::LocalNetwork));
    InstallNeighbours();
    engine::Scenes::Load("start");
}

// Does nothing when no client runs, so the destructor may follow a test that has ended it already.
void Journey::End() {
    if (!m_runtime)
        return;
    // Expected and not asserted, so that the runtime is let go even when it ends badly.
    EXPECT_TRUE(m_runtime->End());
    m_runtime.reset();
}

void Journey::InstallOnly(const std::function<bool(const std::string& package)>& carried) {
    const std::string packaged = m_folder / "packaged/DataAndroid";
    // Takes away the link, not the packages behind it. Good for one call in a test: afterwards a
    // real folder lies here, and remove refuses a folder that isn't empty.
    std::filesystem::remove(packaged);
    EXPECT_TRUE(Release::FromFolder(Packages).Write(packaged, carried));
}

void Journey::Publish(const std::string& script, const std::string& from, const std::string& to) {
    const std::string scripts = SourceFolder() + "/content/scripts";
    for (const std::string& path : engine::ListAllFiles(scripts))
        engine::CopyFile(path, m_folder / "scripts" + path.substr(scripts.size()));
    // Written after the copying, which would otherwise undo the change. It is read from the
    // sources, so a second call starts from the unchanged text again.
    const std::string changed = engine::ReplaceAll(engine::ReadFile(scripts + script).value_or(""), from, to);
    engine::ReplaceFile(m_folder / "scripts" + script, changed);
    Release release = Release::FromFolder(Packages);
    // They say how scripts are scrambled.
    ApplyProjectSettings();
    EXPECT_TRUE(AddScripts(release, m_folder / "scripts"));
    m_web.Updates().Publish(std::move(release), Version + 1);
}

void Journey::SendRobots(int count) {
    engine::ReplaceFile(m_folder / "packaged/robot_rec.robot", RecordOfAWalk());
    const auto robots = engine::Object::Create("Robots")->AddComponent<RobotClient>();
    robots->m_LoginAddress = "127.0.0.1";
    robots->m_LoginPort = m_game.Port();
    robots->m_LoginCount = count;
    robots->m_LoginInterval = 0.5f;
    robots->m_WorkMode = EWorkMode::WORK_MODE_PLAY;
}

// Asks before the first frame, so what is true already costs no time. The limit counts real
// seconds, not those of the game.
bool Journey::StepUntil(const std::function<bool()>& isTrue, double seconds) {
    using Clock = std::chrono::steady_clock;
    const Clock::time_point start = Clock::now();
    for (Clock::time_point last = start; !isTrue();) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        const Clock::time_point now = Clock::now();
        if (std::chrono::duration<double>(now - start).count() > seconds)
            return false;
        // A frame gets the time since the last one, but at most 0.1 seconds. After a hitch of 0.35
        // seconds the other 0.25 are dropped, and the game falls behind real time.
        engine::Frame::Step(std::min(std::chrono::duration<double>(now - std::exchange(last, now)).count(), 0.1));
    }
    return true;
}

void Journey::Play(const std::vector<Step>& steps) {
    for (const Step& step : steps) {
        engine::LogInfo("== {0}", step.name);
        if (step.act)
            step.act();
        // When the act has failed fatally, as Click does for a widget out of reach, waiting would
        // be in vain. Missing this adds a failure without returning, so that picture and log still
        // follow.
        if (!HasFatalFailure() && step.isSeen && !StepUntil(step.isSeen, Patience))
            ADD_FAILURE() << "not seen after: " << step.name;
        // This counts failures from before the step too, such as one in End, which then show up
        // under the name of the next step.
        if (!HasFailure())
            continue;
        SavePicture(step.name);
        for (const engine::LogLevel level : {engine::LogLevel::Error, engine::LogLevel::Warning}) {
            for (const std::string& line : m_log.Lines(level))
                std::cerr << line << '\n';
        }
        // Leaves Play but not the test that called it. A later Play still runs its first act, then
        // stops here as well.
        FAIL() << step.name;
    }
}

void Journey::SavePicture(const std::string& name) {
    // "the login" becomes "the-login.png"; steps of the same name share one file.
    const std::string path = BuildFolder() + "/journey/" + engine::ReplaceAll(name, " ", "-") + ".png";
    std::filesystem::create_directories(BuildFolder() + "/journey");
    engine::Graphics::Use(engine::MakeOffscreenOpenGl());
    // Icons are loaded anew for it.
    for (int frame = 0; frame < 30; ++frame)
        engine::Frame::Step(0.02);
    engine::Screen::SavePng(path);
    std::cerr << "Its picture: " << path << '\n';
}

std::function<void()> Journey::Click(std::string path) {
    return [path = std::move(path)] {
        // The wait runs inside the act, so a step may take this long once for the reach and once
        // more for its condition.
        ASSERT_TRUE(StepUntil([&] { return Hand::CanReach(path); }, Patience)) << "out of reach: " << path;
        Hand::Click(path);
    };
}

std::function<void()> Journey::Hold(engine::Key key) {
    return [key] { Hand::Press(key); };
}

std::function<void()> Journey::LetGo(engine::Key key) {
    return [key] { Hand::Press(key, false); };
}

std::function<void()> Journey::Tap(engine::Key key) {
    // Down and up come without a frame between them.
    return [key] { Hand::Press(key), Hand::Press(key, false); };
}

// Meant as the condition of a step: it presses while it is being asked. The time of the next press
// lives in the function itself and starts at 0, so the widget is pressed as soon as it is found;
// after a press at 10.0 the next comes at 10.4 or later.
std::function<bool()> Journey::Pressing(std::string path, std::function<bool()> isOver,
                                        void (*press)(const std::string&)) {
    constexpr double Apart = 0.4;
    return [path = std::move(path), isOver = std::move(isOver), press, next = 0.0]() mutable {
        // The guide lays a copy of its own over what it points at.
        if (engine::Clock::Time() >= next && Hand::Find(path)) {
            press(path);
            next = engine::Clock::Time() + Apart;
        }
        return isOver();
    };
}

// Being found is enough here; whether it can be reached is asked by Click.
std::function<bool()> Journey::Sees(std::string path) {
    return [path = std::move(path)] { return static_cast<bool>(Hand::Find(path)); };
}

bool Journey::IsInGame() {
    return ClientStateMgr::GetInstance().cur_stateType() == EGameStateType::Game;
}

BaseEntity* Journey::Find(std::int32_t sheet) {
    return EntityManager::GetInstance().GetEntityBySheetID(sheet);
}

// For an account that has a role already: its login leads to the choice of roles.
const std::vector<Journey::Step> Journey::IntoTheGame = {
    {"the login", nullptr, Sees("LoginPanel/Form/Enter")},
    {"the channel knows him", Click("LoginPanel/Form/Enter"), Sees("SelectPlayerPanel/Window/Enter")},
    {"his role goes on", Click("SelectPlayerPanel/Window/Enter"), IsInGame},
};

// For an account without a role. Once this has run, the same account needs IntoTheGame. The last
// step waits for the wolf and for the player's own figure, so that what follows meets a garden
// that is ready.
const std::vector<Journey::Step> Journey::IntoTheGarden = {
    {"the login", nullptr, Sees("LoginPanel/Form/Enter")},
    {"the channel knows him", Click("LoginPanel/Form/Enter"), Sees("CreatePlayerPanel/Window/Create")},
    {"a role is made", Click("CreatePlayerPanel/Window/Create"), IsInGame},
    {"the lake welcomes him", nullptr, Sees("CinemaPanel/Skip")},
    {"he has seen enough", Click("CinemaPanel/Skip"), Sees("MainInterfacePanel/Menu/Bag")},
    {"the garden", nullptr,
     [] { return Find(Wolf) && EntityManager::GetInstance().userEntity()->entityDisplay().isReady(); }},
};
