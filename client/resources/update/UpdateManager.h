#pragma once

#include "client/core/base/SingleManager.h"
#include "client/resources/update/UpdateSteps.h"
#include "engine/base/Setting.h"
#include "schema/startup/update.pb.h"

namespace Ombrin {

enum class EAppUpdateType { EAppUpdate_None, EAppUpdate_Recommend, EAppUpdate_Force };

// Asks the update service whether the application or the resources are out of date, and keeps its answers for the
// other steps. Without an answer nothing is.
class UpdateManager : public BaseSingle<UpdateManager> {
public:
    using AppUpdateInfoCallback = engine::Delegate<void(EAppUpdateType, std::int32_t version, std::int32_t size)>;

    static constexpr const char* m_PlatformKey = "android";
    // Seconds.
    static constexpr int REQUEST_TIMEOUT = 5;
    // What the client believes when the service does not answer. The project's settings change it.
    static inline engine::Setting<std::string> s_defaultAppUrl{"https://update.example.com/xj/update/v0.0.0.1.apk"};

    void OnInit() override { isInited = true; }

    void RequestAppUpdateInfo(AppUpdateInfoCallback callback);
    void RequestResUpdateInfo(engine::Delegate<void()> callback);

    // The last answers.
    const PBProto::PBMsgPublishUpdateInfoResponse& application() const { return m_Application; }
    const PBProto::PBMsgPublishResUpdateResponse& resources() const { return m_Resources; }
    bool need_update_res() const { return m_Resources.update_type() != 0; }

    // Whether so many bytes fit beside a reserve, as far as anybody knows.
    static bool IsLocalSpaceEnough(std::int64_t size);

private:
    using Query = std::vector<std::pair<std::string, std::string>>;
    using TextCallback = engine::Delegate<void(const std::string&)>;

    void LoadServerInfo();
    void OnRequestUpdateInfo(const std::string& url, const Query& query, TextCallback callback);
    void OnAppUpdateInfoResponse(const std::string& result, const AppUpdateInfoCallback& callback);
    void OnResUpdateInfoResponse(const std::string& result);

    PBProto::PBMsgPublishUpdateInfoResponse m_Application;
    PBProto::PBMsgPublishResUpdateResponse m_Resources;
    // Of the server that was active when the application was asked for.
    std::int32_t mActiveServerGid = 0;
    std::string mActiveServerType;
};

}
