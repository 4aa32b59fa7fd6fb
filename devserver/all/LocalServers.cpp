/*
 * Turns the content folder, the packages and the file of players into what the game server needs,
 * and builds the web servers around a running game. A world that can't be read, or a ground that
 * is named and can't be found, throws and ends the start; players that can't be read or written
 * are only logged. ReadRulebook takes the world that ReadWorld gave, to know which grounds to
 * fetch. WebServers gathers the end points of its services into one handler, and its server passes
 * requests to Answer.
 */
#include "devserver/all/LocalServers.h"

#include <filesystem>

#include <google/protobuf/text_format.h>

#include "engine/assets/AssetAddress.h"
#include "engine/assets/PackageFile.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/files/File.h"
#include "engine/navigation/NavigationFile.h"
#include "tools/config/SourceText.h"
#include "tools/references/References.h"

namespace {

// The cast holds because ReadRecords is given the descriptor of this same Record; the two must
// change together.
template <class Record>
std::vector<Record> ReadSheet(const std::string& contentFolder, const std::string& name) {
    std::vector<Record> records;
    for (const Ombrin::Tools::SourceRecord& each :
         Ombrin::Tools::ReadRecords(contentFolder + "/config/sheet_config/" + name + ".txt", Record::descriptor()))
        records.push_back(static_cast<const Record&>(*each.record));
    return records;
}

// A file that can't be read and one that can't be parsed throw the same std::runtime_error, the
// type that ReadPlayers catches.
template <class Record>
Record ReadText(const std::string& path) {
    Record record;
    const auto text = engine::ReadFile(path);
    if (!text || !google::protobuf::TextFormat::ParseFromString(*text, &record))
        throw std::runtime_error(path + " describes no " + Record::descriptor()->name());
    return record;
}

// Every step yields nothing once the one before it has failed, so the one test at the end covers a
// bad address, a missing package, a missing file and bytes that can't be read.
std::shared_ptr<const engine::NavigationMesh> ReadGround(const std::string& address, const std::string& packages) {
    const auto place = engine::AssetAddress::Parse(address);
    const auto package = place ? engine::PackageFile::Open(packages + "/" + std::string(place->package)) : nullptr;
    const auto file = package ? package->Find(place->file) : std::nullopt;
    const auto bytes = file ? package->Read(*file) : std::nullopt;
    if (!bytes)
        throw std::runtime_error("there is no ground " + address);
    return std::make_shared<engine::NavigationMesh>(engine::DecodeNavigation(*bytes));
}

}

// The file is read twice: first beside the configuration, to check what it refers to, then for the
// record itself. All faults go into one exception, a line for each, so that one start shows them
// all.
DevServer::World ReadWorld(const std::string& path, const std::string& contentFolder) {
    References references;
    references.sources.ReadConfiguration(contentFolder + "/config/manifest.xml");
    references.sources.ReadRecord(path, DevServer::World::descriptor());
    if (const std::vector<std::string> faults = references.Faults(); !faults.empty())
        throw std::runtime_error(engine::Join(faults, "\n"));
    return static_cast<const DevServer::World&>(
        *Ombrin::Tools::ReadRecord(path, DevServer::World::descriptor()).record);
}

// A file that is there but can't be parsed counts as no players, so that it doesn't keep the
// server from starting.
DevServer::Players ReadPlayers(const std::string& path) {
    try {
        return engine::FileExists(path) ? ReadText<DevServer::Players>(path) : DevServer::Players();
    } catch (const std::runtime_error& error) {
        engine::LogError("The players of last time are forgotten: {0}", error.what());
        return {};
    }
}

// A failure is logged and not thrown: it comes when the game has ended, and nothing is left to
// stop.
void WritePlayers(const std::string& path, const DevServer::Players& players) {
    std::string text;
    google::protobuf::TextFormat::PrintToString(players, &text);
    if (std::string error; !engine::ReplaceFile(path, text, &error))
        engine::LogError("The players are forgotten: {0}", error);
}

// Without packages, or where a scene names no ground, the scene has no entry in the map.
Rulebook ReadRulebook(const std::string& contentFolder, const DevServer::World& world, const std::string& packages) {
    std::map<std::int32_t, std::shared_ptr<const engine::NavigationMesh>> grounds;
    for (const DevServer::Scene& scene : world.scene()) {
        if (scene.has_ground() && !packages.empty())
            grounds[scene.id()] = ReadGround(scene.ground(), packages);
    }
    return {.skills = ReadSheet<Rulebook::Skill>(contentFolder, "skill_logic"),
            .creatures = ReadSheet<Rulebook::CreatureKind>(contentFolder, "creature"),
            .looks = ReadSheet<Rulebook::CreatureLook>(contentFolder, "creature_art"),
            .states = ReadSheet<Rulebook::State>(contentFolder, "buff"),
            .things = ReadSheet<Rulebook::Thing>(contentFolder, "item"),
            .portals = ReadText<Ombrin::Common::Config::CfgScenePortalConfig>(
                contentFolder + "/config/xml_config/scene_portal_config.txt"),
            .grounds = std::move(grounds)};
}

WebServers::WebServers(GameServer& game, const std::string& startUpFiles, const std::string& packages,
                       std::int32_t version, int port, int voicePort)
    // The names and keys are those that the channel record gives the client.
    : m_players([&game](std::int32_t role, std::int32_t count) { game.GiveIngots(role, count); }, "sample-customers"),
      m_updates(startUpFiles), m_voices("lake-garden", "sample-voices", voicePort) {
    // It takes a while, and clients ask at once.
    m_updates.Publish(Release::FromFolder(packages), version);
    // The end points of the updates are taken as they are; those of the operator and of the
    // players go through the faults of the updates first.
    std::vector<EndPoint> endPoints = m_updates.EndPoints();
    for (std::vector<EndPoint> more : {m_operator.EndPoints(), m_players.EndPoints()})
        std::ranges::transform(more, std::back_inserter(endPoints),
                               [this](EndPoint& each) { return m_updates.faults.Over(std::move(each)); });
    endPoints.push_back(
        {"/checkout", [](const HttpRequest&) { return HttpAnswer{.body = std::filesystem::current_path().string()}; }});
    // With an error code the call doesn't throw: where the link can't be read, the body is empty.
    endPoints.push_back({"/input", [](const HttpRequest&) {
                             std::error_code none;
                             return HttpAnswer{.body = std::filesystem::read_symlink("/proc/self/fd/0", none).string()};
                         }});
    // The handler has to stand before the server starts, for requests may come from then on.
    m_answer = ByEndPoint(std::move(endPoints));
    m_server.emplace([this](const HttpRequest& request) { return Answer(request); }, port);
    // The address is known only now, since port 0 leaves the choice to the system.
    m_updates.SetAddress(m_server->Address());
    engine::LogInfo("The web servers answer at {0}, with version {1} of the resources", m_server->Address(), version);
}

// Refusals, from status 400 on, are logged even while requests aren't shown.
HttpAnswer WebServers::Answer(const HttpRequest& request) const {
    HttpAnswer answer = m_answer(request);
    if (answer.status >= 400)
        engine::LogWarning("The web servers refuse {0}: {1}", request.path, answer.status);
    else if (m_showsRequests)
        // The rest of a query may be a secret.
        engine::LogInfo("{0} {1}", request.path, ReadQuery(request.query)["action_id"]);
    return answer;
}
