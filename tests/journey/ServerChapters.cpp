/*
 * Plays whole stretches of the game in which a server decides what comes next: purchases, letters,
 * lost connections, a new release, an unknown scene and packages that must be downloaded. The
 * steps command the game server through m_game.Tell and make the web servers fail through their
 * faults, then wait for what the client shows, logs or reports back. Each test has a fixture of
 * its own, with new servers and a new folder, but within a test the steps build on each other and
 * can't be reordered freely.
 */
#include "Journey.h"
#include "client/characters/actors/CharacterInstance.h"
#include "client/core/neighbours/LoadingServices.h"
#include "client/entities/kinds/PetEntity.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/platform/media/VideoMgr.h"
#include "client/ui/framework/panels/PanelCoreManager.h"
#include "client/ui/framework/widgets/text/RivexRichText.h"
#include "client/ui/game/scenes/OmbrinUISceneManager.h"
#include "client/ui/game/scenes/UISceneBg.h"
#include "engine/audio/Microphone.h"
#include "engine/device/Device.h"
#include "engine/files/File.h"
#include "engine/object/ObjectWorld.h"
#include "engine/render/Light.h"
#include "engine/scenes/Scenes.h"
#include "engine/skin/SkinnedRenderer.h"
#include "engine/ui/Text.h"
#include "engine/web/Web.h"
#include "tests/support/Browser.h"

// The chapters in which the servers have their say: what they sell, take away, and hand out.

using namespace Ombrin;

