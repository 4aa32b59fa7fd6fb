/*
 * Plays the game as a user would, from the login to hunting, flying, talking and fighting, and
 * checks that the world follows. Each test hands Play lists of steps: a name, an act or nullptr,
 * and mostly a condition that shows the act has worked. Acts go through Hand and the keys, or
 * through m_game.Tell, which makes the server's side hurt, move or disconnect the player.
 * Conditions look the entities up anew, and several collect what they see from one check to the
 * next, so they depend on being asked repeatedly. Apart from Visitor, the tests enter the world
 * through IntoTheGarden.
 */
#include "Journey.h"
#include "client/arena/base/ArenaContext.h"
#include "client/arena/units/UnitPlayer.h"
#include "client/characters/actors/ActorInstance.h"
#include "client/config/CurrentScene.h"
#include "client/entities/combat/UserTargetMgr.h"
#include "client/entities/kinds/NPCEntity.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/MountModule.h"
#include "client/entities/modules/PropertyModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/platform/media/SoundPlayer.h"
#include "client/show/PanelVisit.h"
#include "client/ui/game/scenes/OmbrinUISceneManager.h"
#include "client/ui/game/scenes/UIWardrobeSceneBg.h"
#include "client/world/camera/CameraControl.h"
#include "engine/files/Preferences.h"
#include "engine/frame/Clock.h"
#include "engine/render/Light.h"
#include "engine/ui/Text.h"

using namespace Ombrin;
using engine::Key;

namespace {

const std::string Attack = "MainWindowPanel/skillbar_panel/root/skill_root/item_skill_atk/Button";
// Switches automatic fighting: in Hunter one click leads to AutoState::None and a later one back
// to AutoFight.
const std::string ByHimself = "MainWindowPanel/skillbar_panel/root/auto_btn";

// Takes a sheet number, not an entity id. A creature that is not there counts as not alive, so
// "!IsAlive" holds for a fallen wolf as well as for one already removed.
bool IsAlive(std::int32_t sheet) {
    const auto* const creature = dynamic_cast<CharacterEntity*>(Journey::Find(sheet));
    return creature && !creature->IsDead();
}

float DistanceTo(std::int32_t sheet) {
    const BaseEntity* const entity = Journey::Find(sheet);
    const UserEntity* const user = EntityManager::GetInstance().userEntity();
    // While either of the two is missing the distance is 1000, so conditions such as "closer than
    // 4" cannot hold by accident during loading. A check for being far away would hold, though.
    return entity && user ? engine::Length(entity->position() - user->position()) : 1000;
}

// Each body belongs to an entity that is there, and has it for itself.
bool EachStandsOnce() {
    std::set<std::int32_t> seen;
    return std::ranges::all_of(engine::Object::FindComponents<Common::ActorInstance>(), [&](const auto& body) {
        const std::int32_t id = body->m_EntityID;
        // Bodies with id 0 belong to nobody and are passed over. For the others, insert reports
        // false when the id was seen before, so a second body of the same entity ends the search
        // with false.
        return id == 0 || (EntityManager::GetInstance().GetEntity(id) && seen.insert(id).second);
    });
}

bool IsInWardrobe() {
    const engine::Ref<UIWardrobeSceneBg> stage = OmbrinUISceneManager::GetInstance().Current<UIWardrobeSceneBg>();
    // The stage, its copy and the display on it become available one after another, so the order
    // of the checks keeps a half-built stage from being dereferenced.
    return stage && stage->Copy() && stage->Copy()->entityDisplay().isReady();
}

}

