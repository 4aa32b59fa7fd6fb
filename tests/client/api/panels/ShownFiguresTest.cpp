#include "client/api/panels/PanelFunctions.h"
#include "client/characters/actors/SimpleAnimation.h"
#include "client/characters/caches/ActorResManager.h"
#include "client/ui/framework/binding/LuaPanels.h"
#include "client/ui/game/avatars/OmbrinUIAvatar.h"
#include "client/ui/game/scenes/UISceneBg.h"
#include "schema/config/fabao.pb.h"
#include "tests/support/stages/StageWorld.h"

namespace Ombrin {

using engine::Object;
using engine::Ref;

// What scripts let figures wear and do. The player's own one wears a robe and carries a sword.
class ShownFiguresTest : public testing::Test {
    using Notes = std::shared_ptr<std::string>;

    // Notes which animations begin and end.
    struct Animations : Common::SimpleAnimations {
        struct One : Common::SimpleAnimation {
            One(Notes all, std::string which) : notes(std::move(all)), name(std::move(which)) { *notes += name + " "; }
            ~One() override { *notes += "no " + name + " "; }
            void OnUpdate() override {}
            Notes notes;
            std::string name;
        };
        std::unique_ptr<Common::SimpleAnimation> Start(Common::CharacterInstance&, std::int32_t id,
                                                       const std::string& recording) override {
            return id == 0 ? nullptr : std::make_unique<One>(notes, std::to_string(id) + recording);
        }
        Notes notes = std::make_shared<std::string>();
    };

protected:
    ShownFiguresTest() {
        LuaModule manager = m_lua.Globals().Module("PM");
        for (const auto functions : {&AvatarFunctions, &SceneModelFunctions})
            manager.Add(functions());
        m_world.AddSheet<Common::Config::CfgFabaoSheet>(R"(id: 1 client_info { prefab_name: "wolf" })");
        m_world.AnnouncePlayer();
        m_world.Load();
    }
    // With the id P, and an avatar in it with the id A.
    void OpenPanel() {
        const auto panel = Object::Create("BagPanel")->AddComponent<Voltis::LuaBehaviour>();
        panel->OnInit();
        const auto avatar = Object::Create("Avatar", &panel->GetTransform())->AddComponent<OmbrinUIAvatar>();
        Run("P = " + std::to_string(panel->PanelId()) + " A = " + std::to_string(panel->widgets.Add(avatar)));
    }
    // Of a script's calls.
    std::string NotesOf(const std::string& script) {
        m_notes->clear();
        Run(script);
        return *m_notes;
    }
    void Run(const std::string& script) { m_lua.Run({script}, "=test"); }
    // The parts that are in use besides those of the player himself.
    std::string Worn() {
        m_world.Load();
        using namespace Common::Resource;
        constexpr std::tuple<EActorResType, const char*, int> parts[] = {{EActorResType::EActorRes_Mesh, "robe", 1},
                                                                         {EActorResType::EActorRes_Mesh, "coat", 0},
                                                                         {EActorResType::EActorRes_Mesh, "sword", 1},
                                                                         {EActorResType::EActorRes_Prefab, "wolf", 0}};
        std::string worn;
        for (const auto& [type, name, own] : parts) {
            for (int i = own; i < ActorResManager::Of(type).UserCount(name); ++i)
                worn += std::string(worn.empty() ? "" : " ") + name;
        }
        return worn;
    }

