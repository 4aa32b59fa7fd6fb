#include "devserver/updates/UpdateServices.h"

#include "client/resources/filelist/FileListFiles.h"
#include "engine/base/Text.h"
#include "engine/files/File.h"
#include "engine/files/Path.h"

using engine::Json;

namespace {

constexpr const char* ListNames[] = {"newfilelist", "newfilelist1"};

std::string Below(const std::string& path, std::string_view folder) {
    return path.substr(folder.size());
}

}

std::vector<EndPoint> UpdateServices::EndPoints() {
    const auto point = [this](const char* path, std::function<HttpAnswer(const HttpRequest&)> answer) {
        return EndPoint{path, [this, answer](const HttpRequest& request) { return Checked(request, answer); }};
    };
    return {
        point("/startup/", [this](const HttpRequest& request) { return StartUpFile(request); }),
        point("/update/", [this](const HttpRequest& request) { return CheckVersion(request); }),
        point("/resources/DataAndroid/",
              [this](const HttpRequest& request) { return Package(Below(request.path, "/resources/DataAndroid/")); }),
        point("/standby/DataAndroid/",
              [this](const HttpRequest& request) { return Package(Below(request.path, "/standby/DataAndroid/")); }),
        point("/qj/role_list", [](const HttpRequest&) { return HttpAnswer{.body = R"({"return_code":0})"}; }),
        {"/fault", [this](const HttpRequest& request) { return TakeFault(request); }},
        {"/answer", [this](const HttpRequest& request) { return TakeAnswers(request); }},
    };
}

void UpdateServices::SetAddress(const std::string& server) {
    const std::lock_guard guard(m_lock);
    m_server = server;
    m_answers["application"].Set("enable_mini", true);
    m_answers["resources"].Set("res_url", server + "/resources").Set("standy_res_url", server + "/standby");
    m_answers["resources"].Set("retry_times", 1).Set("update_mode", int(Ombrin::Update_CRCORMD5));
    m_answers["resources"].Set("download_size_warn", 100);
}

void UpdateServices::Publish(Release release, std::int32_t version) {
    const Ombrin::FileList list = release.List();
    const std::lock_guard guard(m_lock);
    m_files = std::move(release.packages);
    for (const char* name : ListNames)
        m_files[name] = Ombrin::MakeFileListPackage(name, list);
    m_version = version;
}

void UpdateServices::Answer(const std::string& question, const std::string& member, Json value) {
    const std::lock_guard guard(m_lock);
    m_answers[question].Set(member, std::move(value));
}

void UpdateServices::Add(Fault fault) {
    const std::lock_guard guard(m_lock);
    m_faults.push_back(std::move(fault));
}

void UpdateServices::Mend() {
    const std::lock_guard guard(m_lock);
    m_faults.clear();
}

std::vector<std::string> UpdateServices::TakeRequests() {
    const std::lock_guard guard(m_lock);
    return std::exchange(m_requests, {});
}

HttpAnswer UpdateServices::Checked(const HttpRequest& request,
                                   const std::function<HttpAnswer(const HttpRequest&)>& answer) {
    const std::lock_guard guard(m_lock);
    m_requests.push_back(request.path);
    HttpAnswer given = answer(request);
    for (Fault& fault : m_faults) {
        if (fault.times <= 0 || !request.path.starts_with(fault.path))
            continue;
        fault.times -= 1;
        std::string body = std::move(given.body);
        given = fault.answer;
        given.body = std::move(body);
        if (fault.isDamaged && !given.body.empty())
            given.body[given.body.size() / 2] ^= 1;
        break;
    }
    return given;
}

HttpAnswer UpdateServices::StartUpFile(const HttpRequest& request) const {
    const auto path = engine::SafePath(m_startUpFolder, Below(request.path, "/startup/"));
    const auto text = path && engine::FileExists(*path) ? engine::ReadFile(*path) : std::nullopt;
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
    Json reply = answer->second;
    if (question == "resources") {
        const std::int64_t installed = engine::ParseInteger(ReadQuery(request.query)["resVersion"]).value_or(0);
        reply.Set("res_version", m_version).Set("update_type", installed != m_version ? 1 : 0);
    }
    return {.body = reply.Dump()};
}

HttpAnswer UpdateServices::TakeFault(const HttpRequest& request) {
    auto values = ReadQuery(request.query);
    const auto number = [&](const char* key) { return engine::ParseInteger(values[key]); };
    Fault fault{.path = values["path"], .times = static_cast<int>(number("times").value_or(INT_MAX))};
    fault.isDamaged = number("damaged").value_or(0) != 0;
    fault.answer.status = static_cast<int>(number("status").value_or(200));
    fault.answer.ignoresRange = number("ignoresRange").value_or(0) != 0;
    fault.answer.cutAfter = number("cutAfter");
    fault.answer.stallAfter = number("stallAfter");
    fault.answer.bytesPerSecond = static_cast<std::size_t>(number("bytesPerSecond").value_or(0));
    if (fault.times == 0)
        Mend();
    else
        Add(std::move(fault));
    return {};
}

HttpAnswer UpdateServices::TakeAnswers(const HttpRequest& request) {
    for (const auto& [question, text] : ReadQuery(request.query)) {
        const auto members = Json::Parse(text);
        if (!members || !m_answers.contains(question))
            return {.status = 400};
        for (const auto& [member, value] : members->Fields())
            Answer(question, member, value);
    }
    return {};
}