TEST_F(Journey, Newcomer) {
    const std::string facts = "Canvas/Top/Debug/Panel";
    Play({
        {"the login", nullptr, Sees("LoginPanel/Form/Enter")},
        {"what runs here", Click("LoginPanel/Version"), Sees(facts + "/Close")},
        {"he knows enough", Click(facts + "/Close"), [&] { return !Hand::Find(facts); }},
    });
    Play(IntoTheGarden);
    // The window's state is read from the stored preference, where 3 counts as large; after
    // Restore any other value will do.
    const auto isLarge = [] { return engine::Preferences::Integer("full_screen") == 3; };
    EXPECT_TRUE(isLarge());
    // Keys stay down between steps: W is held until the wolf is closer than 4 and let go at the
    // start of the next step. The last condition reads wings() from the game's record of the
    // player, not from the screen, so taking them off must have got that far.
    Play({
        {"a smaller window will do", Click("Canvas/Main/Window/Restore"), [&] { return !isLarge(); }},
        {"the first steps", Hold(Key::W), [] { return DistanceTo(Wolf) < 4; }},
        {"the wolf falls", LetGo(Key::W), Pressing(Attack, [] { return !IsAlive(Wolf); })},
        {"his bag", Click("MainInterfacePanel/Menu/Bag"), Sees("BagPanel/Window")},
        {"and back", Tap(Key::Escape), [] { return !Hand::Find("BagPanel"); }},
        {"the portrait leads to himself", Click("MainInterfacePanel/Player"), Sees("RolePanel")},
        {"he stands in his wardrobe", Click("RolePanel/Window/Doors/Wardrobe"), IsInWardrobe},
        {"there are his wings", Click("WardrobePanel/Kinds/Wings"), Sees("WardrobePanel/Things/View/Rows/Row(Clone)")},
        {"he takes them off", Click("WardrobePanel/Things/View/Rows/Row(Clone)"),
         [] { return !Hand::Find("WardrobePanel/Kinds/Wings/Plain"); }},
        {"and leaves without them", Click("WardrobePanel/Close"),
         [this] { return Hand::Find("RolePanel") && m_game.Players().progress(0).wings() == 0; }},
    });
}

// Who makes panels looks at one without playing up to it.
TEST_F(Journey, Visitor) {
    const auto visit = engine::Object::Create("Visit")->AddComponent<PanelVisit>();
    visit->GetObject().Persist();
    visit->panel = "WardrobePanel";
    // The delegate holds a reference to this local, so it must not be called after the test has
    // returned.
    bool isOpen = false;
    visit->opened = engine::Delegate<void()>([&] { isOpen = true; });
    // The panel can report that it is open before its stage is ready, so both are asked for.
    Play({{"the wardrobe, with its stage", nullptr, [&] { return isOpen && IsInWardrobe(); }}});
}

