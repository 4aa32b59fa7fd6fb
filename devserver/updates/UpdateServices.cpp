/*
 * Serves what a client asks for while it starts: start-up files, answers of the update service,
 * and packages with their lists. SetAddress and Publish fill the maps from which the handlers
 * answer, and Answer changes single members later. Both run under m_lock, so a request sees a
 * release as a whole or not at all. The paths of requests gather until TakeRequests fetches them.
 */
#include "devserver/updates/UpdateServices.h"

#include "client/resources/filelist/FileListFiles.h"
#include "engine/base/Text.h"
#include "engine/files/File.h"
#include "engine/files/Path.h"

using engine::Json;

namespace {

// Publish stores the same list under both names.
constexpr const char* ListNames[] = {"newfilelist", "newfilelist1"};

// The path has to begin with the folder, which the end points see to: "/startup/a.txt" below
// "/startup/" is "a.txt".
std::string Below(const std::string& path, std::string_view folder) {
    return path.substr(folder.size());
}

}

std::vector<EndPoint> UpdateServices::EndPoints() {
    // Wraps a handler so that its path is noted and it runs with m_lock held. Such a handler must
    // not lock again, as the mutex isn't recursive. "/answer" stays outside because Answer takes
    // the lock itself.
    const auto point = [this](const char* path, HttpServer::Handler answer) {
        return faults.Over({path, [this, answer](const HttpRequest& request) {
                                const std::lock_guard guard(m_lock);
                                m_requests.push_back(request.path);
                                return answer(request);
                            }});
    };
    return {
        point("/startup/", [this](const HttpRequest& request) { return StartUpFile(request); }),
        point("/update/", [this](const HttpRequest& request) { return CheckVersion(request); }),
        point("/resources/DataAndroid/",
              [this](const HttpRequest& request) { return Package(Below(request.path, "/resources/DataAndroid/")); }),
        point("/standby/DataAndroid/",
              [this](const HttpRequest& request) { return Package(Below(request.path, "/standby/DataAndroid/")); }),
        point("/qj/role_list", [](const HttpRequest&) { return HttpAnswer{.body = R"({"return_code":0})"}; }),
        faults.Orders(),
        {"/answer", [this](const HttpRequest& request) { return TakeAnswers(request); }},
    };
}

void UpdateServices::SetAddress(const std::string& server) {
    const std::lock_guard guard(m_lock);
    m_server = server;
    // Creates the entries for these two questions. As long as a question has no entry,
    // CheckVersion answers 404 and TakeAnswers 400.
    m_answers["application"].Set("enable_mini", true);
    // Both addresses lead to the same packages.
    m_answers["resources"].Set("res_url", server + "/resources").Set("standy_res_url", server + "/standby");
    m_answers["resources"].Set("retry_times", 1).Set("update_mode", int(Ombrin::Update_CRCORMD5));
    m_answers["resources"].Set("download_size_warn", 100);
}

void UpdateServices::Publish(Release release, std::int32_t version) {
    // Has to come before the packages are moved out of the release.
    const Ombrin::FileList list = release.List();
    const std::lock_guard guard(m_lock);
    // Packages of the release before are dropped, not merged.
    m_files = std::move(release.packages);
    for (const char* name : ListNames)
        m_files[name] = Ombrin::MakeFileListPackage(name, list);
    m_version = version;
}

void UpdateServices::Answer(const std::string& question, const std::string& member, Json value) {
    const std::lock_guard guard(m_lock);
    m_answers[question].Set(member, std::move(value));
}

std::vector<std::string> UpdateServices::TakeRequests() {
    const std::lock_guard guard(m_lock);
    return std::exchange(m_requests, {});
}

HttpAnswer UpdateServices::StartUpFile(const HttpRequest& request) const {
    const auto path = engine::SafePath(m_startUpFolder, Below(request.path, "/startup/"));
    const auto text = path && engine::FileExists(*path) ? engine::ReadFile(*path) : std::nullopt;
    // The address is filled in at each request, so the files on disk keep their placeholder and a
    // later SetAddress takes effect at once.
    return text ? HttpAnswer{.body = engine::ReplaceAll(*text, "SERVER", m_server)} : HttpAnswer{.status = 404};
}

HttpAnswer UpdateServices::Package(const std::string& name) const {
    const auto file = m_files.find(name);
    return file == m_files.end() ? HttpAnswer{.status = 404} : HttpAnswer{.body = file->second};
}

HttpAnswer UpdateServices::CheckVersion(const HttpRequest& request) const {
    const std::string question = Below(request.path, "/update/");
    const auto answer = m_answers.find(question);
    if (answer == m_answers.end())
        return {.status = 404};
    // A copy, so that the members set below don't stay in m_answers.
    Json reply = answer->second;
    if (question == "resources") {
        // A version that is absent or no number counts as 0.
        const std::int64_t installed = engine::ParseInteger(ReadQuery(request.query)["resVersion"]).value_or(0);
        // Set last, so these two win over members given through Answer. Any difference asks for an
        // update, even a newer client: with 5 published, 5 gets the type 0, while 4 and 6 get 1.
        reply.Set("res_version", m_version).Set("update_type", installed != m_version ? 1 : 0);
    }
    return {.body = reply.Dump()};
}

HttpAnswer UpdateServices::TakeAnswers(const HttpRequest& request) {
    // Questions are taken in the order of their keys. At the first that is unknown or can't be
    // parsed this stops with 400, and the members set before it stay.
    for (const auto& [question, text] : ReadQuery(request.query)) {
        const auto members = Json::Parse(text);
        if (!members || !m_answers.contains(question))
            return {.status = 400};
        for (const auto& [member, value] : members->Fields())
            Answer(question, member, value);
    }
    return {};
}
