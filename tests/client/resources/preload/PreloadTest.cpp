/*
 * Checks which panels, effects, creatures, cutscenes and animations PreloadResManager asks for,
 * and in what order. Fakes installed behind the service interfaces write their requests as text
 * lines into one shared diary. The fixture writes small config texts, packs them and loads the
 * result into both config managers, so the rules come through the same packing step as a real
 * configuration. A test then calls the manager, takes the diary and compares its lines.
 */
#include <gmock/gmock.h>

#include "client/config/CurrentScene.h"
#include "client/config/SheetCfgManager.h"
#include "client/config/XmlCfgManager.h"
#include "client/core/neighbours/EntityServices.h"
#include "client/core/neighbours/PanelServices.h"
#include "client/resources/preload/PreloadResManager.h"
#include "engine/files/File.h"
#include "schema/config/creature.pb.h"
#include "tests/support/resources/PackageWorld.h"
#include "tools/config/ConfigPacker.h"

namespace Ombrin {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

class PreloadTest : public testing::Test {
protected:
    using Diary = std::vector<std::string>;

    // The facts here steer the choices: device level 2 goes with the ui_res row "Weak", and the
    // animation named "missing" is the one reported as absent. The object is created as "creature"
    // but its removal is expected as "preload_creature_6", so the manager has to rename it in
    // between.
    struct Owners : PreloadOwners {
        explicit Owners(Diary& diary) : m_diary(diary) {}
        int DeviceLevel() override { return 2; }
        void PreloadCutscene(int id) override { m_diary.push_back("cutscene " + std::to_string(id)); }
        Actor CreateCreature(const Common::Config::CfgCreatureSheet& creature, std::vector<std::string>&) override {
            m_diary.push_back("creature " + std::to_string(creature.id()));
            return engine::Object::Create("creature");
        }
        void RemoveActor(const Actor& actor) override { m_diary.push_back("remove " + actor->Name()); }
        void KeepAnimation(const std::string& key) override { m_diary.push_back("keep " + key); }
        void RemoveKeptAnimation(const std::string& key) override { m_diary.push_back("drop " + key); }
        bool HasAnimation(const std::string&, const std::string& animation) override { return animation != "missing"; }
        Diary& m_diary;
    };
    struct Panels : PanelServices {
        explicit Panels(Diary& diary) : m_diary(diary) {}
        void PreloadPanel(const std::string& panel) override { m_diary.push_back("panel " + panel); }
        Diary& m_diary;
    };
    struct Characters : CharacterServices {
        explicit Characters(Diary& diary) : m_diary(diary) {}
        // The preload type is written as its number, so a wrong type fails a test as surely as a
        // wrong key. Empty keys leave no line, which means that these tests can't tell whether the
        // manager passed one on.
        void PreloadFx(const std::string& key, EFxResPreloadType type) override {
            if (!key.empty())
                m_diary.push_back("fx " + key + " " + std::to_string(static_cast<int>(type)));
        }
        Diary& m_diary;
    };
    struct Entities : EntityServices {
        // Level 10 sits on the lower edge of the "high" fx_res row (10 to 20) and just above "low"
        // (1 to 9). Occupation 3 with weapon 7 selects "own" and "blade" in the scene sheet.
        std::optional<UserFacts> User() override {
            return UserFacts{.role_lv = 10, .occupation = 3, .weaponOccupation = 7};
        }
    };

    PreloadTest() {
        PreloadOwners::Install(std::make_unique<Owners>(m_diary));
        CharacterServices::Install(std::make_unique<Characters>(m_diary));
        PanelServices::Install(std::make_unique<Panels>(m_diary));
        EntityServices::Install(std::make_unique<Entities>());
        Configure();
    }