TEST_F(Journey, Wanderer) {
    // A sheet number, as Find and OpenNPCFunc take it. Companion uses the same name for an entity
    // id.
    constexpr std::int32_t Innkeeper = 2001;
    const std::string answer = "ConversationPanel/Answers/Answer(Clone)";
    // Looked up at each call instead of being kept, because this journey goes through a lost
    // connection, after which an old pointer might no longer be valid.
    const auto user = [] { return EntityManager::GetInstance().userEntity(); };
    const engine::Vector3 path(-1, 0.56f, -1);
    const auto isStep = [](const engine::Ref<SoundPlayer>& sound) {
        return !sound->IsFree() && sound->confAudio().audio_name().starts_with("step");
    };
    // Running and footsteps can be observed only on the way. By the time he has arrived they are
    // over, so each check adds what it sees and the result is judged at the end.
    bool hasRun = false, wasHeard = false;
    Play(IntoTheGarden);
    // The damage is far more than his life, so one command is enough to make him fall. The
    // connection is cut while the innkeeper's answers are open; the final condition asks whether
    // the bag button can be reached, not just found, so a conversation left lying over it would
    // fail the step.
    Play({
        {"a click on the path leads him there", [&] { Hand::ClickOn(path); },
         [&] {
             hasRun |= user()->IsAnimationPlaying("run");
             wasHeard |= std::ranges::any_of(engine::Object::FindComponents<SoundPlayer>(), isStep);
             // Being near is not enough, since he could still be walking; the search for a path
             // must have ended, too.
             return engine::Distance(user()->position(), path) < 0.5f && !user()->aiController()->IsFindingPath();
         }},
        {"he speaks with the innkeeper", [] { Hand::ClickOn(Find(Innkeeper)->position() + engine::Up); }, Sees(answer)},
        {"he remembers something", nullptr, Pressing(answer, [&] { return !Hand::Find(answer); })},
        {"she has heard that before, and they part", nullptr,
         Pressing("ConversationPanel/Anywhere", [] { return !Hand::Find("ConversationPanel"); })},
        {"he rides", Click("MainWindowPanel/PRo_Rocker/move/touch"), [&] { return user()->isRealRiding(); }},
        {"he falls", [this] { m_game.Tell("hurt 1000000"); }, Sees("QuestionPanel/Window/Yes")},
        {"and gets up", Click("QuestionPanel/Window/Yes"), [&] { return !user()->IsDead(); }},
        {"he speaks with her again", [] { CallLuaMethodManager::OpenNPCFunc(Innkeeper, 0); }, Sees(answer)},
        {"the connection is lost", [this] { m_game.Tell("close heartbeat"); }, Sees("QuestionPanel/Window/Yes")},
        {"he is back, and speaks with nobody", Click("QuestionPanel/Window/Yes"),
         [] { return Hand::CanReach("MainInterfacePanel/Menu/Bag"); }},
    });
    EXPECT_TRUE(hasRun && wasHeard);
}

TEST_F(Journey, Hunter) {
    // The result is an entity id, with 0 for no target, and so can be used as a condition.
    const auto target = [] { return UserTargetMgr::GetInstance().GetTargetID(); };
    const std::string change = "MainWindowPanel/skillbar_panel/root/skill_root/item_change/Button";
    // Written by the condition that finds the first wolf and compared by the next one, which waits
    // for a target that is neither 0 nor this.
    std::int32_t former = 0;
    std::set<std::int32_t> hunted;
    // A condition with a memory: each check adds the current target to the set, so hunting the
    // same wolf twice counts once. The set lives on across the broken connection; with one wolf
    // seen before it, two more are needed after it.
    const auto huntsAThird = [&] {
        if (const std::int32_t wolf = target())
            hunted.insert(wolf);
        return hunted.size() == 3;
    };
    const auto isFighting = [](UserEntity::AutoState state) {
        return EntityManager::GetInstance().userEntity()->autoState() == state;
    };
    // The target is an entity id, so the creature has to be found first and its sheet compared. No
    // target, or one that has just vanished, gives false.
    const auto huntsA = [&](std::int32_t sheet) {
        const auto* const beast = EntityManager::GetInstance().GetEntity<CharacterEntity>(target());
        return beast && beast->cfgCreatureSheetID() == sheet;
    };
    Play(IntoTheGarden);
    // After the wound nothing is pressed: he has to go back to AutoFight by himself. In "he hunts
    // them" huntsAThird is called first because it fills the set that is then tested for being
    // empty. Automatic fighting is switched off before the targets are changed by hand, as it
    // would choose targets of its own.
    Play({
        {"he hunts what he can beat", Click("OperationActivityPanel/Doors/Hunt"), [&] { return huntsA(Wolf); }},
        {"near death he turns back", [this] { m_game.Tell("hurt 70"); },
         [&] { return isFighting(UserEntity::AutoState::None); }},
        {"and hunts on when he has rested", nullptr, [&] { return isFighting(UserEntity::AutoState::AutoFight); }},
        {"he is strong enough for all beasts", [this] { m_game.Tell("learn 300000"); },
         [] { return EntityManager::GetInstance().userEntity()->propertyModule().maxHp() > 1000; }},
        {"he hunts them", nullptr, [&] { return !huntsAThird() && !hunted.empty(); }},
        {"the connection breaks", [&] { m_game.Tell("close skill"); }, Sees("QuestionPanel/Window/Yes")},
        {"he connects again, and hunts on, one after another", Click("QuestionPanel/Window/Yes"), huntsAThird},
        {"he has had enough", Click(ByHimself), [&] { return isFighting(UserEntity::AutoState::None); }},
        {"two wolves are near", [&] { m_game.Tell("leap -11 -20"); },
         Pressing(change, [&] { return (former = target()) != 0; })},
        {"he looks for the other one", nullptr, Pressing(change, [&] { return target() != 0 && target() != former; })},
        {"but not for long", Click(ByHimself), [&] { return isFighting(UserEntity::AutoState::AutoFight); }},
    });
}

