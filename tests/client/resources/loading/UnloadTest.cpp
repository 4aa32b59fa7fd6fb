/*
 * Checks when cached resources are given back and who is told. Every cache owner is replaced by a
 * delegate that only notes its name, so a test triggers an unload by kind, by time or by low
 * memory and reads the names. The time tests step the world's clock by chosen seconds. The last
 * test loads a picture through the web service, which has to be updated by hand until the answer
 * comes.
 */
#include <gmock/gmock.h>

#include "client/resources/loading/ResourceManager.h"
#include "client/resources/loading/ResourcePath.h"
#include "engine/device/Memory.h"
#include "engine/files/File.h"
#include "engine/graphics/Picture.h"
#include "engine/web/Web.h"
#include "tests/support/Patience.h"
#include "tests/support/resources/PackageWorld.h"

namespace Ombrin::Common {

using testing::ElementsAre;
using testing::IsEmpty;
using enum EUnloadResType;

class UnloadTest : public testing::Test {
protected:
    UnloadTest() {
        // The index is captured by value, so each delegate notes its own owner.
        for (int i = 0; i < static_cast<int>(ECacheOwner::Count); ++i)
            ResourceManager::SetCacheOwner(static_cast<ECacheOwner>(i), engine::Delegate<void(bool)>([this, i](bool) {
                                               m_told.push_back(static_cast<ECacheOwner>(i));
                                           }));
    }
    std::vector<ECacheOwner> Take() { return std::exchange(m_told, {}); }

    PackageWorld m_world;
    std::vector<ECacheOwner> m_told;
};

TEST_F(UnloadTest, EachKindReachesItsOwnersInOrder) {
    using enum ECacheOwner;
    // Each kind picks from the same fixed order, which UnLoadAllRes shows in full. EUnloadRes_None
    // still reaches the sounds, EUnloadRes_Scene nobody.
    ResourceManager::UnloadRes(EUnloadRes_Auto);
    EXPECT_THAT(Take(), ElementsAre(Actors, Effects, Sounds));
    ResourceManager::UnloadRes(EUnloadRes_UI);
    EXPECT_THAT(Take(), ElementsAre(Actors, Effects, InterfaceResources, Sounds));
    ResourceManager::UnloadRes(EUnloadRes_None);
    EXPECT_THAT(Take(), ElementsAre(Sounds));
    ResourceManager::UnloadRes(EUnloadRes_Scene);
    EXPECT_THAT(Take(), IsEmpty());
    ResourceManager::UnLoadAllRes(false);
    EXPECT_THAT(Take(),
                ElementsAre(Actors, Effects, Panels, InterfaceResources, Sounds, Cutscenes, Camera, InterfaceScenes));
}

TEST_F(UnloadTest, UnloadsByItselfAfterTwoMinutesAndThenEachMinute) {
    // Take empties the record, so an answer speaks only of this one step.
    const auto isToldAfter = [this](double seconds) {
        m_world.Step(1, seconds);
        ResourceManager::Update();
        return !Take().empty();
    };
    // The seconds add up: nothing at 119, the first unload at 120, nothing at 179, the next at
    // 180.
    EXPECT_FALSE(isToldAfter(119));
    EXPECT_TRUE(isToldAfter(1));
    EXPECT_FALSE(isToldAfter(59));
    EXPECT_TRUE(isToldAfter(1));
}

TEST_F(UnloadTest, LowMemoryEmptiesEverythingButNotTwiceInARow) {
    // A signal before the registration must not use up the answer to the one 30 seconds later.
    engine::Memory::RunsLow().Raise();
    ResourceManager::RegisterLowDel();
    const auto isToldAfter = [this](double seconds) {
        m_world.Step(1, seconds);
        engine::Memory::RunsLow().Raise();
        return !Take().empty();
    };
    EXPECT_TRUE(isToldAfter(30));
    // Ten seconds after an unload the signal is passed over. The next comes 30 seconds after that
    // unload and is answered again.
    EXPECT_FALSE(isToldAfter(10));
    EXPECT_TRUE(isToldAfter(20));
}

TEST_F(UnloadTest, APlainPictureIsLoadedOnceForAllWhoAsk) {
    engine::ReplaceFile(ResourcePath::persistentDataPath() + "/logo.png", EncodePng(engine::Picture(3, 2)));
    std::vector<int> widths;
    // Returns whether the texture is there already; the callback notes the width once it has
    // arrived.
    const auto ask = [&widths](const char* key) {
        return ResourceManager::LoadTexture(key, false,
                                            TextureCallback([&widths](const engine::Ref<engine::Texture>& texture) {
                                                widths.push_back(texture->Width());
                                            }));
    };
    EXPECT_FALSE(ask("logo.png"));
    EXPECT_FALSE(ask("logo.png"));
    // This name leads out of the folder: it is turned down, and its callback never adds a width.
    EXPECT_FALSE(ask("../logo.png"));
    for (Patience patience; widths.empty() && patience.Lasts();)
        engine::Web::Update();
    // Both requests for the one picture are answered in the same update, as the loop stops at the
    // first width.
    EXPECT_THAT(widths, ElementsAre(3, 3));
    // A texture at hand is reported by the result alone, so the widths stay at two.
    EXPECT_TRUE(ask("logo.png"));
    EXPECT_EQ(widths.size(), 2u);
}

}
