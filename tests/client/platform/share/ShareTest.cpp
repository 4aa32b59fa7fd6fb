/*
 * Takes shared pictures with cameras that draw nothing but their background, and tells by the
 * colour of one pixel which of them took part. Rendering goes to an offscreen OpenGL target, and
 * the result is read back from the JPEG that ShareManager writes. The calls to Lua are counted as
 * well, to show that scripts are told of finished pictures and not of failed ones.
 */
#include "client/platform/share/ShareManager.h"
#include "client/resources/loading/ResourcePath.h"
#include "client/ui/framework/widgets/RivexCamera.h"
#include "engine/files/File.h"
#include "engine/graphics/Graphics.h"
#include "engine/graphics/Picture.h"
#include "engine/opengl/OpenGl.h"
#include "tests/support/ScratchFolder.h"
#include "tests/support/lua/LuaCallRecorder.h"

#include <gtest/gtest.h>

using namespace Ombrin;
using engine::Camera;

namespace {

// The background is red for each camera, but one that clears only the depth leaves no colour
// behind.
engine::Ref<Camera> MakeCamera(const char* name, engine::ClearMode mode) {
    const engine::Ref<Camera> camera = engine::Object::Create(name)->AddComponent<Camera>();
    camera->clearMode = mode;
    camera->clearColour = {1, 0, 0, 1};
    return camera;
}

}

TEST(ShareTest, APictureShowsWhatIsAskedForAndNothingElse) {
    const ScratchFolder folder;
    engine::Graphics::Use(engine::MakeOffscreenOpenGl());
    engine::Screen::SetSize(64, 32);
    LuaCallRecorder lua;
    ShareManager& sharing = ShareManager::GetInstance();
    // Deletes the previous file first, so an old picture cannot pass for a new one. Half of the 64
    // by 32 screen must give 32 by 16; a missing picture or another size returns -1, which no real
    // red value can be.
    const auto redOf = [&](auto... picture) {
        engine::DeleteFile(ResourcePath::persistentDataPath() + "/wxshare.jpg");
        sharing.TakePhotoEx({picture...}, 0.5f);
        const auto taken =
            engine::DecodePicture(engine::ReadFile(ResourcePath::persistentDataPath() + "/wxshare.jpg").value_or(""));
        return taken && taken->width == 32 && taken->height == 16 ? taken->At(5, 5).r : -1;
    };
    EXPECT_EQ(redOf(1), -1) << "nothing without cameras";
    // The world's camera is made known by its tag, the other two through static fields.
    MakeCamera("World", engine::ClearMode::Colour)->GetObject().SetTag("MainCamera");
    RivexCamera::uiCamera = MakeCamera("Interface", engine::ClearMode::Colour);
    RivexCamera::uiShareCamera = MakeCamera("Share", engine::ClearMode::DepthOnly);
    EXPECT_TRUE(lua.TakeCalls().empty());

    // JPEG loses a little colour, so nearly full red is enough. With 3 alone the red is gone,
    // which shows that the cameras not asked for stay out.
    EXPECT_GT(redOf(1, 3), 250);
    EXPECT_EQ(redOf(3), 0);
    EXPECT_EQ(redOf(), 0) << "an empty one is a picture too";
    // One call for each of the three pictures, including the empty one.
    EXPECT_EQ(lua.TakeCalls().size(), 3u);
    engine::EndServices();
}
