/*
 * Checks what a touch or a click in the middle of the screen means to UserController: a place to
 * walk to, a character, or nothing. The fixture puts stone, character and ground below a camera
 * that looks straight down, so one screen point meets whichever of them is left. The walking test
 * reads the place that touchMoveHandler puts into wanted, and the click test reads the ids
 * gathered in entities.touched. Input is fed before the frame that is to see it.
 */
#include <gmock/gmock.h>

#include "client/characters/actors/CharacterInstance.h"
#include "client/world/input/CustomManager.h"
#include "client/world/input/UserController.h"
#include "engine/graphics/Graphics.h"
#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "tests/support/world/WorldFixture.h"

namespace Ombrin {

using engine::Object;
using engine::Ref;
using engine::Vector3;

// A player without a mouse looks down on the ground. There are no keys either.
class TapTest : public WorldFixture {
protected:
    TapTest() {
        engine::AddPhysicsTypes();
        engine::Layers::SetNames({{"Default", 0}, {"Terrain", 13}, {"NPC", 9}});
        engine::Screen::SetSize(1280, 720);
        Make(R"({"children":[{"name":"eye","tag":"MainCamera","position":[0,10,0],"rotation":[90,0,0],
                              "components":[{"type":"engine.Camera"}]},
            {"name":"ground","layer":"Terrain","components":[{"type":"engine.BoxCollider","fields":{"size":[50,0.02,50]}}]},
            {"name":"stone","position":[0,4,0],"components":[{"type":"engine.SphereCollider"}]},
            {"name":"passer-by","layer":"NPC","position":[0,4,0],"components":[
                {"type":"engine.SphereCollider","fields":{"trigger":true}}]}]})");
        stone = Object::Find("stone");
        passerBy = Object::Find("passer-by");
        // The trigger shares the stone's place, 6 below the eye, and the tests know it by the id
        // 7.
        passerBy->AddComponent<Common::CharacterInstance>()->m_EntityID = 7;
        player.touchMoveHandler = engine::Delegate<void(Vector3)>([this](Vector3 place) { wanted = place; });
    }
    // Where he is sent by a touch of the middle.
    std::optional<Vector3> Tap() {
        // A place kept from an earlier tap would pass for an answer to this one.
        wanted.reset();
        // Each phase gets a frame of its own, so the finger is down for one frame before it is
        // lifted.
        for (const auto phase : {engine::TouchPhase::Began, engine::TouchPhase::Ended}) {
            engine::Input::Feed(engine::TouchChange{0, phase, {640, 360}});
            FigureWorld::Frame(0.05);
        }
        return wanted;
    }

    UserController player;
    Ref<Object> stone, passerBy;
    std::optional<Vector3> wanted;
};

TEST_F(TapTest, AFingerSendsHimOverFreeGround) {
    EXPECT_FALSE(Tap());
    stone->DestroyNow();
    EXPECT_FALSE(Tap()) << "he means the other one";
    entities.byId[7].isDead = true;
    const std::optional<Vector3> place = Tap();
    ASSERT_TRUE(place);
    // The ground box is 0.02 thick around height 0, so its upper side lies at 0.01.
    EXPECT_LT(engine::Distance(*place, {0, 0.01f, 0}), 0.01f);

    CustomManager::GetInstance().Rest(true);
    EXPECT_FALSE(Tap());
    CustomManager::GetInstance().Rest(false);
    player.SetActive(false);
    EXPECT_FALSE(Tap());
    player.SetActive(true);
    EXPECT_TRUE(Tap());
}

TEST_F(TapTest, AClickOnAButtonMeansNobodyBehindItHoweverLongTheFrame) {
    engine::AddInterfaceTypes();
    Object::Create("Events")->AddComponent<engine::EventSystem>();
    const auto canvas = Object::CreateWith<engine::RectTransform>("Canvas")->AddComponent<engine::Canvas>();
    canvas->AddComponent<engine::CanvasRaycaster>();
    const Ref<Object> stay = Object::CreateWith<engine::RectTransform>("Stay", &canvas->GetTransform());
    stay->AddComponent<engine::Image>();
    stay->AddComponent<engine::Button>()->clicked.Add(engine::Delegate<void()>([&] { stay->SetActive(false); }));
    FigureWorld::Frame();
    const auto click = [&] {
        engine::Input::Feed(engine::MouseMove{{640, 360}});
        engine::Input::Feed(engine::MouseButton{0, true});
        engine::Input::Feed(engine::MouseButton{0, false});
        // Press and release fall into one frame, and the button hides itself before the player is
        // updated. The click must still count as the button's.
        FigureWorld::Frame(0.5);
        player.Update();
        // Emptying the list lets the next click report only what it touched itself.
        return std::exchange(entities.touched, {});
    };
    EXPECT_THAT(click(), testing::IsEmpty());
    EXPECT_FALSE(stay->IsActive());
    EXPECT_THAT(click(), testing::ElementsAre(7));
}

}
