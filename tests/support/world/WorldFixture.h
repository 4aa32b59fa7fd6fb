/*
 * Gives tests of the world a configuration, scene parts and characters under their control.
 * Configure writes texts to files, packs them and loads the result into the two configuration
 * managers, while Make copies an object out of a package in memory. The world reaches the player
 * through TestEntities, which hands out a TestWalker; both answer from plain fields that a test
 * sets, and keep there what they were told.
 */
#pragma once

#include "client/config/SheetCfgManager.h"
#include "client/config/XmlCfgManager.h"
#include "client/world/base/EntitiesForWorld.h"
#include "client/world/base/WorldTypes.h"
#include "engine/assets/ObjectTemplate.h"
#include "engine/assets/PackageStore.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"
#include "tests/support/characters/FigureWorld.h"
#include "tests/support/lua/LuaCallRecorder.h"
#include "tools/config/ConfigPacker.h"

namespace Ombrin {

// The player's character, as far as the world knows it: it goes where it is led.
struct TestWalker : engine::Mortal, Walker {
    bool IsPlayersOwn() const override { return true; }
    Vector3 Place() const override { return place; }
    Vector3 Facing() const override { return facing; }
    engine::AreaMask WalkableAreas() const override { return engine::AreaMask::All(); }
    float WalkingSpeed() const override { return 5; }
    bool MayWalk() const override { return mayWalk; }
    // Arrives in one call, however far the target is. When blocked it changes neither place nor
    // facing.
    bool StepTo(Vector3 to, Vector3 direction) override {
        if (isBlocked)
            return false;
        place = to;
        facing = direction;
        return true;
    }
    void Stand() override { notes.push_back("stands"); }
    PBProto::EFlyStateType FlyState() const override { return flyState; }
    // Flying begins at once, without a state in between. Landing and using a fly skill only leave
    // notes, so a test that needs another state sets flyState itself or goes through SetFlyState.
    void TakeOff() override { flyState = PBProto::EFlyState_Fly; }
    void UseFlySkill() override { notes.push_back("fly skill"); }
    void EndFlySkill() override { flyState = PBProto::EFlyState_Fly; }
    void Ride() override { notes.push_back("rides"); }
    void Land() override { notes.push_back("lands"); }
    void CastSkill(std::int32_t skillId) override { notes.push_back("casts " + std::to_string(skillId)); }

    Vector3 place{0}, facing{0, 0, 1};
    bool mayWalk = true, isBlocked = false;
    PBProto::EFlyStateType flyState = PBProto::EFlyState_Normal;
    std::vector<std::string> notes;
};

struct TestEntities : EntitiesForWorld {
    // A test that resets user leaves the world without a player, and gets an empty reference here.
    engine::Ref<Walker> User() override { return user ? engine::Ref<Walker>(user.get()) : engine::Ref<Walker>(); }
    void FightHere(std::int32_t sheetId) override { fought = sheetId; }
    // Needs a user, unlike User(). The note holds the number of the state and not its name.
    void SetFlyState(PBProto::EFlyStateType state) override {
        user->flyState = state;
        user->notes.push_back("fly state " + std::to_string(state));
    }
    void ResolveTouch(const std::vector<std::int32_t>& entityIds) override { touched = entityIds; }
    // Only the sheet decides; the entity id and the flag are ignored. A sheet that is not in
    // places has no place.
    std::optional<engine::Vector3> PlaceOf(std::int32_t, std::int32_t sheetId, bool) override {
        const auto found = places.find(sheetId);
        return found == places.end() ? std::nullopt : std::optional(found->second);
    }

    std::unique_ptr<TestWalker> user = std::make_unique<TestWalker>();
    std::optional<Quarry> Find(std::int32_t entityId) override {
        const auto found = byId.find(entityId);
        return found == byId.end() ? std::nullopt : std::optional(found->second);
    }

    std::map<std::int32_t, engine::Vector3> places;
    std::map<std::int32_t, Quarry> byId;
    // Whom he fights by himself: a sheet.
    std::int32_t fought = 0;
    // Whom the last touch or click may mean.
    std::vector<std::int32_t> touched;
};

// The world with what a test writes into its configuration and packages.
class WorldFixture : public testing::Test {
protected:
    // Holds bare pointers, so the texts must live until Configure returns, as string literals do.
    struct Source {
        // Of Ombrin.Common.Config; a record by id, or a configuration by the name.
        const char *type, *name, *content;
    };

    // The members are built before this body runs, so the world types are added after FigureWorld
    // has been set up.
    WorldFixture() { AddWorldTypes(); }

    // Each source becomes a text file and an entry in the manifest. As the first sheet,
    // {"CfgModelSheet", "model", "id: 100"} is written to model.txt and listed with the type id 1
    // and the type Ombrin.Common.Config.CfgModelSheet.
    static void Configure(const std::vector<Source>& sheets, const std::vector<Source>& named = {}) {
        const std::string folder = engine::Folders::Temporary();
        std::string manifest = R"(<ConfigGroups><XmlConfigGroup group="config_dat/xml_config.dat">)";
        for (const Source& source : named) {
            manifest += engine::Format(R"(<XmlConfig xml_type="Ombrin.Common.Config.{0}" path="{1}.txt"/>)",
                                       source.type, source.name);
            // Both lists write into the same folder, so a name may occur only once across them;
            // otherwise the later text replaces the earlier one.
            engine::ReplaceFile(folder + "/" + source.name + ".txt", source.content);
        }
        manifest += R"(</XmlConfigGroup><SheetConfigGroup group="config_dat/sheet_config.dat">
            <Sheet sheet_name="sheet_name_default_key_int">)";
        // Type ids count up from 1 in the order of the list, so moving a sheet changes its id.
        int number = 0;
        for (const Source& source : sheets) {
            manifest += engine::Format(
                R"(<SheetConfig sheet_type_id="{0}" sheet_type="Ombrin.Common.Config.{1}" path="{2}.txt"/>)", ++number,
                source.type, source.name);
            engine::ReplaceFile(folder + "/" + source.name + ".txt", source.content);
        }
        // The order matters: the packer reads the manifest and the texts, and the managers then
        // read what it put into "out". A second call writes a new manifest from its own lists
        // alone.
        engine::ReplaceFile(folder + "/manifest.xml", manifest + "</Sheet></SheetConfigGroup></ConfigGroups>");
        Tools::PackConfiguration(folder + "/manifest.xml", folder + "/out");
        Common::XmlCfgManager::GetInstance().OnInit(folder + "/out");
        Common::SheetCfgManager::GetInstance().OnInit(folder + "/out");
    }

    // A part of a scene, as its content says.
    static engine::Ref<engine::Object> Make(const std::string& content) {
        // The package has a fixed name and a single entry, so the content is one JSON object, with
        // its children inside it.
        const auto package =
            engine::PackageStore::OpenBytes(engine::MakePackage("part.bundle", {{"part.object", content}}));
        return package->Load<engine::ObjectTemplate>("part")->Copy();
    }

    FigureWorld world;
    LuaCallRecorder lua;
    // Declared after world, so it is installed once FigureWorld stands. The installed object is
    // owned by EntitiesForWorld, and this reference only gives tests access to its fields.
    TestEntities& entities = EntitiesForWorld::Install(std::make_unique<TestEntities>());
};

}
