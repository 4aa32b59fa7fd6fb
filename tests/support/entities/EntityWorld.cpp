/*
 * Builds a small game world for tests out of configuration packs, a baked plain and entities put
 * straight into the entity manager. Records are given as protobuf text; the world keeps a copy of
 * each, and every addition writes the whole pack anew and lets the client's manager load it again.
 * An entity therefore needs its records added before it is announced. After that, events, entities
 * and engine move on together in Pass, which Enter also uses to wait for a scene.
 */
#include "tests/support/entities/EntityWorld.h"

#include <fstream>

#include "client/config/SheetCfgManager.h"
#include "client/config/XmlCfgManager.h"
#include "client/core/base/ClientEventManager.h"
#include "client/entities/kinds/NPCEntity.h"
#include "client/entities/scene/GameSceneManager.h"
#include "client/world/base/WorldTypes.h"
#include "engine/base/Json.h"
#include "engine/files/File.h"
#include "engine/frame/Clock.h"
#include "engine/object/Layers.h"
#include "schema/codec/Codec.h"
#include "schema/config/creature.pb.h"
#include "schema/config/fashion.pb.h"
#include "schema/config/model.pb.h"
#include "schema/config/player_template.pb.h"
#include "schema/config/scene.pb.h"
#include "tests/support/folders/Folders.h"
#include "tests/support/navigation/Ground.h"
#include "tools/config/PackWriter.h"

using namespace Ombrin;

namespace {

void WritePack(const std::string& name, const std::string& bytes) {
    // The stream is a temporary and closes at the end of this statement, so the file is complete
    // before a manager reads it.
    std::ofstream(engine::Folders::Persistent() + "/" + name, std::ios::binary) << bytes;
}

// Level ground on which one can go anywhere.
const engine::NavigationPlan& Plain() {
    // Baked once for the whole program and shared by all worlds after that. With Half at 60 the
    // sides are 120 long, and the square reaches from -60 to 60 in x and z.
    static const engine::NavigationPlan plan = [] {
        constexpr float Half = 60;
        Ground ground;
        ground.Add({-Half, 0, -Half}, {2 * Half, 0, 0}, {0, 0, 2 * Half});
        ground.Finish(0);
        return BakeNavigation(ground.Done(), {"Walkable"});
    }();
    return plan;
}

}

EntityWorld::EntityWorld() : m_lua(std::make_unique<LuaCallRecorder>()) {
    AddWorldTypes();
    const std::string project = engine::ReadFile(SourceFolder() + "/content/resources/project.json").value_or("");
    const auto settings = engine::Json::Parse(project);
    // The names come from the project's own settings and are set before Plain is first baked,
    // which refers to its area by name.
    engine::Layers::SetNames(engine::ReadNumbers((*settings)["layers"]));
    engine::NavigationAreas::SetNames(engine::ReadNumbers((*settings)["navigationAreas"]));
    const auto ground = engine::Object::Create("ground")->AddComponent<engine::NavigationSurface>();
    // Enter loads another scene, and the ground has to outlast that.
    ground->GetObject().Persist();
    ground->mesh = engine::MakeAsset<engine::NavigationMesh>(Plain());
    using namespace Common::Config;
    // The records form a chain: AnnounceWolf names creature 2, which names art 20.
    AddSheet<CfgCreatureArtSheet>(R"(id: 20 prefab_name: "wolf" layer: -1 control_info { type: 1 height: 1 })");
    AddSheet<CfgCreatureSheet>(
        R"(id: 2 creature_type: 2 interview_distance: 4 client_info { show_name: "Wolf" art_id: 20 })");
}

void EntityWorld::AddSheet(std::int32_t id, const google::protobuf::Message& record) {
    // An id is unique only within one message type, so both are compared. A second scene 7
    // replaces the first, while a creature 7 would stay beside it.
    std::erase_if(m_sheets, [&](const auto& known) {
        return known.first == id && known.second->GetDescriptor() == record.GetDescriptor();
    });
    // New makes an empty message of the record's real type, which is not known here at compile
    // time; the list owns it and CopyFrom fills it.
    m_sheets.emplace_back(id, record.New()).second->CopyFrom(record);
    Tools::SheetPackContent pack{
        "sheet_config.dat", {{std::string(Common::Config::GameConfigConst::IntSheetNameStr), {}}}, {}};
    for (const auto& [number, sheet] : m_sheets) {
        const std::string& type = sheet->GetDescriptor()->full_name();
        auto known =
            std::find_if(pack.types.begin(), pack.types.end(), [&](const auto& t) { return t.second == type; });
        // A type met for the first time gets the next number, from 1 on. After the constructor, 1
        // is the art sheet and 2 the creature sheet, and the records carry these numbers instead
        // of type names.
        if (known == pack.types.end())
            known = pack.types.emplace(known, static_cast<std::uint16_t>(pack.types.size() + 1), type);
        pack.sheets.front().records.push_back({number, known->first, Encode(*sheet)});
    }
    WritePack("sheet_config.dat", Tools::WriteSheetPack(pack));
    Common::SheetCfgManager::GetInstance().OnInit(engine::Folders::Persistent());
}

