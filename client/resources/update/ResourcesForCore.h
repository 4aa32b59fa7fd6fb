#pragma once

#include "client/resources/preload/LoadingForCore.h"
#include "engine/frame/Task.h"

namespace Ombrin {

// Lets the core, the network and the platform, which stand below, start and update the client and ask for its servers.
class ResourcesForCore : public LoadingForCore {
public:
    void LoadPlatFromInfo() override;
    void StartLoadServiceConf(engine::Delegate<void(int)> loaded) override;
    const ADIDConfig* Channel() override;
    std::string ChannelXml() override;
    VersionFacts Versions() override;
    std::string UpdateCheckUrl() override;
    const std::vector<PbCfgPublishVersionLimit>* ServerLimits() override;

    void StartUpdate() override;
    void CheckNeedBackgroundUpdateApp() override;
    std::int32_t UpdatedResVersion() override;
    void ClearMiniUpdate() override;
    std::string ConfigFolder() override;

    bool IsMiniClient() override;
    bool IsUpdateDirectChosen() override;
    void TakeMiniClientSetting() override;
    void StartMiniUpdate() override;
    void PauseMiniUpdate(bool pause) override;
    void ClearMiniClient() override;
    int DownloadAllLevel() override;
    bool ForceDownloadAllRes(engine::Delegate<void(bool, const engine::ValueList&)> ended) override;
    void ClearForceDownloadInfo() override;
    bool CheckLocalSpaceForDownload() override;
    bool CheckResExistByPath(const std::string& path, std::vector<std::string>& missing, bool checkDep) override;
    void RaiseResPriority(const std::vector<std::string>& paths) override;

    ServerFacts ActiveServer() override;
    void SelectServer(std::int32_t serverId, const std::string& name, const std::string& openTime) override;
    void SetGameId(std::uint32_t gameId) override;
    std::uint32_t GameId() override;
    bool IsFirstGame() override;
    std::string GetLoginSecurityURL(const std::string& token) override;
    void RequestRoleList(const std::string& account, const std::string& channel) override;
    std::string ServerListBytes() override;
    std::string RoleListBytes() override;
    void RequestNotices() override;
    std::string NoticeBytes() override;
    std::optional<ServerFacts> ServerByGatewayId(std::int32_t id) override;
    std::optional<ServerFacts> ServerById(std::int32_t id) override;

protected:
    void AskToReadManifestAgain(engine::Delegate<void()> again) override;

private:
    engine::Task ReadManifestWhenAsked(engine::Delegate<void()> again);

    // As the core knows it.
    ADIDConfig m_Channel;
};

}