    void Configure() {
        // The skill rows form a chain: skill 100 has stage 200, which shows express 300, which
        // names "slash" and "blood". Scene 1001 also holds rows that must not be used: weapon 6,
        // occupation 4, and a second entry for occupation 3, since the first match wins.
        const struct {
            const char *type, *name, *content;
        } sheets[] = {
            {"CfgCreatureSheet", "creature", "record { id: 5 }\nrecord { id: 6 }"},
            {"CfgSceneSheet", "scene", R"(record { id: 1001 preload_fx_res: "rain" preload_cinema_id: 8
                preload_fx { occ: 3 fx_res: "own" weapon_fx { weapon_occu: 6 fx_res: "no" }
                             weapon_fx { weapon_occu: 7 fx_res: "blade" } }
                preload_fx { occ: 3 fx_res: "second" } preload_cinema { occ: 4 cinema_id: 9 } })"},
            {"CfgSkillSheet", "skill", "record { id: 100 skill_stage: 200 }"},
            {"CfgSkillLogicSheet", "logic", "record { id: 200 skill_show_id: 300 }"},
            {"CfgSkillExpressSheet", "express", R"(record { id: 300 effect_list { effect { fx_Name: "slash" } }
                hit_animationFx { effect_list { fx_Name: "blood" } } })"},
        };
        // The manifest stays open after the Sheet tag; the loop adds one SheetConfig per row, and
        // the closing tags follow when the file is written.
        std::string manifest = R"(<ConfigGroups><XmlConfigGroup group="config_dat/xml_config.dat">
            <XmlConfig xml_type="Ombrin.Common.Config.CfgPreloadConfig" path="preload_cfg.txt"/></XmlConfigGroup>
            <SheetConfigGroup group="config_dat/sheet_config.dat"><Sheet sheet_name="sheet_name_default_key_int">)";
        const std::string folder = engine::Folders::Temporary();
        for (const auto& [type, name, content] : sheets) {
            // The difference of the two addresses counts const char* members, three to a row, so
            // the ids are 1, 4, 7, 10 and 13. They need to be distinct, not consecutive.
            manifest += engine::Format(
                R"(<SheetConfig sheet_type_id="{0}" sheet_type="Ombrin.Common.Config.{1}" path="{2}.txt"/>)",
                &type - &sheets[0].type + 1, type, name);
            engine::ReplaceFile(folder + "/" + name + ".txt", content);
        }
        engine::ReplaceFile(folder + "/manifest.xml", manifest + "</Sheet></SheetConfigGroup></ConfigGroups>");
        // Several rows exist to be skipped: creature key "x" is not a number, and the second entry
        // for task 4 is not reached because the first one with that id is taken.
        engine::ReplaceFile(folder + "/preload_cfg.txt", R"(
            sta_ui_res: "Login" sta_fx_res: "glow" sta_creature_id: 5
            ui_res { key: "Strong" min_lv: 1 } ui_res { key: "Weak" min_lv: 2 }
            fx_res { key: "low" min_lv: 1 max_lv: 9 } fx_res { key: "high" min_lv: 10 max_lv: 20 }
            creature_res { key: "6" max_lv: 99 } creature_res { key: "x" max_lv: 99 }
            task_preload { task_id: 4 status { task_status: 1 fx_res: "done" } }
            task_preload { task_id: 4 status { task_status: 2 fx_res: "never" } }
            ani_preload { occ: 3 weapon_anis { weapon_occu: 7 anis: "run" anis: "missing" }
                weapon_anis { weapon_occu: 8 anis: "missing" } })");
        // The packer reads the files named in the manifest, so all of them must be written by now,
        // and both managers must be initialised after it from its output folder.
        Tools::PackConfiguration(folder + "/manifest.xml", folder + "/out");
        Common::XmlCfgManager::GetInstance().OnInit(folder + "/out");
        Common::SheetCfgManager::GetInstance().OnInit(folder + "/out");
    }
    // Hands over the lines and leaves the diary empty, so an expectation covers just the calls
    // made since the previous Take().
    Diary Take() { return std::exchange(m_diary, {}); }

    Diary m_diary;
    PackageWorld m_world;
    // Members are initialised before the constructor body runs, so GetInstance() is called before
    // the fakes are installed and the configuration is loaded.
    PreloadResManager& m_manager = PreloadResManager::GetInstance();
};

