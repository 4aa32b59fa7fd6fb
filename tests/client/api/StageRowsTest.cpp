#include "client/api/ClientApi.h"
#include "client/entities/modules/CompanionEffects.h"
#include "client/entities/modules/MagicWeaponModule.h"
#include "client/entities/modules/MountModule.h"
#include "client/entities/modules/WingModule.h"
#include "client/ui/game/figures/ModelRotate.h"
#include "client/ui/game/scenes/UIWardrobeSceneBg.h"
#include "client/ui/game/scenes/UIZhanhunScene.h"
#include "tests/support/stages/StageWorld.h"

namespace Ombrin {

using engine::Vector3;

class StageRowsTest : public testing::Test {
protected:
    StageRowsTest() {
        AddClientToScripts(m_scripts);
        m_scripts.Run({"Call = Voltis.CallCorvaneFromLua"}, "=test");
        m_world.AnnouncePlayer();
    }
    template <class R = void>
    R Run(const std::string& call) {
        return m_scripts.Run<R>({call}, "=test");
    }
    template <class T>
    T& Open(const std::string& scene) {
        m_world.Open("Panel", scene);
        m_world.Ready("Panel", scene);
        m_world.Load();
        return *m_world.scenes.Current<T>();
    }

    StageWorld m_world;
    LuaState m_scripts;
};

TEST_F(StageRowsTest, ScriptsDressACopyOfThePlayer) {
    Run("Call.CreateWardrobePlayerEntity(5, 10, 0, 0, 0, 0) Call.OnWardrobeWingChange(1)"); // nowhere
    const UIWardrobeSceneBg& wardrobe = Open<UIWardrobeSceneBg>("wardrobe");
    Run("Call.InitDardrobeScene(false) Call.CreateWardrobePlayerEntity(5, 10, 1, 2, 3, 4)");
    ASSERT_TRUE(wardrobe.Copy());
    WardrobePlayerEntity& copy = *wardrobe.Copy();
    EXPECT_EQ(copy.wingModule()->WingId(), 1);
    EXPECT_EQ(copy.huoyueduModule()->huoyueduID(), 3);
    EXPECT_EQ(copy.jianpoModule()->jianpoID(), 4);
    m_world.Pass(0.3);

    const auto body = [&]() -> Common::ActorInstance& { return *copy.entityDisplay().ActorInstance(); };
    const Vector3 stand = copy.position();
    const struct {
        const char* call;
        std::function<bool()> isSeen;
    } cases[] = {
        {"OnWardrobeShenbingChange(6)", [&] { return copy.GodWeaponId() == 6; }},
        {"OnWardrobeFashionChange(11)", [&] { return copy.playerFashionShow().show_data(1).id() == 11; }},
        {"OnWardrobeWingChange(0)", [&] { return copy.wingModule()->WingId() == 0; }},
        {"OnWardrobeQihaiChange(7)", [&] { return copy.huoyueduModule()->huoyueduID() == 7; }},
        {"OnWardrobeJianpoChange(8)", [&] { return copy.jianpoModule()->jianpoID() == 8; }},
        {"SetWardrobePlayerScale(2)", [&] { return body().GetTransform().LocalScale() == Vector3(2); }},
        {"SetWardrobePlayerOffset(0, 1, 2)",
         [&] { return engine::Distance(body().GetTransform().Position(), stand + Vector3(0, 1, 2)) < 0.001f; }},
        {"SetWardrobePlayerForward(0, 90, 0)",
         [&] {
             return engine::Distance(body().GetTransform().Forward(), {1, 0, 0}) < 0.001f;
         }},
        {"OnWardrobeSetPlayerRotate(0, 1, 0, 0.5, 2)", [&] { return bool(body().GetComponent<ModelRotate>()); }},
        {"OnWardrobeFlyStateChange(1, false, false)", [&] { return copy.isFlying(); }},
        {"OnWardrobeFlyStateChange(0, false, false)", [&] { return !copy.isFlying(); }},
        {"OnWardrobeMountChange(1, true)", [&] { return copy.isRiding(); }},
        {"OnWardrobeMountChange(0, true)", [&] { return !copy.isRiding(); }},
        {"SetWardrobePlayerActive(false)", [&] { return !body().GetObject().IsActive(); }},
        {"CreateWardrobePetInstance(3, 0)", [&] { return bool(wardrobe.Pet()); }},
        {"OnWardrobeSetPetRotate(0, 1, 0, 0.5, 2)", [&] { return bool(wardrobe.Pet()->GetComponent<ModelRotate>()); }},
        {"SetWardrobePetActive(false)", [&] { return !wardrobe.Pet()->GetObject().IsActive(); }},
        {"ReleaseWardrobePetInstance()", [&] { return !wardrobe.Pet(); }},
        {"ReleaseWardrobePlayerEntity()", [&] { return !wardrobe.Copy(); }},
        {"CreateWardrobePlayerEntityByOcc(5, 10, 0, 0, 0, 0, 1, 0)", [&] { return wardrobe.Copy() != nullptr; }},
    };
    for (const auto& [call, isSeen] : cases) {
        Run(std::string("Call.") + call);
        EXPECT_TRUE(isSeen()) << call;
        m_world.Pass(0.1);
    }
}

TEST_F(StageRowsTest, ScriptsLeadTheCameraAroundHim) {
    const UIWardrobeSceneBg& wardrobe = Open<UIWardrobeSceneBg>("wardrobe");
    Run("Call.InitDardrobeScene(true) Call.CreateWardrobePlayerEntity(5, 10, 0, 0, 0, 0) "
        "Call.AddCameraInfo(4, 0) Call.AddCameraInfo(2, 0, 90) Call.StartSimpleCamera(1, false, false)");
    m_world.Pass(0.1);
    EXPECT_EQ(Run<int>("return Call.GetSimpleCameraIndex()"), 1);
    const WardrobePlayerEntity& copy = *wardrobe.Copy();
    const Vector3 way = wardrobe.Orbit()->GetTransform().Position() - copy.position();
    EXPECT_NEAR(std::hypot(way.x, way.z), 2, 0.01f);
    EXPECT_NEAR(engine::Dot(way, copy.forward()), 0, 0.01f) << "from the side";
}

TEST_F(StageRowsTest, ScriptsCallAWarSoul) {
    m_world.WriteScene("soul", "Ombrin.UIZhanhunScene", R"({"name": "instance"}, {"name": "upgrade_effect"},
        {"name": "pin_root", "children": [{"name": "anim", "children": [
            {"name": "pin_effect_0"}, {"name": "pin_effect_1"}, {"name": "pin_effect_2"}]}]})");
    m_world.Start();
    const engine::Transform& stage = Open<UIZhanhunScene>("soul").GetTransform();
    const auto souls = [&] { return stage.Find("instance")->ChildCount(); };
    const auto isLit = [&](const char* pin) { return stage.Find("pin_root/anim")->Find(pin)->GetObject().IsActive(); };
    Run("Call.CreateZhanhunNpc(2, 0) Call.ShowPinEffect(2, 'glow')");
    EXPECT_EQ(souls(), 1);
    EXPECT_TRUE(isLit("pin_effect_1") && !isLit("pin_effect_2"));
    Run("Call.ZhanhunPinUpgrade(3, 'flash', 'glow')");
    EXPECT_TRUE(isLit("pin_effect_2"));
    Run("Call.ZhanhunUpgrade('storm', 2, 0, 'glow', 'flash')");
    EXPECT_FALSE(isLit("pin_effect_0")) << "another soul begins anew";
}

}