// The stick beside his skills takes him up and down.
TEST_F(Journey, Flyer) {
    const std::string wings = "MainWindowPanel/PRo_Rocker/skill_fly",
                      stick = "MainWindowPanel/skillbar_panel/root/skill_fly_root/skill_fly";
    const auto user = [] { return EntityManager::GetInstance().userEntity(); };
    // Gives an act for later, with its own copies of the path and the height. The finger stays
    // down after it, so he keeps rising until letGo lifts the same finger, number 1.
    const auto pull = [&](float up) {
        return [=] {
            Hand::Finger(1, engine::TouchPhase::Began, stick);
            Hand::Finger(1, engine::TouchPhase::Moved, stick, {0, up});
        };
    };
    const auto letGo = [&] { Hand::Finger(1, engine::TouchPhase::Ended, stick); };
    // Flying alone is not enough: the following steps use the stick, so it has to be reachable as
    // well.
    const auto hovers = [&] { return user()->isFlyingNormal() && Hand::CanReach(stick); };
    engine::Vector3 before;
    Play(IntoTheGarden);
    before = user()->position();
    // For "he hovers", std::exchange hands out the place of the previous check and stores the
    // present one, so the condition holds once two checks in a row find him in the same place. The
    // first check compares with the place on the ground, more than 10 below, and so does not
    // succeed too early.
    Play({{"he takes off", Click(wings), hovers},
          {"higher", pull(60), [&] { return user()->position().y > before.y + 10; }},
          {"he hovers", letGo, [&] { return std::exchange(before, user()->position()) == user()->position(); }},
          {"he lands", Click(wings), [&] { return !user()->isFlying(); }},
          {"he takes off again", Click(wings), hovers}});
    // The hovering check has overwritten this, so the start of the dart has to be noted afresh.
    before = user()->position();
    Play({{"he darts ahead", Click(stick), [&] { return engine::Distance(before, user()->position()) > 5; }}});
}

