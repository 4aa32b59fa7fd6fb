/*
 * Checks that References finds names and ids that lead nowhere, and that its tables speak of
 * fields that exist. The fixture keeps a small, consistent set of sources; FaultsWith writes them
 * to a scratch folder with one text replaced, reads them into a new References and returns the
 * faults. Tests compare these with the file, line and words they expect. The unchanged sources
 * have to give no faults, so that a fault can be put down to the replacement. The table test reads
 * no sources and asks the registered types instead, by way of IsField.
 */
#include "tools/references/References.h"

#include "client/types/ClientTypes.h"
#include "engine/base/Service.h"
#include "engine/base/Text.h"
#include "engine/files/File.h"
#include "engine/object/TypeInfo.h"
#include "engine/runtime/Runtime.h"
#include "schema/devserver/world.pb.h"
#include "tests/support/ScratchFolder.h"
#include "tools/references/ReferenceTable.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::IsEmpty;

namespace {

// A game of one creature, whose sources may read otherwise.
class ReferencesTest : public testing::Test {
protected:
    // The body of a destructor runs before the members are destroyed, so services end while the
    // scratch folder still exists.
    ~ReferencesTest() override { engine::EndServices(); }

    // Writes the whole set anew, so a mistake from an earlier call in the same test does not
    // linger. `file` is a key of m_sources; a name that is no key, such as the empty one, leaves
    // each text as it stands.
    std::vector<std::string> FaultsWith(const std::string& file, const std::string& from, const std::string& to) {
        for (const auto& [name, text] : m_sources)
            engine::ReplaceFile(m_folder / name, name == file ? engine::ReplaceAll(text, from, to) : text);
        References references;
        references.sources.ReadConfiguration(m_folder / "manifest.xml");
        references.sources.ReadRecord(m_folder / "world.txt", DevServer::World::descriptor());
        references.sources.ReadObjects(m_folder.Path());
        references.sources.ReadScripts(m_folder / "scripts");
        // Packages are mere names here; no bundle lies in the folder.
        references.packages = {"prefab/character/prefab/wolf.bundle", "prefab/fx/hit.bundle", "scenes/lake.bundle",
                               "prefab/ui/texture/icon/tea.bundle"};
        std::vector<std::string> faults = references.Faults();
        // Faults begin with the path of their file. Dropping the folder and the slash after it
        // leaves, say, "creature.txt:4: ...", which a test can spell out without knowing the
        // folder.
        for (std::string& fault : faults)
            fault = fault.substr(m_folder.Path().size() + 1);
        return faults;
    }

private:
    ScratchFolder m_folder;
    const std::map<std::string, std::string> m_sources{
        {"manifest.xml", R"(<ConfigGroups><XmlConfigGroup group="xml_config.dat">
            <XmlConfig xml_type="Ombrin.Common.Config.CfgScenePortalConfig" path="gates.txt"/>
            </XmlConfigGroup><SheetConfigGroup group="sheet_config.dat"><Sheet sheet_name="sheet_name_default_key_int">
            <SheetConfig sheet_type_id="1" sheet_type="Ombrin.Common.Config.CfgSceneSheet" path="scene.txt"/>
            <SheetConfig sheet_type_id="2" sheet_type="Ombrin.Common.Config.CfgCreatureSheet" path="creature.txt"/>
            <SheetConfig sheet_type_id="3" sheet_type="Ombrin.Common.Config.CfgCreatureArtSheet" path="look.txt"/>
            <SheetConfig sheet_type_id="4" sheet_type="Ombrin.Common.Config.ConfAnimationFxSet" path="fx.txt"/>
            <SheetConfig sheet_type_id="5" sheet_type="Ombrin.Common.Config.CfgSkillLogicSheet" path="skill.txt"/>
            </Sheet></SheetConfigGroup></ConfigGroups>)"},
        {"gates.txt", "scene { scene_id: 7 }\nscene { scene_id: 8\n portal { scene_id: 7 } }"},
        {"scene.txt", "record { id: 7 client { scene_res: 'lake' } }\nrecord { id: 8 client { scene_res: 'Lake' } }"},
        {"creature.txt", "# A wolf\nrecord {\n  id: 1\n  client_info { art_id: 2 }\n}"},
        {"look.txt", "record { id: 2 prefab_name: 'wolf' born_fx_id: 3 death_fx_id: 0 }"},
        {"fx.txt", "record { id: 3\n effect_list { fx_Name: 'hit' }\n effect_list { fx_Name: 'hit' } }"},
        {"skill.txt", "record { id: 4\n target_action_info { action_info { action_type: 'hurt#30' } } }"},
        {"world.txt", "scene { id: 7\n entity { entity_id: 5 sheet_id: 1 }\n entity { entity_id: 6 sheet_id: 1 } }\n"
                      "scene { id: 8 }"},
        {"gate.object", "{\"components\": [\n{\"type\": \"Ombrin.NodeLevelInfo\", \"fields\": {\"fx\": [\n"
                        "{\"object\": \"x\", \"fx\": \"hit\"}]}}]}"},
        {"scripts/Bag.lua", "--[=[ icon = \"none\"\n]] ]=] require \"Bag\" -- icon = \"none\"\n"
                            "local bag = {icon = \"tea\", count = 2, icon = \"t\" .. 1}"},
    };
};

// A record's field, also by way of the field that holds the record, or a field of a type that content names.
bool IsField(std::string_view name) {
    // For "A.b.c", A is taken as a type, b as its field and c as a field of the message in b. If
    // that fails, "A.b" is tried as a type, nested in A, with the field c. This is done for each
    // of the packages below.
    const std::vector<std::string_view> parts = engine::Split(name, '.');
    for (const std::string_view package : {"Ombrin.Common.Config.", "PBProto.", "DevServer."}) {
        std::string type(package);
        // Stops one short of the end, as the last part has to be left for a field.
        for (std::size_t i = 0; i + 1 < parts.size(); ++i) {
            type.append(i > 0 ? "." : "").append(parts[i]);
            const Ombrin::RecordType* record = Ombrin::FindRecordType(type);
            for (std::size_t at = i + 1; record && at < parts.size(); ++at) {
                const auto* const field = record->FindFieldByName(std::string(parts[at]));
                if (field && at + 1 == parts.size())
                    return true;
                // A field that is missing or holds no message gives null, which ends the walk with
                // parts left over.
                record = field ? field->message_type() : nullptr;
            }
        }
    }
    const auto isField = [&](const engine::TypeInfo* type) {
        return name.starts_with(type->fullName + ".") &&
               std::ranges::any_of(type->fields->fields, [&](const engine::Field& field) {
                   // What follows the type's name just has to start with a field's name, so
                   // further parts, which lead into the field's value, are not looked up.
                   return name.substr(type->fullName.size() + 1).starts_with(field.name);
               });
    };
    return std::ranges::any_of(engine::Types::All(), isField);
}

}

