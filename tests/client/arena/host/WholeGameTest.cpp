/*
 * Plays the packed arena from start to end, with keys, with a boss and with fingers. Each test
 * packs the content first, then sets up a Runtime, and Open starts the resources and loads the
 * arena prefab until its host appears. SynLevelParam begins a game, and Pass drives it in frames
 * of fixed length. What happened is read from ArenaContext, from the calls that scripts would have
 * heard and from the interface itself.
 */
#include "client/app/ProjectSettings.h"
#include "client/arena/base/ArenaContext.h"
#include "client/arena/host/UIMiniGameScene.h"
#include "client/arena/stage/GameControl.h"
#include "client/arena/stage/ZarnSceneManager.h"
#include "client/config/SheetCfgManager.h"
#include "client/resources/typed/SharedLoad.h"
#include "client/types/ClientTypes.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Frame.h"
#include "engine/input/Input.h"
#include "engine/runtime/Runtime.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Text.h"
#include "tests/support/ScratchFolder.h"
#include "tests/support/folders/Folders.h"
#include "tests/support/hand/Hand.h"
#include "tests/support/lua/LuaCallRecorder.h"
#include "tools/config/ConfigPacker.h"
#include "tools/packer/Packer.h"

using namespace Vortak;
using engine::Key;
using engine::Ref;

namespace {

// How a game stands.
struct Score {
    // All four numbers are compared, so two games are equal only if they agree in each of them.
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
    // Fixed steps make a game repeatable, as nothing depends on how fast the machine is.
    static constexpr double FrameSeconds = 0.05;
    // Kept as an engine service, so that the loading task outlives the call of Open that started
    // it.
    struct Stage {
        Ombrin::Common::Resource::LoadingTaskPtr package;
    };

    // Writes the bundles and then the configuration, both of which Open reads. A failed assertion
    // leaves only this function, and the test goes on.
    static void Pack() {
        const std::string content = SourceFolder() + "/content",
                          packages = engine::Folders::Packaged() + "/DataAndroid";
        ASSERT_TRUE(Packer(content).Pack(packages, engine::Folders::BuiltIn()));
        Ombrin::Tools::PackConfiguration(content + "/config/manifest.xml", packages + "/config_dat");
    }

    // The order is fixed: settings and sheets first, then the resources, and the arena only when
    // those report that they are ready. Gives an empty Ref if the arena does not come within 200
    // frames, which are 10 seconds of game time.
    static Ref<UIMiniGameScene> Open() {
        using namespace Ombrin::Common::Resource;
        Ombrin::ApplyProjectSettings();
        Ombrin::Common::SheetCfgManager::GetInstance().OnInit(engine::Folders::Packaged() + "/DataAndroid/config_dat");
        bool isReady = false;
        ResourceProcessor::GetInstance().InitResources(engine::Delegate<void(bool)>([&](bool) { isReady = true; }));
        while (!isReady)
            engine::Frame::Step(FrameSeconds);
        Ref<UIMiniGameScene> host;
        // The callback writes to the local host, which is why frames are stepped here until it is
        // set.
        engine::Service<Stage>::Get().package =
            StartLoading("arena", Ombrin::EBundleType::EBundle_UIScenePanel, EAssetType::EAsset_Default,
                         ResourceLoadedCallback([&](AssetResource& loaded) {
                             const auto object = loaded.Instantiate<engine::Object>();
                             object->SetActive(true);
                             host = object->GetComponent<UIMiniGameScene>();
                         }));
        for (int frame = 0; frame < 200 && !host; ++frame)
            engine::Frame::Step(FrameSeconds);
        return host;
    }

    // Runs whole frames only, so a time between two frames is rounded up.
    static void Pass(double seconds) {
        for (double passed = 0; passed < seconds; passed += FrameSeconds)
            engine::Frame::Step(FrameSeconds);
    }

