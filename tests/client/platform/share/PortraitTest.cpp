/*
 * Follows a portrait from a photo on the phone to the operator's storage and back into a texture.
 * The fixture runs that storage on a local server and puts a small JPEG where the upload looks for
 * it. Load asks for a portrait of the same role and notes the width of a texture it receives, so
 * the length of that list counts successes, while failures are read from the log. The test depends
 * on its order, as a portrait can be loaded only after the upload.
 */
#include "client/platform/share/CustomHeadManager.h"
#include "client/resources/loading/ResourcePath.h"
#include "client/resources/startup/ServerManager.h"
#include "devserver/operator/PlayerServices.h"
#include "engine/base/Format.h"
#include "engine/files/File.h"
#include "engine/frame/Frame.h"
#include "engine/graphics/Picture.h"
#include "engine/web/Web.h"
#include "tests/support/entities/EntityWorld.h"

#include <gtest/gtest.h>

using namespace Ombrin;

namespace {

// The same id as in the announced role data, and the second number in the names of the stored
// files.
constexpr int Role = 9;

// A phone, the operator's storage, and somebody who has just taken a photo.
class PortraitTest : public testing::Test {
protected:
    PortraitTest() {
        ServerManager::instance().gameId = 2;
        world.AnnounceUser("role_main_data { role_id: 9 }");
        // Tells the client that the storage is at the local server. The doubled braces are how the
        // format writes a single one, and {0} takes the address.
        engine::ReplaceFile(
            engine::Folders::Own() + "/phone.json",
            engine::Format(R"({{"com.lumadrin.headimg.MainActivity": {{"address": "{0}/files"}}}})", web.Address()));
        // The photo to be uploaded. Its width of 8 is what the loaded textures must show later.
        engine::ReplaceFile(Heads() + "image.jpg", engine::EncodeJpeg(engine::Picture(8, 4), 90));
    }

    static std::string Heads() { return ResourcePath::persistentDataPath() + "/head/"; }
    // A condition that stays false lets the full 2000 rounds pass, which the end of the test uses
    // to show that nothing arrives.
    static bool StepUntil(const std::function<bool()>& isMet) {
        for (int i = 0; i < 2000 && !isMet(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            engine::Frame::Step(0.001);
            engine::Web::Update();
        }
        return isMet();
    }
    void Load(const std::string& portrait) {
        portraits.LoadCustomHead(Role, portrait, CustomHeadManager::TextureCallback([this](const auto& texture) {
                                     widths.push_back(texture->Width());
                                 }));
    }

    EntityWorld world;
    PlayerServices services;
    HttpServer web{ByEndPoint(services.EndPoints())};
    engine::LogCapture log;
    LuaCallRecorder& lua = world.lua();
    CustomHeadManager& portraits = CustomHeadManager::GetInstance();
    std::vector<int> widths;
};

}

TEST_F(PortraitTest, OthersSeeWhatOneHasTaken) {
    Load("p1");
    ASSERT_TRUE(StepUntil([&] { return log.Contains("DownLoadComplete Not Exists"); })) << "nobody has taken one yet";

    portraits.UploadCustomHead();
    ASSERT_TRUE(StepUntil([&] { return lua.Heard("CallMethodFromCS.OnCustomHeadUploaded()"); }));
    // Two requests for the same portrait must both be answered, whether or not the first is still
    // loading.
    Load("p1");
    Load("p1");
    ASSERT_TRUE(StepUntil([&] { return widths.size() == 2; }));
    EXPECT_EQ(widths, (std::vector{8, 8}));
    // The name is made of game id 2, role 9 and the portrait.
    EXPECT_TRUE(engine::FileExists(Heads() + "2_9_p1_head.jpg"));

    // Placed directly under the name that Load looks for, so the picture comes from the disk. At
    // 4000 pixels wide it is refused, and the callback is not called.
    engine::ReplaceFile(Heads() + "2_9_wall_head.jpg", engine::EncodeJpeg(engine::Picture(4000, 4), 90));
    Load("wall");
    ASSERT_TRUE(StepUntil([&] { return log.Contains("2_9_wall_head.jpg texture null"); }));
    EXPECT_EQ(widths.size(), 2u) << "nobody is that large";

    portraits.DeleteObject();
    // Gives the deletion time to finish before the next portrait is asked for. That one has no
    // local file from earlier in this test, so it would have to come from the storage.
    StepUntil([] { return false; });
    Load("p2");
    StepUntil([] { return false; });
    EXPECT_EQ(widths.size(), 2u) << "the next portrait is gone from the storage";
}
