/*
 * Checks three stages that panels open for themselves: one with a war soul and its lights, one for
 * a couple and one with several numbered places. Each test describes the nodes of its scene as
 * JSON, opens it through the fixture and gets the stage component back. It then shows figures
 * through the stage or the scene manager and counts what hangs under the named nodes. Time is
 * moved on by hand, so delayed changes can be checked just before and just after they are due.
 */
#include "client/ui/game/scenes/UIMarrySceneBg.h"
#include "client/ui/game/scenes/UISceneBg.h"
#include "client/ui/game/scenes/UIZhanhunScene.h"
#include "engine/base/Format.h"
#include "schema/config/ui_scene.pb.h"
#include "schema/config/zhanhun.pb.h"
#include "tests/support/stages/StageWorld.h"

namespace Ombrin {

using engine::Ref;
using testing::ElementsAre;

class OtherStagesTest : public testing::Test {
protected:
    // A scene of its own for the panel.
    template <class T>
    Ref<T> Open(const std::string& component, const std::string& members) {
        // The scene must be written before the panel asks for it. Open and Ready come from the
        // panel's side and Load brings in the scene, after which it is the current one. Tests
        // check the result before they use it.
        m_world.WriteScene("stage", component, members);
        m_world.Start();
        m_world.Open("Panel", "stage");
        m_world.Ready("Panel", "stage");
        m_world.Load();
        return m_world.scenes.Current<T>();
    }