TEST_F(Journey, Champion) {
    Play(IntoTheGarden);
    // Counts the lights that are switched on, so that one left burning or dark after the arena
    // shows as a different number.
    const auto suns = [] {
        const auto lights = engine::Object::FindComponents<engine::Light>();
        return std::ranges::count_if(lights, [](const auto& light) { return light->IsEnabled(); });
    };
    const auto place = [] { return EntityManager::GetInstance().userEntity()->position(); };
    const std::string firstCard = "ArenaPanel/Choice/Card 1", yes = "ArenaPanel/Result/Window/Yes";
    const auto isPaused = [] { return Vortak::ArenaContext::Get().IsPaused(); };
    // Both happen in a single act, so that the choice of a card and the end of the game are due at
    // the same time. Taking away exactly hitPoint leaves 0.
    const auto fallAsHeRises = [] {
        const auto hero = Vortak::ArenaContext::Get().Player();
        hero->GainExp(20);
        hero->GainHitPoint(-hero->hitPoint);
    };
    // Players that are free or fading out do not count. While one song gives way to another, only
    // the new one is heard.
    const auto hears = [](std::string_view song) {
        return std::ranges::any_of(engine::Object::FindComponents<SoundPlayer>(), [song](const auto& sound) {
            return !sound->IsFree() && !sound->IsFadingOut() && sound->confAudio().audio_name() == song;
        });
    };
    // Place and lights are noted before the arena opens, as they can be compared only after he has
    // left it.
    const engine::Vector3 before = place();
    const auto sunsBefore = suns();
    // Choosing a card pauses the arena, so a choice counts as done once isPaused is false again.
    // When level and end come together, the click on Yes must remove the result and leave the card
    // on screen with the game still paused.
    Play({
        {"the arena", Click("OperationActivityPanel/Doors/Arena"),
         [&] { return Vortak::ArenaContext::Get().isInZarnGame && hears("chase-song"); }},
        {"it waits while the connection is lost", [this] { m_game.Tell("close heartbeat"); },
         [&] { return Hand::CanReach("QuestionPanel/Window/Yes") && isPaused(); }},
        {"and goes on", Click("QuestionPanel/Window/Yes"), [&] { return !isPaused() && hears("chase-song"); }},
        {"he runs from the wolves, and opens the chests on his way", Hold(Key::W), Pressing(yes, Sees(firstCard))},
        {"he learns from it", nullptr, Pressing(firstCard, std::not_fn(isPaused))},
        {"he stands still", LetGo(Key::W)},
        {"a new level and his end come together", fallAsHeRises, Sees(yes)},
        {"they wait until he has learnt", Click(yes),
         [&] { return Sees(firstCard)() && isPaused() && !Hand::Find("ArenaPanel/Result"); }},
        {"he learns again", nullptr, Pressing(firstCard, std::not_fn(isPaused))},
        {"he leaves, whatever still comes between", nullptr,
         [=] {
             // Each check clicks at most one button, the first that is there: an open card comes
             // before the result, and the result before leaving. The condition stays false until
             // the whole panel is gone, so whatever turns up in between is dealt with by the next
             // check.
             for (const std::string& path :
                  {firstCard, std::string("ArenaPanel/Result/Window/No"), std::string("ArenaPanel/Leave")}) {
                 if (Hand::Find(path)) {
                     Hand::Click(path);
                     break;
                 }
             }
             return !Hand::Find("ArenaPanel");
         }},
    });
    // W was held in the arena. If the keys had reached the garden as well, he would have walked
    // away from the place noted before.
    EXPECT_NEAR(engine::Distance(place(), before), 0, 0.1f) << "the keys were the arena's";
    // From here on the test checks what the arena must put back: the garden's song, its lights,
    // the normal speed of time and an empty list of units.
    EXPECT_TRUE(hears("meadow-song"));
    EXPECT_EQ(suns(), sunsBefore);
    EXPECT_EQ(engine::Clock::TimeScale(), 1);
    EXPECT_EQ(Vortak::ArenaContext::Get().units.GetUnitCount(), 0);
    Play({{"the garden hears him again", Hold(Key::W), [&] { return place() != before; }}});
}