    // Runs in squares, by the keys alone.
    static Score Play(double seconds) {
        // Each game gets a runtime of its own, so a second one begins with nothing left over from
        // the first.
        engine::Runtime runtime(Ombrin::AddClientTypes);
        const Ref<UIMiniGameScene> host = Open();
        if (!host)
            return {};
        // Seeded after loading, so that random numbers drawn while loading do not shift those of
        // the game.
        engine::Random::Seed(7);
        Score score;
        ArenaContext& arena = ArenaContext::Get();
        // Kills are counted through the destroy callback that each new enemy gets here. The
        // subscription has to be in place before the level starts, or the first enemies would be
        // missed.
        const auto units = arena.events.onNewUnit.Subscribe(engine::Event<Unit&>::Handler([&](Unit& unit) {
            if (!unit.isPlayer)
                unit.SetDestroyCallback(Unit::DestroyCallback([&](Unit&) { ++score.kills; }));
        }));
        // Nobody is there to choose new skills, and he shall see the end all the same.
        arena.Player()->hitPointFull = 10000;
        host->SynLevelParam(1, 1);
        constexpr double SecondsAWay = 8;
        constexpr Key Keys[] = {Key::W, Key::D, Key::S, Key::A};
        for (double passed = 0; passed < seconds; passed += SecondsAWay) {
            // Eight seconds a side, so a square takes 32. For 180 seconds the loop runs 23 times,
            // the last time beginning at 176, and so plays 184.
            const Key key = Keys[static_cast<int>(passed / SecondsAWay) % 4];
            engine::Input::Feed(engine::KeyChange{key, true});
            Pass(SecondsAWay);
            engine::Input::Feed(engine::KeyChange{key, false});
        }
        const Ref<UnitPlayer> player = arena.Player();
        // Only the kills were counted on the way. The other numbers are read from the player at
        // the end.
        score = {player->GetLevel(), player->currExp, player->hitPoint, score.kills};
        return score;
    }

    ScratchFolder m_folder;
};

}

TEST_F(WholeGameTest, TheSameKeysLeadToTheSameEnd) {
    Pack();
    const Score first = Play(180);
    // Play returns an empty score when the arena does not load, and two empty scores would be
    // equal. These bounds make sure that a real game was played.
    EXPECT_GT(first.level, 5) << first;
    EXPECT_GT(first.kills, 100) << first;
    EXPECT_EQ(Play(180), first);
}

TEST_F(WholeGameTest, TheBossComesAndFallsAndLeavesAnEmptyField) {
    Pack();
    engine::Runtime runtime(Ombrin::AddClientTypes);
    Ombrin::LuaCallRecorder lua;
    const Ref<UIMiniGameScene> host = Open();
    ASSERT_TRUE(host);
    ArenaContext& arena = ArenaContext::Get();
    Ref<Unit> boss;
    const auto units = arena.events.onNewUnit.Subscribe(engine::Event<Unit&>::Handler([&](Unit& unit) {
        if (unit.IsBoss())
            boss = unit;
    }));
    host->SynLevelParam(1, 1);
    Pass(3);
    EXPECT_GT(arena.units.GetUnitCount(), 0);
    constexpr float Minutes = 7 * 60;
    // Puts the arena's clock 420 seconds ahead instead of playing them, so the boss is due within
    // the next few.
    arena.manager->CurrTime += Minutes;
    // Keeps the player from being hurt again while he stands and waits.
    arena.Player()->DamageCd = 1000;
    Pass(8);
    ASSERT_TRUE(boss);
    // Looks for the exact text of a call, for example "CallMethodFromCS.PushClientEvent(10605,
    // false, 0, {})", among those recorded since the last TakeCalls.
    const auto wasTold = [&lua](int event) {
        return lua.Heard("CallMethodFromCS.PushClientEvent(" + std::to_string(event) + ", false, 0, {})");
    };
    EXPECT_TRUE(wasTold(10606));

    // Takes exactly what he has left, so he falls by the ordinary loss of hit points.
    boss->GainHitPoint(-boss->hitPoint);
    engine::Frame::Step(FrameSeconds);
    // Time runs at a tenth first, and the win is told only when the slow motion is over. The event
    // must not be there yet.
    EXPECT_EQ(engine::Clock::TimeScale(), 0.1f);
    EXPECT_FALSE(wasTold(10605));
    Pass(1.2);
    EXPECT_EQ(engine::Clock::TimeScale(), 1);
    EXPECT_TRUE(wasTold(10605));
    EXPECT_TRUE(arena.IsPaused());
    EXPECT_TRUE(boss) << "he lies there";

    // Empties the record. The 10605 of the win would otherwise still be found below, and a second
    // one could not be told from it.
    lua.TakeCalls();
    GameControl::MiniGameOver();
    Pass(0.1);
    // The Ref turns empty once the fallen boss is really destroyed, together with all the other
    // units.
    EXPECT_FALSE(boss);
    EXPECT_EQ(arena.units.GetUnitCount(), 0);
    EXPECT_FALSE(wasTold(10605)) << "a game ends once";
    // The same host starts again without being loaded anew. Level, pause and units have to be as
    // in a first game.
    host->SynLevelParam(1, 1);
    constexpr int Mighty = 100000;
    arena.manager->OnPlayerPowerChanged(Mighty);
    Pass(3);
    EXPECT_EQ(arena.Player()->GetLevel(), 1);
    EXPECT_EQ(arena.Player()->hitPoint, 120);
    EXPECT_FALSE(arena.IsPaused());
    EXPECT_GT(arena.units.GetUnitCount(), 0);
}

