#include "client/app/ProjectSettings.h"
#include "client/arena/base/ArenaContext.h"
#include "client/arena/host/UIMiniGameScene.h"
#include "client/arena/stage/GameControl.h"
#include "client/config/SheetCfgManager.h"
#include "client/resources/typed/SharedLoad.h"
#include "client/types/ClientTypes.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/frame/Frame.h"
#include "engine/input/Input.h"
#include "engine/runtime/Runtime.h"
#include "tests/support/ScratchFolder.h"
#include "tests/support/folders/Folders.h"
#include "tools/config/ConfigPacker.h"
#include "tools/packer/Packer.h"

using namespace Vortak;
using engine::Key;
using engine::Ref;

namespace {

// How a game stands.
struct Score {
    int level = 0, exp = 0, hitPoints = 0, kills = 0;

    friend bool operator==(const Score&, const Score&) = default;
    friend std::ostream& operator<<(std::ostream& out, const Score& score) {
        return out << "level " << score.level << " and " << score.exp << ", " << score.hitPoints << " hit points, "
                   << score.kills << " kills";
    }
};

// The arena of content/, without a server, a world or scripts.
class WholeGameTest : public testing::Test {
protected:
    static constexpr double FrameSeconds = 0.05;

    static void Pack() {
        const std::string content = SourceFolder() + "/content", packages = engine::Folders::Packaged() + "/DataAndroid";
        ASSERT_TRUE(Packer(content).Pack(packages, engine::Folders::BuiltIn()));
        Ombrin::Tools::PackConfiguration(content + "/config/manifest.xml", packages + "/config_dat");
    }

    static Ref<UIMiniGameScene> Open() {
        using namespace Ombrin::Common::Resource;
        Ombrin::ApplyProjectSettings();
        Ombrin::Common::SheetCfgManager::GetInstance().OnInit(engine::Folders::Packaged() + "/DataAndroid/config_dat");
        bool isReady = false;
        ResourceProcessor::GetInstance().InitResources(engine::Delegate<void(bool)>([&](bool) { isReady = true; }));
        while (!isReady)
            engine::Frame::Step(FrameSeconds);
        Ref<UIMiniGameScene> host;
        const auto loading = StartLoading("arena", Ombrin::EBundleType::EBundle_UIScenePanel, EAssetType::EAsset_Default,
                                          ResourceLoadedCallback([&](AssetResource& loaded) {
                                              const auto object = loaded.Instantiate<engine::Object>();
                                              object->SetActive(true);
                                              host = object->GetComponent<UIMiniGameScene>();
                                          }));
        for (int frame = 0; frame < 200 && !host; ++frame)
            engine::Frame::Step(FrameSeconds);
        return host;
    }

    // Runs in squares, by the keys alone.
    static Score Play(double seconds) {
        engine::Runtime runtime(Ombrin::AddClientTypes);
        const Ref<UIMiniGameScene> host = Open();
        if (!host)
            return {};
        engine::Random::Seed(7);
        Score score;
        ArenaContext& arena = ArenaContext::Get();
        const auto units = arena.events.onNewUnit.Subscribe(engine::Event<Unit&>::Handler([&](Unit& unit) {
            if (!unit.isPlayer)
                unit.SetDestroyCallback(Unit::DestroyCallback([&](Unit&) { ++score.kills; }));
        }));
        // Nobody is there to choose new skills, and he shall see the end all the same.
        arena.Player()->hitPointFull = 10000;
        host->SynLevelParam(1, 1);
        constexpr Key Keys[] = {Key::W, Key::D, Key::S, Key::A};
        constexpr int FramesAWay = 160;
        const int frames = static_cast<int>(seconds / FrameSeconds);
        for (int frame = 0; frame < frames; ++frame) {
            if (frame % FramesAWay == 0) {
                engine::Input::Feed(engine::KeyChange{Keys[(frame / FramesAWay + 3) % 4], false});
                engine::Input::Feed(engine::KeyChange{Keys[frame / FramesAWay % 4], true});
            }
            engine::Frame::Step(FrameSeconds);
        }
        const Ref<UnitPlayer> player = arena.Player();
        score = {player->GetLevel(), player->currExp, player->hitPoint, score.kills};
        return score;
    }

    ScratchFolder m_folder;
};

}

TEST_F(WholeGameTest, TheSameKeysLeadToTheSameEnd) {
    Pack();
    const Score first = Play(180);
    EXPECT_GT(first.level, 5) << first;
    EXPECT_GT(first.kills, 100) << first;
    EXPECT_EQ(Play(180), first);
}