// Each mistake is one replacement in one source. Contains leaves room for further faults that the
// same replacement may cause.
TEST_F(ReferencesTest, NamesWhatLeadsNowhereWhereItStands) {
    EXPECT_THAT(FaultsWith("", "", ""), IsEmpty());
    const struct {
        const char *file, *from, *to, *fault;
    } mistakes[] = {
        {"creature.txt", "art_id: 2", "art_id: 9", "creature.txt:4: art_id 9 is not in look.txt"},
        {"look.txt", "'wolf'", "'wulf'",
         "look.txt:1: prefab_name \"wulf\": there is no package \"prefab/character/prefab/wulf.bundle\""},
        {"fx.txt", "'hit' } }", "'hut' } }", "fx.txt:3: fx_Name \"hut\": there is no package \"prefab/fx/hut.bundle\""},
        {"gates.txt", "portal { scene_id: 7", "portal { scene_id: 6", "gates.txt:3: scene_id 6 is not in scene.txt"},
        {"gates.txt", "scene_id: 8", "scene_id: 7", "gates.txt:2: there is another scene_id 7 in line 1"},
        {"world.txt", "entity_id: 6", "entity_id: 5", "world.txt:3: there is another entity_id 5 in line 2"},
        {"world.txt", "sheet_id: 1 } }", "sheet_id: 4 } }", "world.txt:3: sheet_id 4 is not in creature.txt"},
        {"gate.object", "\"hit\"", "\"hut\"",
         "gate.object:3: fx \"hut\": there is no package \"prefab/fx/hut.bundle\""},
        {"scripts/Bag.lua", "\"tea\"", "\"tee\"",
         "scripts/Bag.lua:3: icon \"tee\": there is no package \"prefab/ui/texture/icon/tee.bundle\""},
        {"scripts/Bag.lua", "require \"Bag\"", "require \"Bog\"", "scripts/Bag.lua:2: require Bog is not in scripts"},
        {"skill.txt", "hurt#30", "hutr#30",
         "skill.txt:2: action_type \"hutr#30\" is none of hurt, heal, state, push, leap, roll"},
    };
    for (const auto& [file, from, to, fault] : mistakes)
        EXPECT_THAT(FaultsWith(file, from, to), testing::Contains(fault));
}

// A script is found whatever its case and with or without .lua, and modules such as string or
// cjson.safe need no file. The ending is not dropped for those, so string.lua counts as a missing
// script. Logic/Bag is not answered by the Bag that lies outside such a folder.
TEST_F(ReferencesTest, ScriptsRequireWhatTheClientFinds) {
    for (const std::string name : {"Bag.lua", "bag", "string", "table", "jit", "cjson.safe", "mime.core"})
        EXPECT_THAT(FaultsWith("scripts/Bag.lua", "require \"Bag\"", "require \"" + name + "\""), IsEmpty()) << name;
    for (const std::string name : {"ffi", "Logic/Bag", "string.lua"})
        EXPECT_THAT(FaultsWith("scripts/Bag.lua", "require \"Bag\"", "require \"" + name + "\""),
                    testing::ElementsAre("scripts/Bag.lua:2: require " + name + " is not in scripts"));
}

// Lua reads this text as two statements: an assignment to package.preload, then a require of the
// name just put there. The sources have no own.lua, so the assignment alone accounts for the
// module.
TEST_F(ReferencesTest, AScriptCanBringModulesOfItsOwn) {
    const std::string own = "package.preload[\"own\"] = print require \"own\"";
    EXPECT_THAT(FaultsWith("scripts/Bag.lua", "require \"Bag\"", own), IsEmpty());
}

// Gathers the fields that the tables name, with both ends of each reference, and looks them up
// among the registered types. Those have to be added first, as IsField goes through Types::All().
TEST(ReferenceTable, HasFieldsThatThereAre) {
    engine::AddEngineTypes();
    Ombrin::AddClientTypes();
    std::set<std::string_view> fields(std::begin(OnlyOnce), std::end(OnlyOnce));
    for (const Reference& each : ReferenceTable)
        fields.insert({each.field, each.meaning.field});
    for (const Vocabulary& each : Vocabularies)
        fields.insert(each.field);
    for (const std::string_view field : fields) {
        // These are not looked up in a type: names without a dot, an empty one included, names
        // under Panels, and Script.name.
        const bool isOfScripts =
            field.find('.') == std::string_view::npos || field.starts_with("Panels.") || field == "Script.name";
        EXPECT_TRUE(isOfScripts || IsField(field)) << field;
    }
    // There is no fixture here to end the services.
    engine::EndServices();
}