// What one does with others, and with what grows and lives there.
TEST_F(Journey, Companion) {
    // The first three are entity ids for GetEntity, while Cub is a sheet number for Find. That is
    // why touch treats Cub differently.
    constexpr std::int32_t Innkeeper = 16778001, Peony = 16778005, Visitor = 33550001, Cub = 2009;
    const auto touch = [](std::int32_t id, float height) {
        // The list of steps is built before the first one runs, so the entity is looked up only
        // when its step begins. The peony and the innkeeper come after a leap to another place and
        // need not be there earlier.
        return [=] {
            const BaseEntity* const meant = id == Cub ? Find(Cub) : EntityManager::GetInstance().GetEntity(id);
            // The assertion leaves only this act, which is enough to keep the missing entity from
            // being dereferenced below.
            ASSERT_TRUE(meant) << id;
            // The position is raised to hit the body: 0.4 for the cub and the peony, 1.2 for the
            // innkeeper.
            Hand::ClickOn(meant->position() + engine::Vector3(0, height, 0));
        };
    };
    const auto user = [] { return EntityManager::GetInstance().userEntity(); };
    const auto visitor = [] { return EntityManager::GetInstance().GetEntity<CharacterEntity>(Visitor); };
    const auto sitsBehindHim = [&] { return visitor() && visitor()->mountModule().IsPassenger(); };
    Play(IntoTheGarden);
    // The touch on the cub has no condition of its own. Its effect shows after the leap to z = 13,
    // when the cub must be closer than 5; a cub left behind or missing, which counts as 1000,
    // fails there. The peony needs both a "pick" counted by the game and the end of gathering. The
    // visitor must be there before she can become the target.
    Play({
        {"a cub sits there", nullptr, [] { return Find(Cub) != nullptr; }},
        {"it comes along", touch(Cub, 0.4f)},
        {"over the bridge", [&] { m_game.Tell("leap 2 13"); }, [&] { return user()->position().z > 12; }},
        {"it is there, too", nullptr, [] { return DistanceTo(Cub) < 5; }},
        {"he picks a peony", touch(Peony, 0.4f), [&] { return user()->isGathering(); }},
        {"and has it", nullptr, [&] { return m_game.Count("pick") > 0 && !user()->isGathering(); }},
        {"back on the terrace", [&] { m_game.Tell("leap 0 -3"); }, [&] { return user()->position().z < 0; }},
        {"he rides", [&] { m_game.Tell("ride 1"); }, [&] { return user()->isRealRiding() && visitor(); }},
        {"a visitor likes the deer", [] { UserTargetMgr::GetInstance().SetTargetForUserEntity(Visitor); },
         Pressing("MainInterfacePanel/Target/Ride", sitsBehindHim)},
        {"both get off", [&] { m_game.Tell("ride 0"); }, [&] { return !sitsBehindHim() && !user()->isRiding(); }},
        {"the innkeeper has time for him", touch(Innkeeper, 1.2f), Sees("ConversationPanel/Answers/Answer(Clone)")},
    });
}