void EntityWorld::SetConfig(const std::string& name, const google::protobuf::Message& record) {
    // The name alone is the key here: a second record under it replaces the first, even one of
    // another type.
    m_configs[name].reset(record.New());
    m_configs[name]->CopyFrom(record);
    std::vector<Tools::NamedConfig> pack;
    for (const auto& [key, config] : m_configs)
        pack.push_back({key, config->GetDescriptor()->full_name(), Encode(*config)});
    WritePack("xml_config.dat", Tools::WriteXmlPack("xml_config.dat", pack));
    Common::XmlCfgManager::GetInstance().OnInit(engine::Folders::Persistent());
}

BaseEntity* EntityWorld::Add(std::int32_t id, EEntityType type, const std::string& fields) {
    auto record = Parsed<PBProto::PBEntityData>(fields);
    // Set after parsing, so the arguments win over an id or type in the fields. mutable_pos
    // creates a position of zeros if there is none and leaves a given one alone.
    record.set_entity_id(id);
    record.set_entity_type(static_cast<std::uint32_t>(type));
    record.mutable_pos();
    return entities().AddEntity(id, type, record);
}

NPCEntity* EntityWorld::AnnounceWolf(std::int32_t id, const std::string& fields) {
    // The text format refuses a singular field that is given twice, so the fields must not name
    // sheet_id again.
    return Announce<NPCEntity>(id, EEntityType::NPC, "sheet_id: 2 " + fields);
}

UserEntity* EntityWorld::AnnounceUser(const std::string& fields) {
    // The default role is left out when the fields bring their own, because both together would
    // not parse.
    const char* const role = fields.find("role_main_data") == fields.npos ? "role_main_data { role_id: 7 } " : "";
    return Announce<UserEntity>(User, EEntityType::User, role + fields);
}

UserEntity* EntityWorld::AnnounceDressedUser(const std::string& fields) {
    using namespace Common::Config;
    // The clothes are found step by step: the view shows fashion 10, which for occupation 1 names
    // model 100, whose mesh is "robe". The occupation in the role data has to match the one in
    // these records. The fields must not repeat role_main_data or fashion_view.
    SetConfig<CfgPlayerTempleteConfig>("role_templete_cfg", R"(player_info { style: 1 default_weapon_occ: 1
        gender_info { weapon_occu: 1 bone: "hero" animator: "hero" } ani_info { name: "stand" } }
        born_fashions { fashion { id: 10 } })");
    AddSheet<CfgFashionSheet>(
        R"(id: 10 base_info { fashion_pos: 1 } client_info { model_info { occupation: 1 model_id: 100 } })");
    AddSheet<CfgModelSheet>(R"(id: 100 mesh: "robe" mesh_mid: "robe")");
    return Announce<UserEntity>(User, EEntityType::User,
                                "role_main_data { role_id: 7 occup_type: 1 } fashion_view { show_data { id: 10 } } " +
                                    fields);
}

void EntityWorld::Enter(const std::string& scene) {
    using namespace Common::ClientEvent;
    constexpr std::int32_t Id = 7;
    // The handler stays registered when Enter returns, so it shares ownership of the flag instead
    // of pointing into this call. It is registered before loading starts, so that even a load that
    // ends at once is noticed.
    const auto isThere = std::make_shared<bool>(false);
    ClientEventManager::GetInstance().RegisterEvent(CE_SceneLoadFinished,
                                                    EventDelegate([isThere](const ClientEvent&) { *isThere = true; }));
    // The id in the text must equal Id. Each call replaces the scene of the call before.
    AddSheet<Common::Config::CfgSceneSheet>("id: 7 " + scene);
    GameSceneManager::GetInstance().LoadSceneDirect(Id);
    while (!*isThere)
        Pass(0.1);
}

void EntityWorld::Pass(double seconds, double frame) {
    // Half a frame of tolerance keeps rounding errors in the sum from adding or losing a frame.
    // 0.1 seconds at 0.05 run while passed is below 0.075, which makes two frames; half a frame or
    // less makes none.
    for (double passed = 0; passed < seconds - frame / 2; passed += frame) {
        Common::ClientEvent::ClientEventManager::GetInstance().Update(static_cast<float>(frame));
        entities().UpdateAllEntities(engine::Clock::Time(), static_cast<float>(frame));
        Frame(frame);
    }
}
