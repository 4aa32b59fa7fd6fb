/*
 * Sets model, system and network kind on the engine's device and checks the one text made of them,
 * where the network numbers 0, 1 and 2 appear as None, 45G and WIFI.
 */
#include "client/core/utilities/DeviceInfo.h"
#include "engine/base/Service.h"
#include "engine/device/Device.h"

#include <gtest/gtest.h>

TEST(DeviceInfoTest, TellsTheDeviceItsNetworkAndItsSystem) {
    engine::Device::Set("model", "Lamp 7");
    engine::Device::Set("system", "Lampix");
    const std::pair<int, const char*> cases[] = {
        {0, "Lamp 7###None###Lampix"}, {1, "Lamp 7###45G###Lampix"}, {2, "Lamp 7###WIFI###Lampix"}};
    for (const auto& [network, text] : cases) {
        engine::Device::Set("network", network);
        EXPECT_EQ(Ombrin::DeviceInfo::GetDeviceSystemInfo(), text);
    }
    engine::EndServices();
}