TEST_F(Journey, Spectator) {
    // Innkeeper and Mossback are sheet numbers for Find, but Meadow is a scene id, the same 1003
    // that the "go" command names below.
    constexpr std::int32_t Innkeeper = 2001, Meadow = 1003, Mossback = 2010;
    const auto place = [] { return EntityManager::GetInstance().userEntity()->position(); };
    const auto seesTheWorld = [] {
        // The camera must draw at least one layer and the bag button must be up. Its negation is
        // used as the sign that a scene has taken over the screen.
        return CameraControl::Instance()->mainCamera()->layers.bits != 0 && Sees("MainInterfacePanel/Menu/Bag")();
    };
    const auto reads = [](const std::string& path, const std::string& words) {
        const auto text = Hand::Find(path);
        return text && text->GetComponent<engine::Text>()->GetText().starts_with(words);
    };
    const auto hears = [=](const std::string& words) {
        // The inner lambda keeps its own copy of the words. The parameter refers to a temporary
        // string that is gone when the step runs.
        return [=] { return reads("ConversationPanel/Words/Text", words); };
    };
    const auto firstAnswer = Click("ConversationPanel/Answers/Answer(Clone)");
    const auto play = [&] { m_game.Tell("cinema 0 1 1:4001:1"); };
    engine::Vector3 before;

    const auto clickOn = [](std::int32_t sheet) {
        // The point on the screen is worked out when the step runs, as it depends on where the
        // camera stands then.
        const engine::Vector3 breast = Find(sheet)->position() + engine::Up;
        Hand::ClickAt(engine::Vector2(engine::Camera::Main()->WorldToScreen(breast)));
    };

    Play(IntoTheGarden);
    Play({
        {"a click leads him to the innkeeper", [&] { clickOn(Innkeeper); }, hears("Welcome")},
        {"he leaves her in the middle of a word", Tap(Key::Escape), seesTheWorld},
        {"the server shows him something", play, Sees("CinemaPanel/Skip")},
    });
    // Noted while the scene is already running, so that W, held from the next step on, can be
    // shown to move him nowhere.
    before = place();
    Play({
        {"his hands are off the keys", Hold(Key::W), [&] { return !seesTheWorld(); }},
        // Six times as fast.
        {"somebody speaks to him", [] { engine::Clock::SetTimeScale(6); }, Sees("CinemaDialogPanel/Text")},
    });
    EXPECT_EQ(place(), before);
    // W is still down from the list before, so he walks as soon as the scene ends, without a new
    // act. LetGo and Hold only give an act, which is why LetGo is called with a second pair of
    // brackets where two things happen in one step. The conversation is then led on by clicks,
    // Space and Return in turn.
    Play({
        {"he has read it", Click("CinemaDialogPanel/Anywhere"), seesTheWorld},
        {"he can walk again", nullptr, [&] { return place() != before; }},
        {"he sees it once more", [&] { LetGo(Key::W)(), play(); }, Sees("CinemaCaptionPanel/Text")},
        {"and is led away in the middle", [&] { m_game.Tell("go 1003"); },
         [&] { return CurrentScene().id() == Meadow && seesTheWorld(); }},
        {"he talks with the innkeeper", [] { CallLuaMethodManager::OpenNPCFunc(Innkeeper, 0); }, hears("Welcome")},
        {"he asks", firstAnswer, hears("I keep the inn")},
        {"and asks himself", firstAnswer, hears("Have I been here")},
        {"she has an answer", Tap(Key::Space), hears("Everybody asks that")},
        {"he will wait", Tap(Key::Return), hears("Then I will wait")},
        {"they part", Tap(Key::Space), seesTheWorld},
    });
    // The test has set the speed to 6 and does not set it back, so the game must have done that
    // itself.
    EXPECT_EQ(engine::Clock::TimeScale(), 1);
    before = place();
    Play({
        {"the meadow hears him", Hold(Key::W), [&] { return place() != before; }},
        {"he climbs the hill", [&] { LetGo(Key::W)(), m_game.Tell("leap 22 25"); },
         [] { return Find(Mossback) != nullptr; }},
        {"its lord wakes up for everybody", nullptr,
         Pressing(Attack,
                  [=] {
                      // The banner and the bubble must be readable in the same check, not one
                      // after the other.
                      return reads("ScreenEffectPanel/Banner/Title", "The stones hum") &&
                             reads("BubblePanel/Bubble1/Box/Text", "Who walks on my moss?");
                  })},
    });
}