TEST_F(WholeGameTest, IsPlayedWithFingers) {
    Pack();
    engine::Runtime runtime(Ombrin::AddClientTypes);
    // Touches reach the interface through the event system, and no scene brings one here.
    engine::Object::Create("fingers")->AddComponent<engine::EventSystem>();
    const Ref<UIMiniGameScene> host = Open();
    ASSERT_TRUE(host);
    const ArenaContext& arena = ArenaContext::Get();
    constexpr int CraneStep = 60;
    // Chosen before the level begins. It is the dash that the skill button launches below.
    arena.control->activeSkillId = CraneStep;
    host->SynLevelParam(1, 1);
    Pass(0.5);
    const std::string canvas = host->GetObject().Name() + "/interface/canvas/",
                      knob = canvas + "touch/corner/stick/knob", skill = canvas + "touch/skill",
                      menu = canvas + "touch/menu", rest = canvas + "ArenaPause/window/go on";
    const auto place = [&] { return arena.Player()->GetTransform().Position(); };
    const auto seconds = [&] { return Hand::Find(skill + "/seconds")->GetComponent<engine::Text>()->GetText(); };

    Hand::Finger(0, engine::TouchPhase::Began, knob);
    // The finger moves 60 to the right and stays down, so he keeps running along x and hardly
    // leaves z = 0.
    Hand::Finger(0, engine::TouchPhase::Moved, knob, {60, 0});
    Pass(1);
    EXPECT_GT(place().x, 4);
    EXPECT_NEAR(place().z, 0, 0.1f);
    Hand::Finger(0, engine::TouchPhase::Ended, knob);
    // Gives the release a moment to take effect before the place is noted, since he has to stay
    // exactly there.
    Pass(0.1);
    const engine::Vector3 stop = place();
    Pass(0.5);
    EXPECT_EQ(place(), stop);

    // The button starts the dash and shows the seconds left. A second touch after half a second
    // finds the skill still cooling down.
    Hand::Touch(skill);
    EXPECT_TRUE(arena.Player()->IsDashing());
    const std::string left = seconds();
    EXPECT_NE(left, "");
    Pass(0.5);
    Hand::Touch(skill);
    EXPECT_FALSE(arena.Player()->IsDashing()) << "not yet again";
    // Half a second has already passed, so waiting the number shown is enough for the text to go.
    Pass(std::stoi(left));
    EXPECT_EQ(seconds(), "");

    Hand::Touch(menu);
    Pass(0.5);
    EXPECT_TRUE(arena.IsPaused());
    // The pause window lies over the menu button and takes its touches until "go on" closes it.
    EXPECT_FALSE(Hand::CanReach(menu));
    Hand::Touch(rest);
    Pass(0.5);
    EXPECT_FALSE(arena.IsPaused());
    EXPECT_TRUE(Hand::CanReach(menu));

    // A press and its release, as a key that stays down would not count as pressed a second time.
    const auto escape = [] {
        Hand::Press(Key::Escape);
        Hand::Press(Key::Escape, false);
    };
    escape();
    EXPECT_TRUE(arena.IsPaused());
    // A script asks something meanwhile.
    arena.manager->SetPasused(true);
    // There are two reasons to pause now. Escape takes back only its own, so the game stands still
    // until the manager's is gone as well.
    escape();
    EXPECT_TRUE(arena.IsPaused());
    arena.manager->SetPasused(false);
    Pass(0.5);
    EXPECT_FALSE(Hand::Find(rest)) << "nothing holds the game up any more";
}