    StageWorld m_world;
};

TEST_F(OtherStagesTest, AWarSoulAndItsLightsChangeOneAfterTheOther) {
    m_world.SetConfig<Common::Config::CfgZhanhunConfig>(
        "zhanhun_config",
        "client_info { pin_upgrade_time: 1 upgrade_show_npc_time: 0.5 upgrade_remove_effect_time: 1 }");
    // Builds four children, pin_effect_0 to pin_effect_3, with a comma before each but the first,
    // so that they fit into the JSON array below.
    std::string pins;
    for (int pin = 0; pin < 4; ++pin)
        pins += engine::Format(R"({1}{"name": "pin_effect_{0}"})", pin, pin > 0 ? "," : "");
    const Ref<UIZhanhunScene> stage =
        Open<UIZhanhunScene>("Ombrin.UIZhanhunScene", R"({"name": "instance"}, {"name": "upgrade_effect"},
            {"name": "pin_root", "children": [{"name": "anim", "children": [)" +
                                                          pins + "]}]}");
    ASSERT_TRUE(stage);
    // Gives the indices of the active pins, in the order of the children.
    const auto lit = [&] {
        std::vector<int> shown;
        const Ref<engine::Transform> root = stage->GetTransform().Find("pin_root/anim");
        for (int pin = 0; pin < root->ChildCount(); ++pin) {
            if (root->Child(pin).GetObject().IsActive())
                shown.push_back(pin);
        }
        return shown;
    };
    const auto souls = [&] { return stage->GetTransform().Find("instance")->ChildCount(); };

    // The number is a count and not an index: 3 lights pins 0, 1 and 2.
    stage->ShowPinEffect(3, "glow");
    EXPECT_THAT(lit(), ElementsAre(0, 1, 2));
    stage->PlayPinUpgradeEffect(5, "flash", "glow");
    EXPECT_THAT(lit(), ElementsAre(0, 1, 2)) << "there is no fifth one";
    engine::PointerEvent click;
    const engine::Transform& pin = stage->GetTransform().Find("pin_root/anim")->Child(1);
    EXPECT_TRUE(engine::Execute<&engine::PointerClickHandler::OnPointerClick>(pin.GetObject(), click));
    EXPECT_TRUE(m_world.lua().Heard("CallMethodFromCS.PushClientEvent(2009, true, 0, {})"));

    // The lights go out at once. The soul is due after 0.5 seconds: none after four steps of 0.1,
    // one after six. The light comes back after 1 second and is seen at 1.1, when five more steps
    // have passed.
    stage->PlayUpgradeEffect("storm", EntityWorld::Wolf, 0, "glow", "flash");
    EXPECT_THAT(lit(), ElementsAre());
    PackageWorld::Step(4, 0.1);
    EXPECT_EQ(souls(), 0);
    PackageWorld::Step(2, 0.1);
    EXPECT_EQ(souls(), 1);
    EXPECT_THAT(lit(), ElementsAre());
    PackageWorld::Step(5, 0.1);
    EXPECT_THAT(lit(), ElementsAre(0));

    stage->PlayUpgradeEffect("storm", EntityWorld::Wolf, 0, "glow", "flash");
    m_world.Close("Panel");
    // Two seconds are longer than both delays, so a timer that survived the closing would show
    // itself here.
    PackageWorld::Step(20, 0.1);
    EXPECT_EQ(souls(), 0) << "nothing goes on behind a closed panel";
    EXPECT_THAT(lit(), ElementsAre());
}

TEST_F(OtherStagesTest, ThePlayerMarriesSomebodyOrACreature) {
    m_world.AnnouncePlayer();
    const Ref<UIMarrySceneBg> stage =
        Open<UIMarrySceneBg>("Ombrin.UIMarrySceneBg", R"({"name": "instance1"}, {"name": "instance2"})");
    ASSERT_TRUE(stage);
    // The step of loading comes first, so that the counts are taken after the change has gone
    // through. The pair holds the first place and then the second.
    const auto couple = [&] {
        m_world.Load(1);
        return std::pair(stage->GetTransform().Find("instance1")->ChildCount(),
                         stage->GetTransform().Find("instance2")->ChildCount());
    };
    m_world.scenes.ShowMarryModel(1, 5, 1, 11, 0, 0);
    EXPECT_EQ(couple(), std::pair(1, 1));
    m_world.scenes.ShowMarryModel(0, 0, 0, 0, 0, EntityWorld::Wolf);
    EXPECT_EQ(couple(), std::pair(1, 1));
    // No creature has the id 99: the second place is emptied, and the player keeps his own.
    m_world.scenes.ShowMarryModel(0, 0, 0, 0, 0, 99);
    EXPECT_EQ(couple(), std::pair(1, 0));
    m_world.Close("Panel");
    EXPECT_EQ(couple(), std::pair(0, 0));
}

TEST_F(OtherStagesTest, SeveralStandEachInAPlaceOfHisOwn) {
    const Ref<UIMultipleSceneBg> stage =
        Open<UIMultipleSceneBg>("Ombrin.UIMultipleSceneBg",
                                R"({"name": "left", "children": [{"name": "instance_a"}]}, {"name": "instance_b"})");
    ASSERT_TRUE(stage);
    // Place 0 is found although it lies deeper in the tree. Place 2 has no node, so the call for
    // it leaves nothing behind.
    for (const int place : {0, 1, 2})
        m_world.scenes.ShowMultipModel(5, 1, 10, 0, place);
    const Ref<Common::ActorInstance> first = stage->GetEntityObj(0), second = stage->GetEntityObj(1);
    ASSERT_TRUE(first && second);
    EXPECT_EQ(first->GetTransform().Parent()->GetObject().Name(), "instance_a");
    EXPECT_FALSE(stage->GetEntityObj(2));
    // Another figure for place 1 replaces the one there. The old reference turns false once its
    // object is gone, while the figure in place 0 is untouched.
    m_world.scenes.ShowMultipModel(5, 1, 11, 0, 1);
    m_world.Load(1);
    EXPECT_TRUE(first);
    EXPECT_FALSE(second);

    m_world.AddSheet<Common::Config::CfgUISceneCameraSheet>(R"(id: 5000 list {
        multiple { instancepos: "[0,0,9]" } multiple { index: 1 instancepos: "[7,0,0]" } })");
    // The record has a position for another place as well, but showing a figure in place 1 moves
    // instance_b alone. instance_a stays at the origin and not at (0, 0, 9).
    m_world.scenes.ShowCreatureModel(1, EntityWorld::Wolf, 22);
    ASSERT_TRUE(stage->GetEntityObj(1));
    EXPECT_EQ(stage->GetTransform().Find("instance_b")->LocalPosition(), engine::Vector3(7, 0, 0));
    EXPECT_EQ(stage->GetTransform().Find("left/instance_a")->LocalPosition(), engine::Vector3(0));
}

}