    StageWorld m_world;
    LuaState m_lua;
    const Notes m_notes = Common::SimpleAnimations::Install(std::make_unique<Animations>()).notes;
};

TEST_F(ShownFiguresTest, AvatarsWearWhatScriptsSay) {
    OpenPanel();
    Run("loaded = 0 function there() loaded = loaded + 1 end");
    const struct {
        const char* call;
        const char* worn;
    } cases[] = {
        {"ShowUserAvatar(P, A, there)", "robe sword"},
        {"ShowUserAvatarWithWeaponId(P, A, 5)", "robe sword"},
        {"ShowFashionAvatar(P, A, 0, 11, 4, 5)", "coat sword"},
        {"ShowFashionAvatar(P, A, 10, 0, 4, 0)", "robe"},
        {"ShowPlayerAvatar(P, A, 0, 11, 5, 'EOccupation_1', 0)", "coat sword"},
        {"ShowPlayerAvatarEx(P, A, 'EOccupation_1', 5, 11, 1, there)", "coat sword wolf"},
        {"RemoveAvatarExtraInstance(P, A)", "coat sword"},
        {"AddWingAvatar(P, A, 1, there)", "coat sword wolf"},
        {"AddFabaoAvatar(P, A, 1, there)", "coat sword wolf wolf"},
        {"ShowPlayerMountAvatar(P, A, 1, 5, 10, 1, there)", "robe sword wolf"},
        {"ShowShenbingAvatarEx(P, A, 5, 1, there)", "sword"},
        {"ShowAvatarByNpcId(P, A, 2, 1, there)", "wolf"},
        {"ShowFxAvatar(P, A, 2, 7)", "wolf"},
        {"ShowMountAvatar(P, A, 1)", "wolf"},
        {"ShowMountAvatarEx(P, A, 1, there)", "wolf"},
        {"ShowPetAvatar(P, A, 3)", "wolf"},
        {"ShowMagicWeaponAvatar(P, A, 1)", "wolf"},
        {"ShowFabaoAvatarEx(P, A, 1, there)", "wolf"},
        {"ShowWingAvatarEx(P, A, 1, there)", "wolf"},
        {"ShowWingAvatar(P, A, 99)", ""},
    };
    int wanted = 0;
    for (const auto& row : cases) {
        SCOPED_TRACE(row.call);
        Run(std::string("PM.") + row.call);
        EXPECT_EQ(Worn(), row.worn);
        wanted += std::string_view(row.call).find("there") != std::string_view::npos ? 1 : 0;
        EXPECT_EQ(m_lua.Run<int>({"return loaded"}, "=test"), wanted);
    }
}

TEST_F(ShownFiguresTest, EachPartOfAnAvatarMoves) {
    OpenPanel();
    Run("PM.ShowPlayerMountAvatar(P, A, 1, 5, 10, 1, nil) PM.AddWingAvatar(P, A, 1, nil) PM.AddFabaoAvatar(P, A, 1, "
        "nil)");
    m_world.Load();
    EXPECT_EQ(NotesOf("PM.SetAvatarAniFsm(P, A, 1, 2) PM.SetMountAvatarAniFsm(P, A, 3) "
                      "PM.SetFabaoAvatarAniFsm(P, A, 4) PM.SetAvatarAniFsm(P, A, 0, 0)"),
              "1 2 3 4 ");
    EXPECT_EQ(NotesOf("PM.ShowAvatarAin(P, A, 5)"), "no 1 5 ");
    EXPECT_EQ(NotesOf("PM.ShowAvatarDongbuAnim(P, A, 6, 'dance')"), "no 5 6dance ");
    EXPECT_EQ(NotesOf("PM.ClearSimpleAniFsm(P, A)"), "no 6dance ");
}

TEST_F(ShownFiguresTest, FiguresOnAStageDoWhatScriptsSay) {
    m_world.Open("BagPanel", "hall");
    m_world.Ready("BagPanel", "hall");
    m_world.Load();
    Run("PM.ShowPlayerModel(0, 11, 5, 1, true)");
    EXPECT_EQ(Worn(), "coat sword");
    const Ref<UISceneBg> stage = m_world.scenes.Current<UISceneBg>();
    EXPECT_EQ(NotesOf("PM.ShowInstanceAnim(1) PM.ShowInstanceDongbuAnim(2, 'dance') PM.ClearInstanceSimpleAniFsm()"),
              "1 no 1 2dance no 2dance ");
    Run("PM.PlayInstanceAnim('hit')");
    EXPECT_TRUE(stage->GetEntityObj()->IsAnimationPlaying("hit"));
    Run("PM.SetPlayerMountId(1, 1, 0, 0, 0, 90, 0, true) PM.SetPlayerMountAni('run')");
    EXPECT_EQ(Worn(), "coat sword wolf");
    Run("PM.Clear3DModel()");
    EXPECT_EQ(Worn(), "");
    EXPECT_EQ(NotesOf("PM.ShowInstanceAnim(1) PM.PlayMultiInstanceAnim(0, 'hit')"), "") << "nobody is there";
}

TEST_F(ShownFiguresTest, EachPlaceOfAStageHasItsFigure) {
    m_world.WriteScene("court", "Ombrin.UIMultipleSceneBg", R"({"name": "instance1"}, {"name": "instance2"})");
    m_world.Start();
    m_world.Open("BagPanel", "court");
    m_world.Ready("BagPanel", "court");
    m_world.Load();
    Run("PM.ShowMultipModel(5, 1, 10, 0, 0) PM.ShowMultipModel(0, 1, 11, 0, 1)");
    EXPECT_EQ(Worn(), "robe coat sword");
    Run("PM.PlayMultiInstanceAnim(1, 'hit')");
    const Ref<UIMultipleSceneBg> stage = m_world.scenes.Current<UIMultipleSceneBg>();
    EXPECT_FALSE(stage->GetEntityObj(0)->IsAnimationPlaying("hit"));
    EXPECT_TRUE(stage->GetEntityObj(1)->IsAnimationPlaying("hit"));
    EXPECT_EQ(NotesOf("PM.ShowMultiInstanceAnim(0, 1) PM.ShowMultiInstanceDongbuAnim(1, 2, 'dance') "
                      "PM.ClearMultiInstanceAnim(0) PM.ShowMultiInstanceAnim(2, 3)"),
              "1 2dance no 1 ");
    Run("PM.ClearMulPlayerByIndex('court', 0)");
    EXPECT_EQ(Worn(), "coat");
    Run("PM.ClearMulPlayerEntity('court') PM.ClearMulPlayerEntity('garden')");
    EXPECT_EQ(Worn(), "");
}

}