TEST_F(PreloadTest, LoginPreloadsOnceAndGameEntryByDeviceAndLevel) {
    m_manager.LoginPreloadRes();
    EXPECT_THAT(Take(), ElementsAre("panel Login", "fx glow 0", "creature 5"));
    m_manager.LoginPreloadRes();
    EXPECT_THAT(Take(), IsEmpty());

    m_manager.EnterGameScenePreloadRes();
    EXPECT_THAT(Take(), ElementsAre("panel Weak", "fx high 1", "creature 6"));
    // Creature 6 from game entry is removed, while creature 5 from the login stays.
    m_manager.Clear();
    EXPECT_THAT(Take(), ElementsAre("remove preload_creature_6"));
}

TEST_F(PreloadTest, ScenesAndTasksPreloadForThePlayersOccupationAndWeapon) {
    // LoadSceneToPreloadRes() takes no argument and works on the current scene, which therefore
    // has to be set first.
    SetCurrentScene(Common::FindSheet<Common::Config::CfgSceneSheet>(1001));
    m_manager.LoadSceneToPreloadRes();
    EXPECT_THAT(Take(), ElementsAre("fx rain 2", "cutscene 8", "fx own 2", "fx blade 2"));

    using namespace Common::ClientEvent;
    // Raised as an event instead of a direct call, this also proves that the manager listens. The
    // arguments are doubles: task 4, status 1.
    ClientEventManager::Raise(CE_Task_DataChange, {4.0, 1.0});
    EXPECT_THAT(Take(), ElementsAre("fx done 2"));
    m_manager.OnTaskPreloadRes(4, 2);
    EXPECT_THAT(Take(), IsEmpty());
    // The text is split at semicolons and its empty middle piece yields no line; the effects come
    // before cutscene 3.
    m_manager.OnAIPreloadRes(3, "a;;b");
    EXPECT_THAT(Take(), ElementsAre("fx a 2", "fx b 2", "cutscene 3"));
}

TEST_F(PreloadTest, ASkillIsPreloadedOnceUntilClear) {
    m_manager.PreLoadSkillRes(100);
    m_manager.PreLoadSkillRes(100);
    EXPECT_THAT(Take(), ElementsAre("fx slash 1", "fx blood 1"));
    m_manager.Clear();
    m_manager.PreLoadSkillRes(100);
    // Clear() forgets that the skill was loaded, so both effects are asked for again.
    EXPECT_EQ(Take().size(), 2u);
}

TEST_F(PreloadTest, AnimationsFollowTheWeapon) {
    // Weapon 7 lists "run" and "missing"; the second is dropped because HasAnimation() denies it.
    // The key joins the last argument and the animation as "hero/run".
    m_manager.PreLoadAniByWeapon(3, 7, "hero");
    EXPECT_THAT(Take(), ElementsAre("keep hero/run"));
    m_manager.PreLoadAniByWeapon(3, 7, "hero");
    EXPECT_THAT(Take(), IsEmpty());
    // Weapon 8 lists nothing that exists, so the old animation is dropped and no new one is kept.
    m_manager.PreLoadAniByWeapon(3, 8, "hero");
    EXPECT_THAT(Take(), ElementsAre("drop hero/run"));
    m_manager.PreLoadAniByWeapon(3, 7, "hero");
    EXPECT_THAT(Take(), ElementsAre("keep hero/run"));
    // No row has occupation 9, yet "run" is expected, which only the row for occupation 3 and
    // weapon 7 names. The manager thus falls back to configured animations, after dropping those
    // of "hero".
    m_manager.PreLoadAniByWeapon(9, 1, "other");
    EXPECT_THAT(Take(), ElementsAre("drop hero/run", "keep other/run"));
}

}
