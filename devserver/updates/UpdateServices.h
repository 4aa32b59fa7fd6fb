#pragma once

#include <mutex>

#include "devserver/web/Faults.h"
#include "engine/base/Json.h"
#include "tools/release/Release.h"

// What the operator's web servers hold for a start: the start-up files, the server list, the update service and the
// resources.
//
//     /startup/...                           the files of content/startup
//     /update/application, /update/resources the update service
//     /resources/..., /standby/...           packages and their lists, twice
//     /qj/role_list                          an account without roles
//     /fault?...                             lets answers go wrong: see devserver/web/Faults.h
//     /answer?application={"update_type":1}  adds members to the update service's answers; "resources" has others
class UpdateServices {
public:
    Faults faults;

    // The folder of the start-up files. They name the server as "SERVER".
    explicit UpdateServices(std::string startUpFolder) : m_startUpFolder(std::move(startUpFolder)) {}

    // They refer to this object.
    std::vector<EndPoint> EndPoints();
    void SetAddress(const std::string& server);

    // The newest resources, and their version. Clients that have it need no update.
    void Publish(Release release, std::int32_t version);
    // Members that the update service's answers get besides.
    void Answer(const std::string& question, const std::string& member, engine::Json value);

    // The paths that were asked for since the last time.
    std::vector<std::string> TakeRequests();

private:
    HttpAnswer StartUpFile(const HttpRequest& request) const;
    HttpAnswer Package(const std::string& name) const;
    HttpAnswer CheckVersion(const HttpRequest& request) const;
    HttpAnswer TakeAnswers(const HttpRequest& request);

    const std::string m_startUpFolder;
    mutable std::mutex m_lock;
    std::string m_server;
    std::map<std::string, std::string> m_files;
    std::int32_t m_version = 0;
    std::map<std::string, engine::Json> m_answers;
    std::vector<std::string> m_requests;
};
