/*
 * Measures what a thousand robots cost in processor time and memory while they play against a
 * local game server. The server runs in a forked process and tells its port through a pipe. The
 * robots replay a recording written to a scratch folder, and the timing starts once all of them
 * are in the game.
 */
#include <csignal>
#include <fstream>

#include <benchmark/benchmark.h>
#include <sys/wait.h>
#include <unistd.h>

#include "client/net/codec/MessageProtocal.h"
#include "client/net/robot/RobotClient.h"
#include "devserver/game/GameServer.h"
#include "engine/base/Service.h"
#include "engine/files/File.h"
#include "engine/frame/Frame.h"
#include "schema/codec/Codec.h"
#include "tests/support/ScratchFolder.h"

using namespace Ombrin;

namespace {

constexpr int Robots = 1000;

// In a process of its own: the robots' share is what counts.
class OtherProcess {
public:
    OtherProcess() {
        int ends[2];
        if (::pipe(ends) != 0)
            return;
        m_process = ::fork();
        if (m_process == 0) {
            // Only the child gets here: it builds the server, reports the port and then sleeps, so
            // that the server lives until it is killed.
            DevServer::World world;
            world.add_scene()->set_id(1);
            const GameServer server(world);
            const int listening = server.Port();
            if (::write(ends[1], &listening, sizeof listening) == sizeof listening)
                ::pause();
            ::_exit(0);
        }
        // Blocks until the child has written, so the server is listening by the time the
        // constructor returns.
        if (::read(ends[0], &port, sizeof port) != sizeof port)
            port = 0;
    }
    ~OtherProcess() {
        ::kill(m_process, SIGKILL);
        ::waitpid(m_process, nullptr, 0);
    }
    // Stays 0 if the port could not be learned.
    int port = 0;

private:
    pid_t m_process = 0;
};

// A move a second.
std::string MakeRecord() {
    Net::MessageProtocal codec;
    PBProto::PBRobotSendingRecord record;
    for (int second = 0; second < 1000; ++second) {
        PBProto::PBMsgSceneEntityMoveReport move;
        move.mutable_pos()->set_x(static_cast<float>(second));
        PBProto::PBRobotSendingPacket& packet = *record.add_packet();
        // Both the time and the x position are the second itself, so the recorded robot walks one
        // unit a second for 1,000 seconds.
        packet.set_sending_time(static_cast<float>(second));
        packet.set_sending_data(codec.EncodeMessage(PBProto::MSGID_SCENE_ENTITY_MOVE_REPORT, move)->Buffer);
    }
    return Encode(record);
}

// True only when exactly all the robots are in the game; one that is still logging in keeps it
// false.
bool ArePlaying() {
    const auto robots = engine::Object::FindComponents<RobotPlayer>();
    return std::ranges::count_if(
               robots, [](const auto& robot) { return robot->State() == ERobotState::ROBOT_STATE_GAME; }) == Robots;
}

double UsedMegabytes() {
    std::ifstream file("/proc/self/statm");
    std::int64_t all = 0, resident = 0;
    file >> all >> resident;
    // The second number of statm is the resident size in pages: 25,000 pages of 4,096 bytes give
    // 102.4 MB.
    return static_cast<double>(resident * ::sysconf(_SC_PAGESIZE)) / 1e6;
}

// What a real second costs for all of them together. Each sees ten others.
void ThousandRobots(benchmark::State& state) {
    // Comes first, so the fork happens before the robots exist and the child carries no copy of
    // them.
    const OtherProcess server;
    const ScratchFolder folder;
    engine::ReplaceFile(folder / "packaged/robot_rec.robot", MakeRecord());
    const auto client = engine::Object::Create("Robots")->AddComponent<RobotClient>();
    client->m_WorkMode = EWorkMode::WORK_MODE_PLAY;
    client->m_LoginAddress = "127.0.0.1";
    client->m_LoginPort = server.port;
    client->m_LoginCount = Robots;
    client->m_LoginInterval = 0;
    // Logging in takes no part in the figure. The frames pass no game time.
    while (!ArePlaying())
        engine::Frame::Step(0);

    constexpr std::chrono::microseconds FrameTime(33'333);
    auto next = std::chrono::steady_clock::now();
    for (auto _ : state) {
        for (int frame = 0; frame < 30; ++frame) {
            // The deadline moves on by a fixed step rather than from the current time, so a late
            // frame is made up for and 30 frames stay close to a real second. Sleeping costs no
            // processor time.
            std::this_thread::sleep_until(next += FrameTime);
            engine::Frame::Step(1.0 / 30);
        }
    }
    state.counters["MB"] = UsedMegabytes();
    state.SetLabel("target: under 500 ms and 200 MB");
    engine::EndServices();
}
BENCHMARK(ThousandRobots)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->Iterations(3);

}