namespace {

// Has said enough before the next frame.
struct FastTalker : engine::Microphone {
    // The same block comes back at each read, whatever time has passed, so no real microphone is
    // needed.
    engine::Samples Read() override { return engine::Samples(20'000, 9000); }
};

// True once there is one.
bool ClicksLink(std::string_view start) {
    for (const auto& text : engine::Object::FindComponents<RivexRichText>()) {
        for (const auto& [name, boxes] : text->Hrefs()) {
            // A link without boxes has no place to click, and front() needs at least one.
            if (!name.starts_with(start) || boxes.empty())
                continue;
            // One box is enough, also for a link that has several.
            Hand::ClickAt(Hand::PlaceOf(text->GetObject(), boxes.front().Centre()));
            return true;
        }
    }
    // Nothing to click yet; as part of a condition it is asked again after the next frame.
    return false;
}

}

// The purse tells the story: 100 ingots, 160 after the pouch, still 160 after the refused bill,
// and 120 after the silk. So the pouch brings 60 and the silk costs 40, and a change of either
// price in the content changes the later sums too.
TEST_F(Journey, Customer) {
    const std::string purse = "ShopPanel/Window/Purse", question = "QuestionPanel/Window/Yes",
                      speak = "ChatPanel/Window/Speak", buy = "ShopPanel/Window/Goods/Row(Clone)/Buy",
                      answer = "ConversationPanel/Answers/Answer(Clone)";
    constexpr std::int32_t Merchant = 2003;
    // A widget that is missing or has no text counts as not yet, so the step goes on waiting. The
    // text may stand anywhere in the label.
    const auto reads = [](std::string path, std::string text) {
        return [path = std::move(path), text = std::move(text)] {
            const engine::Ref<engine::Object> widget = Hand::Find(path);
            const auto shown = widget ? widget->GetComponent<engine::Text>() : nullptr;
            return shown && shown->GetText().find(text) != std::string::npos;
        };
    };
    // Also true of a widget that never was there, so it says something only after a step that has
    // seen it.
    const auto isGone = [](std::string path) { return [path = std::move(path)] { return !Hand::Find(path); }; };
    const Browser browser(m_folder.Path());
    // Kept outside the steps, because one act starts the call and the condition after it asks for
    // the result again and again.
    engine::WebCall chat;
    Play(IntoTheGarden);
    Play({
        {"the shop", Click("OperationActivityPanel/Doors/Shop"), reads(purse, "100 ingots")},
        {"he buys a pouch of ingots", Click(buy), reads(purse, "160 ingots")},
        {"the shop refuses him",
         [&] {
             // Added only now, so that the first purchase goes through.
             m_web.Updates().faults.Add({"/charge_new_bill", 1, {.body = R"({"return_code": 5, "charge_id": 1})"}});
             // Click only makes the function; the second parentheses run it.
             Click(buy)();
         },
         Sees(question)},
        {"he hears it, and pays nothing", Click(question), reads(purse, "160 ingots")},
        {"he asks for help",
         [&] {
             // Must be set before the click that opens the address.
             engine::Device::Set("addressOpener", browser.Program());
             Click("ShopPanel/Window/Help")();
         },
         [&] { return !browser.Opened().empty(); }},
        {"the operator's people know him", [&] { chat = engine::Web::Start({.address = browser.Opened()}); },
         [&] { return chat.Result().body.starts_with("Hello "); }},
        {"he leaves", Click("ShopPanel/Window/Close"), isGone("ShopPanel")},
        {"the merchant praises his silk", [] { CallLuaMethodManager::OpenNPCFunc(Merchant, 0); }, Sees(answer)},
        {"he looks at it", Click(answer), reads("ShopPanel/Window/Title", "Silk")},
        {"and buys it for ingots", Click(buy), reads(purse, "120 ingots")},
        {"that was enough", Click("ShopPanel/Window/Close"), isGone("ShopPanel")},
        {"he takes a picture", Click("OperationActivityPanel/Doors/Picture"), Sees("PicturePanel/Window/Picture")},
        {"and keeps it", Click("PicturePanel/Window/Keep"),
         [] { return !engine::ListFiles(engine::Folders::Persistent() + "/album").empty(); }},
        {"he looks at himself", Click("MainInterfacePanel/Player"), Sees("RolePanel")},
        {"his face is in the next one", Click("RolePanel/Window/Portrait/New"),
         reads("PicturePanel/Window/Keep/Text", "My portrait")},
        {"it becomes his portrait", Click("PicturePanel/Window/Keep"),
         [] {
             const auto face = Hand::Find("MainInterfacePanel/Player/Portrait/Face");
             // The widget alone isn't enough; the portrait must have brought its texture.
             return face && face->GetComponent<engine::RawImage>()->GetTexture();
         }},
    });
    // In place before the first step that speaks.
    engine::Microphone::Use([](int) { return std::make_unique<FastTalker>(); });
    // Speaking takes a finger that goes down in one step and up in a later one. The counter
    // between them falls only while the sign of speaking is seen, so the step ends at the third
    // such look. The voice link is clicked again at each look until the log tells of it, since the
    // click stands before the question to the log.
    Play({
        {"he talks to the others", Click("MainInterfacePanel/Menu/Chat"), Sees(speak)},
        {"and speaks for some frames", [&] { Hand::Finger(0, engine::TouchPhase::Began, speak); },
         [frames = 3]() mutable { return Sees("ChatPanel/Window/Speaking")() && --frames == 0; }},
        {"he lets go", [&] { Hand::Finger(0, engine::TouchPhase::Ended, speak); }, isGone("ChatPanel/Window/Speaking")},
        {"he hears what he has said", nullptr, [&] { return ClicksLink("voice:") && m_log.Contains("正在下载"); }},
        {"he joins those who talk", Click("ChatPanel/Window/Room"), [&] { return m_log.Contains("EnterRoom 0"); }},
        {"and leaves them", Click("ChatPanel/Window/Room"), reads("ChatPanel/Window/Room/Text", "Listen in")},
        {"he reads what he has said", Click("ChatPanel/Window/Close"),
         reads("MainInterfacePanel/Chat/View/Lines", "See you at the pavilion")},
    });
}

// One role goes through a restart, a change of servers and several lost connections; what it had
// must still be there each time.
TEST_F(Journey, Returner) {
    // Compares the whole label, so one gift more or less fails. The same words are expected before
    // and after the restart, which shows that the gifts weren't just held by the client.
    const auto carries = [](std::string text) {
        return [text = std::move(text)] {
            const auto space = Hand::Find("BagPanel/Window/Space");
            return space && space->GetComponent<engine::Text>()->GetText() == text;
        };
    };
    const auto opensHisBag = Click("MainInterfacePanel/Menu/Bag");
    // Reads the player's entity without a check, so it belongs in steps where he is in the game.
    const auto isRiding = [] { return EntityManager::GetInstance().userEntity()->isRealRiding(); };
    Play(IntoTheGarden);
    Play({
        {"there are letters for him", Click("MainInterfacePanel/Menu/Mail"), Sees("MailPanel/Window/TakeAll")},
        {"with gifts", Click("MailPanel/Window/TakeAll"), Sees("MailPanel/Window/Count")},
        {"he closes them", Tap(engine::Key::Escape), [] { return !Hand::Find("MailPanel"); }},
        {"and looks at the gifts", opensHisBag, carries("5 of 500 places")},
        {"he rides", [&] { m_game.Tell("ride 1"); }, isRiding},
    });
    // Only the client starts anew. The game server keeps the role, so the way in is now
    // IntoTheGame, and he must still be riding.
    End();
    Begin();
    Play(IntoTheGame);
    Play({
        {"he still sits on his deer", nullptr, isRiding},
        {"and has the gifts", opensHisBag, carries("5 of 500 places")},
        {"and walks on", Tap(engine::Key::Escape), [] { return !Hand::Find("BagPanel"); }},
    });
    // Taken before the switch, because IsInGame is still true from before and would pass at once.
    // Only a higher count shows that he has entered again; the player count of 1 shows that he
    // isn't there twice.
    int entries = m_game.Count("enter");
    Play({
        {"another server takes over", [&] { m_game.Tell("switch"); },
         [&] { return m_game.Count("enter") > entries && IsInGame() && m_game.PlayerCount() == 1; }},
        {"the connection is lost", [&] { m_game.Tell("close heartbeat"); }, Sees("QuestionPanel/Window/Yes")},
        {"he logs in again", Click("QuestionPanel/Window/No"), Sees("LoginPanel/Form/Enter")},
    });
    // The same client goes on here, without a restart, from the login that his "No" has led to.
    Play(IntoTheGame);
    // Counted anew, as logging in has added an entry that would otherwise fulfil the next step.
    entries = m_game.Count("enter");
    Play({
        {"the connection breaks while he looks at something else",
         [&] {
             // No frame is stepped between these three, so the loss falls wholly into the time
             // without focus. He must then get back in without answering a question.
             engine::ObjectWorld::TellFocus(false);
             m_game.Tell("close heartbeat");
             engine::ObjectWorld::TellFocus(true);
         },
         [&] { return m_game.Count("enter") > entries && Hand::CanReach("MainInterfacePanel/Menu/Bag"); }},
        {"he thinks of leaving", Tap(engine::Key::Escape), Sees("QuestionPanel/Window/Yes")},
        {"he leaves", Click("QuestionPanel/Window/Yes"), Sees("LoginPanel/Form/Enter")},
        {"the server refuses him", [&] { m_game.Tell("refuse join -5"), Click("LoginPanel/Form/Enter")(); },
         Sees("SelectPlayerPanel/Window/Enter")},
        {"he hears why", Click("SelectPlayerPanel/Window/Enter"),
         [&] { return m_log.Contains("The server refuses: -5."); }},
    });
}

// A version is released while he plays.
TEST_F(Journey, Updater) {
    // Only the beginning is compared, as a version number follows it. The lambda keeps bare
    // pointers, so pass literals.
    const auto reads = [](const char* text, const char* place = "LoginPanel/Version") {
        return [text, place] {
            const auto label = Hand::Find(place);
            return label && label->GetComponent<engine::Text>()->GetText().starts_with(text);
        };
    };
    const auto isFilmOn = [] { return VideoMgr::instance()->GetVideoPlayStatus(); };
    // Clicks at once, without the wait of Journey::Click, so that both taps fall into the same
    // act.
    const auto tap = [] { Hand::Click("Skip"); };
    Play({
        {"the login", nullptr, reads("Version")},
        {"a film of the lake", Click("LoginPanel/Film"), isFilmOn},
        {"he skips it with two taps", [&] { tap(), tap(); }, [&] { return !isFilmOn() && reads("Version")(); }},
    });
    Play(IntoTheGarden);
    // Comes once he is in the game, so the client already runs with the old script. The label is a
    // good witness: the sources say "Version", and "Edition" stands only in the published script.
    Publish("/Panels/LoginPanel.lua", "Version %s", "Edition %s");
    Play({
        {"the connection is lost", [&] { m_game.Tell("close heartbeat"); }, Sees("QuestionPanel/Window/Yes")},
        {"he had better start anew", Click("QuestionPanel/Window/Yes"),
         reads("There is a new version", "QuestionPanel/Window/Text")},
    });
    // The restart keeps the scratch folder and the web servers with their newer release, so the
    // new client must show the changed label.
    End();
    Begin();
    Play({{"the new login", nullptr, reads("Edition")}});
}

// The operator opens a place while he plays.
TEST_F(Journey, Veteran) {
    // The login's button may be there while the game's menu still lies over it, so both are asked.
    const auto isAtLogin = [] { return Sees("LoginPanel/Form/Enter")() && !Hand::Find("MainInterfacePanel/Menu"); };
    const auto hearsOfIt = Sees("QuestionPanel/Window/Yes");
    Play(IntoTheGarden);
    // The server leaves the role in the new scene, which the client's packages don't know.
    // Choosing the role again therefore ends at the same question, and both ways back must pass
    // the same check of the login.
    Play({
        {"he is sent where his game knows nothing", [this] { m_game.Tell("go " + std::to_string(NewScene)); },
         hearsOfIt},
        {"the login", Click("QuestionPanel/Window/Yes"), isAtLogin},
        {"his role", Click("LoginPanel/Form/Enter"), Sees("SelectPlayerPanel/Window/Enter")},
        {"it still stands there", Click("SelectPlayerPanel/Window/Enter"), hearsOfIt},
        {"nothing of the game lies over the login", Click("QuestionPanel/Window/Yes"), isAtLogin},
    });
}

// A scene that he enters comes at once, all figures once downloads cost nothing.
TEST_F(Journey, Downloader) {
    // The fixture has already begun a client with the full installation; it must be down while the
    // packages are exchanged.
    End();
    InstallOnly([](const std::string& package) {
        // Leaves out the grotto and the packages of the figures, so that the client has to
        // download them.
        return package != "scenes/grotto.bundle" && !package.starts_with("prefab/character/prefab/");
    });
    const auto hasFigure = [](const BaseEntity* entity) {
        // The order matters: a missing entity ends it first, and the actor is asked for only when
        // the display is ready.
        return entity && entity->entityDisplay().isReady() && entity->entityDisplay().ActorInstance()->actorObj();
    };
    // Asked for at each call and not kept, since the steps change scenes in between.
    const auto user = [] { return EntityManager::GetInstance().userEntity(); };
    const auto join = [](engine::Reachability network) { engine::Device::Set("network", static_cast<int>(network)); };
    const auto areWingsThere = [] {
        const auto stage = OmbrinUISceneManager::GetInstance().Current<UISceneBg>();
        const auto player = stage ? stage->GetEntityObj() : nullptr;
        // Without a stage or a player the list is empty, and the answer is no.
        const auto parts = player ? player->GetObject().GetComponentsInChildren<Common::CharacterInstance>()
                                  : std::vector<engine::Ref<Common::CharacterInstance>>();
        // The search in the children finds the player's own instance too, so it is left out. Any
        // other one with an object counts as the wings.
        return std::any_of(parts.begin(), parts.end(),
                           [&](const auto& part) { return part != player && part->actorObj(); });
    };
    const auto standsInTheLight = [] {
        const auto stage = OmbrinUISceneManager::GetInstance().Current<UISceneBg>();
        const auto player = stage ? stage->GetEntityObj() : nullptr;
        const auto body = player ? player->GetObject().GetComponentInChildren<engine::SkinnedRenderer>() : nullptr;
        // A body that no light's layers include would stand in the dark, even though it is there.
        return body &&
               std::ranges::any_of(stage->GetObject().GetComponentsInChildren<engine::Light>(),
                                   [&](const auto& light) { return light->layers.Has(body->GetObject().Layer()); });
    };
    Begin();
    // After Begin, which sets the local network itself and would undo this.
    join(engine::Reachability::Mobile);
    // The way in is written out here, without the wait for the player's finished figure that ends
    // IntoTheGarden. On the mobile network the wolf is there as an entity, but must have no figure
    // yet.
    Play({
        {"the login", nullptr, Sees("LoginPanel/Form/Enter")},
        {"the channel knows him", Click("LoginPanel/Form/Enter"), Sees("CreatePlayerPanel/Window/Create")},
        {"a role is made", Click("CreatePlayerPanel/Window/Create"), IsInGame},
        {"he has seen enough", Click("CinemaPanel/Skip"), Sees("MainInterfacePanel/Menu/Bag")},
        {"nobody is seen yet", nullptr, [=] { return Find(Wolf) && !hasFigure(Find(Wolf)); }},
        {"the grotto can't be had",
         [this] {
             // Both sources must fail, or the client could fetch the grotto from the other one.
             for (const std::string source : {"/resources", "/standby"})
                 m_web.Updates().faults.Add(
                     {.path = source + "/DataAndroid/scenes/grotto.bundle", .answer = {.status = 503}});
             m_game.Tell("go 1004");
         },
         [=, this] { return m_game.Count("stay") > 0 && Find(Wolf) && user()->enableAutoTaskTrack(); }},
        {"he waits for the grotto",
         [this] {
             // The faults go first, then the same command is given again and must succeed this
             // time.
             m_web.Updates().faults.Mend();
             m_game.Tell("go 1004");
         },
         [] { return engine::Scenes::Current() == "grotto" && EntityManager::GetInstance().userEntity(); }},
        {"and comes back", [this] { m_game.Tell("go 1001"); },
         [] { return engine::Scenes::Current() == "garden" && Find(Wolf) && !LoadingServices::Get().IsLoading(); }},
        {"a stage opens", [] { PanelCoreManager::GetInstance().ShowUIPanel("CompanionsPanel", true); },
         [] {
             // The stage alone isn't enough: the next step dresses the player who stands on it.
             const auto stage = OmbrinUISceneManager::GetInstance().Current<UISceneBg>();
             return stage && stage->GetEntityObj();
         }},
        {"somebody there gets his wings",
         [=] {
             // The wings are asked for while the network is still mobile, and the better network
             // comes after. So this also covers a figure that was wanted before the change, and
             // the later steps rely on this network too.
             OmbrinUISceneManager::GetInstance().ShowPlayerWithWingModel(4001, 1, 1, 0, 1, true, 0);
             join(engine::Reachability::LocalNetwork);
         },
         areWingsThere},
        {"and new clothes", [] { OmbrinUISceneManager::GetInstance().ShowFashionModel(4001, 1, 1); }, standsInTheLight},
        {"the wolf and his own pet take shape", Click("CompanionsPanel/Close"),
         [=] { return hasFigure(Find(Wolf)) && hasFigure(EntityManager::GetInstance().userPetEntity()); }},
        {"a mount is brought", [this] { m_game.Tell("ride 1"); }, [=] { return user()->isRealRiding(); }},
        {"a scene that is broken leads to the login",
         [this] {
             // InstallOnly has put a folder in place of the link. Through the link this path would
             // lead to the build's own package.
             engine::ReplaceFile(m_folder / "packaged/DataAndroid/scenes/court.bundle", "");
             m_game.Tell("go 1002");
         },
         [] { return Sees("QuestionPanel/Window/Yes")() && Sees("LoginPanel/Form/Enter")(); }},
    });
}
