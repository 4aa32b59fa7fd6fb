/*
 * Asks the engine about the machine, first as it really is and then as told by a device.json file
 * or by Device::Set. Each test has its own scratch folder, and the fixture ends the services
 * afterwards so that what one test sets doesn't reach the next. Memory warnings are driven by
 * setting the free memory and stepping frames.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/device/Application.h"
#include "engine/device/Device.h"
#include "engine/device/Memory.h"
#include "engine/files/File.h"
#include "engine/frame/Frame.h"
#include "tests/support/Browser.h"
#include "tests/support/ScratchFolder.h"

using namespace engine;

namespace {

class DeviceTest : public testing::Test {
protected:
    // This body runs before scratch is destroyed, so the services end while their folder object
    // still exists.
    ~DeviceTest() override { EndServices(); }
    const ScratchFolder scratch;
};

}

TEST_F(DeviceTest, ReadsThisMachine) {
    EXPECT_NE(Device::Model(), "");
    EXPECT_NE(Device::Processor(), "");
    EXPECT_THAT(Device::System(), testing::EndsWith("64-bit)"));
    EXPECT_GT(Device::ProcessorMegahertz(), 100);
    EXPECT_GT(Device::MemoryMegabytes(), 100);
    EXPECT_GT(Device::FreeMemoryMegabytes(), 0);
    EXPECT_LT(Device::FreeMemoryMegabytes(), Device::MemoryMegabytes());
    EXPECT_GT(Device::GraphicsMegabytes(), 0);
    EXPECT_EQ(Device::Identifier().size(), 32u);
    // The identifier must outlast a restart of the services, so it can't be drawn anew at each
    // start.
    const std::string before = Device::Identifier();
    EndServices();
    EXPECT_EQ(Device::Identifier(), before);
    for (const NetworkInterface& each : Device::NetworkInterfaces())
        EXPECT_TRUE(each.name != "lo" || each.hardwareAddress.empty());
    EXPECT_THAT(Application::CommandLine().at(0), testing::HasSubstr("device_tests"));
}

TEST_F(DeviceTest, BelievesWhatItIsTold) {
    ASSERT_TRUE(ReplaceFile(scratch / "data/client/device.json", R"({
        "model": "Phone X", "network": 1, "batteryLevel": 0.25, "colour": "red",
        "interfaces": [{"name": "en0", "hardwareAddress": "001122334455"}], "commandLine": ["game", "uid:5"]
    })"));
    // Has to exist before the first question to Device, since that is when the file is read and
    // its unknown key reported.
    LogCapture log;
    EXPECT_EQ(Device::Model(), "Phone X");
    EXPECT_TRUE(log.Contains("no value \"colour\""));
    EXPECT_EQ(Device::Network(), Reachability::Mobile);
    EXPECT_EQ(Device::BatteryLevel(), 0.25f);
    EXPECT_EQ(Device::NetworkInterfaces().at(0).hardwareAddress, "001122334455");
    EXPECT_THAT(Application::CommandLine(), testing::ElementsAre("game", "uid:5"));
    Device::Set("network", 0);
    EXPECT_EQ(Device::Network(), Reachability::None);
    // An empty value takes the told model away again.
    Device::Set("model", {});
    EXPECT_NE(Device::Model(), "Phone X");
}

TEST_F(DeviceTest, TellsOnceWhenMemoryRunsShort) {
    int told = 0;
    Memory::RunsLow().Add(Event<>::Handler([&told] { ++told; }));
    Device::Set("memoryMegabytes", 1000);
    // A warning comes once on the way down and is repeated only after a recovery. 60 is not enough
    // of one, as the next 40 stays silent, but 200 is, so 10 makes the count 2.
    const std::pair<int, int> cases[] = {{500, 0}, {40, 1}, {30, 1}, {60, 1}, {40, 1}, {200, 1}, {10, 2}};
    for (const auto& [megabytes, expected] : cases) {
        Device::Set("freeMemoryMegabytes", megabytes);
        Frame::Step(3);
        EXPECT_EQ(told, expected) << megabytes;
    }
}

TEST_F(DeviceTest, OpensWebAddressesOnly) {
    const Browser browser(scratch.Path());
    Device::Set("addressOpener", browser.Program());
    for (const char* address : {"", "file:///etc/passwd", "game:5", "--version", "http://"})
        EXPECT_FALSE(Application::OpenAddress(address)) << address;
    // A shell would act on the quotes, & and $(), so the address must arrive exactly as written.
    const std::string address = "https://host/page?a=1&b=$(reboot);'\"";
    EXPECT_TRUE(Application::OpenAddress(address));
    // The browser runs on its own time, so this polls for up to 10,000 rounds of a millisecond.
    for (int wait = 0; wait < 10'000 && browser.Opened().empty(); ++wait)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_EQ(browser.Opened(), address);
    // Nothing exists at this path, and the failed start has to show in the return value.
    Device::Set("addressOpener", scratch / "nobody");
    EXPECT_FALSE(Application::OpenAddress(address));
}