TEST_F(Journey, Fighter) {
    using engine::TouchPhase;
    const std::string stick = "MainWindowPanel/PRo_Rocker/move/bg",
                      skills = "MainWindowPanel/skillbar_panel/root/skill_root/",
                      roll = skills + "item_skill_roll/Button", question = "QuestionPanel/Window/Yes";
    // Places count from 0, so skill(3) is the fourth button and belongs to the key 4.
    const auto skill = [&](int place) { return skills + "ak_root/item_skill_" + std::to_string(place) + "/Button"; };
    // The picture over the button shows that the skill has been used and has to recover, so it
    // serves as proof that a press was accepted.
    const auto hasToWait = [](const std::string& path) { return Sees(path + "/cd_image"); };
    // Makes a whole gesture with finger 0 in one go. The stick is held by finger 1, so both can be
    // down at once.
    const auto pull = [](const std::string& path, engine::Vector2 way) {
        Hand::Finger(0, TouchPhase::Began, path);
        Hand::Finger(0, TouchPhase::Moved, path, way);
        Hand::Finger(0, TouchPhase::Ended, path, way);
    };
    constexpr int Thumb = 1;
    engine::Vector3 place;
    const auto here = [] { return EntityManager::GetInstance().userEntity()->position(); };
    // The place is taken by reference, since steps set it only later, but the distance by value,
    // because the parameter is gone when the condition is asked.
    const auto hasMoved = [&](float distance) {
        return [&, distance] { return engine::Length(here() - place) > distance; };
    };

    Play(IntoTheGarden);
    // The thumb goes down once and is lifted only several steps later. In between it moves back to
    // the middle of the stick, so the first strike and the first skill are made with two fingers
    // on the screen.
    Play({
        {"the guide shows him the stick", nullptr, Sees("GuidePanel/root/Tip")},
        {"one thumb leads him to the wolf",
         [&] {
             Hand::Finger(Thumb, TouchPhase::Began, stick);
             Hand::Finger(Thumb, TouchPhase::Moved, stick, {-40, 60});
         },
         [] { return DistanceTo(Wolf) < 3.5; }},
        {"and stays on the stick", [&] { Hand::Finger(Thumb, TouchPhase::Moved, stick); },
         [] {
             const auto tip = Hand::Find("GuidePanel/root/Tip/Text");
             return tip && tip->GetComponent<engine::Text>()->GetText().starts_with("Strike");
         }},
        {"the other thumb strikes", nullptr, Pressing(Attack, Sees("MainInterfacePanel/Target"), &Hand::Touch)},
        {"and uses a skill", nullptr, Pressing(skill(0), hasToWait(skill(0)), &Hand::Touch)},
        {"the first thumb rests", [&] { Hand::Finger(Thumb, TouchPhase::Ended, stick); },
         [] { return !Hand::Find("GuidePanel"); }},
        {"who thinks better of it lets go beside the button",
         [&] {
             // The finger is lifted well away from the button, which has to call the skill off, so
             // no recovery may show on it.
             pull(skill(1), {-150, 150});
         },
         [&] { return !hasToWait(skill(1))(); }},
        {"keys do the same as buttons", nullptr,
         [&] {
             // Digit0 + 4 is the key 4. It is pressed and let go within the condition, so each
             // check tries again until the skill is recovering.
             const Key fourth = Key(int(Key::Digit0) + 4);
             Hand::Press(fourth);
             Hand::Press(fourth, false);
             return hasToWait(skill(3))();
         }},
        {"he rolls back to where he came from",
         [&] {
             // The place is noted in the same act that starts the roll, so the distance of more
             // than 2 is measured from there.
             place = here();
             pull(roll, {0, -60});
         },
         hasMoved(2)},
        {"and needs a moment before he rolls again", nullptr, hasToWait(roll)},
        {"in the middle of the fight the connection breaks", [&] { m_game.Tell("close skill"); },
         Pressing(Attack, Sees(question), &Hand::Touch)},
        {"he connects again, and the wolf is still there", Click(question),
         [&] { return m_game.Count("enter") == 2 && IsAlive(Wolf); }},
        {"he is as well as the server says", nullptr,
         [&] {
             // The user can be missing for a while after the new connection. His life on the
             // screen's side must equal the game's own record, so a value kept from before the
             // break would be noticed.
             const UserEntity* const user = EntityManager::GetInstance().userEntity();
             return user && user->propertyModule().GetCurrentHp() == m_game.Players().progress(0).life();
         }},
        {"he finds his target again", nullptr, Pressing(Attack, Sees("MainInterfacePanel/Target"), &Hand::Touch)},
        {"and has his skills", nullptr, Pressing(skill(2), hasToWait(skill(2)), &Hand::Touch)},
        {"the wolf falls", nullptr,
         Pressing(
             Attack, [] { return !IsAlive(Wolf); }, &Hand::Touch)},
        {"he walks on", [&] { place = here(), Hold(Key::W)(); }, hasMoved(0.5f)},
    });
    // After reconnecting, bodies left over from the first connection would share an id with the
    // new ones or belong to no entity.
    EXPECT_TRUE(EachStandsOnce());
}
