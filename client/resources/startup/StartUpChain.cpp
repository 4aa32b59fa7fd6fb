/*
 * Runs the start-up downloads as two coroutines that share the members of ServerManager.
 * LoadChannel reads the packaged addresses, finds the row of this channel, takes the channel's own
 * record and starts the game. LoadService then reads the server list addresses and the resource
 * version, and goes on to the server list. It relies on m_hasConfig, m_svrlName and
 * s_PlatFromConfig, so LoadChannel must have got that far before. Most files have several places,
 * which ReadFirst tries in order until one gives text.
 */
#include "client/config/XmlCfgManager.h"
#include "client/core/base/OmbrinGame.h"
#include "client/core/base/OwnChannel.h"
#include "client/core/neighbours/LoadingServices.h"
#include "client/core/neighbours/SdkServices.h"
#include "client/platform/telemetry/StartUpLogUtil.h"
#include "client/resources/loading/ResourcePath.h"
#include "client/resources/startup/ServerManager.h"
#include "client/resources/startup/SystemTexts.h"
#include "client/resources/web/WebAnswers.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

// The files that are read before there is a server list, one after the other.
namespace Ombrin {

using Common::XmlCfgManager;
using engine::LogInfo;

namespace {

constexpr int REQUEST_TIMEOUT = 10000;
constexpr int REQUEST_TIMEOUT_DES = 5000;
// Platform numbers have to stay below this, or they run into those of the next game.
constexpr int ChannelsPerGame = 1000;

std::string Packaged(const std::string& file) {
    return ResourcePath::wwwStreamingAssetsPath() + file;
}

void SetProgress(float progress) {
    LoadingServices::Get().SetLoadingProgress(progress);
}

// An empty or unreadable text leaves the record as it was, so defaults or earlier values stay in
// force.
template <class Record>
void Take(const std::string& xml, Record& record) {
    if (auto read = xml.empty() ? std::nullopt : XmlCfgManager::GetXmlConfigByText<Record>(xml))
        record = std::move(*read);
}

std::int64_t NumberOf(const std::string& text) {
    return engine::ParseInteger(text).value_or(0);
}

}

// One place where a file may stand, and what is reported around it.
struct ServerManager::Source {
    std::string address;
    const char* milestone = nullptr;
    // Below 0 the progress bar is left alone; 0 itself would be shown.
    float failedProgress = -1;
    const char* failedMilestone = nullptr;
    const char* failedText = nullptr;
};

// Both parameters are taken by value because the coroutine goes on after the caller's statement
// and needs them in its own frame. Each try overwrites the text, so it is empty at the end if all
// places failed.
engine::Task ServerManager::ReadFirst(std::vector<Source> sources, std::shared_ptr<std::string> text) {
    for (const Source& source : sources) {
        if (source.milestone)
            StartUpLogUtil::AddTavoLog(source.milestone);
        const WebText answer = ReadWebText(source.address, REQUEST_TIMEOUT_DES, true);
        co_await answer;
        *text = answer.Result();
        if (!text->empty())
            co_return;
        // The failure reports of a source come only after its own read gave nothing, before the
        // next source is tried.
        if (source.failedMilestone)
            StartUpLogUtil::AddTavoLog(source.failedMilestone);
        if (source.failedText)
            LogInfo("{0}", source.failedText);
        if (source.failedProgress >= 0)
            SetProgress(source.failedProgress);
    }
}

// True means only that the reading has begun; the result comes later through the members.
bool ServerManager::LoadPlatFromInfo() {
    StartTask(LoadChannel());
    return true;
}

engine::Task ServerManager::LoadChannel() {
    // Nothing can be loaded without these addresses, so the loop ends only with a readable file.
    while (true) {
        const WebText platform = ReadWebText(Packaged("platfrom_url.xml"), REQUEST_TIMEOUT);
        co_await platform;
        if (const auto addresses = XmlCfgManager::GetXmlConfigByText<StartUp::PlatFromURLConfig>(platform.Result())) {
            s_PlatFromConfig = *addresses;
            break;
        }
        // The answer itself is not looked at: it arrives only for "retry", and "exit" quits the
        // client.
        const engine::Pending<bool> retry = AskToRetry(ESystemText_UpdateFailed);
        co_await retry;
    }
    // Has to precede MatchChannel, which looks for m_channel.
    ReadChannelNumber();

    const std::string& main = s_PlatFromConfig.platformurl();
    const std::string& standby = s_PlatFromConfig.standbyplatformurl();
    const auto text = std::make_shared<std::string>();
    StartUpLogUtil::AddTavoLog("n10003");
    // The order is main address, standby, packaged copy. If the main one fails the bar goes to
    // 0.2, after the standby to 0.25, and in any case to 0.3 at the end.
    std::vector<Source> sources{
        {.address = use_local_xml ? Packaged("ch_ad.xml") : main + "ch_ad.xml", .failedProgress = 0.2f}};
    // Without a standby address only the bare file name would be left to ask for.
    if (!standby.empty())
        sources.push_back({.address = standby + "ch_ad.xml", .failedProgress = 0.25f});
    sources.push_back({.address = Packaged("ch_ad.xml")});
    engine::Task readingChannels = ReadFirst(std::move(sources), text);
    co_await std::move(readingChannels);
    SetProgress(0.3f);
    StartUp::PlatformSetting channels;
    Take(*text, channels);
    MatchChannel(channels);

    StartUpLogUtil::AddTavoLog("n10010");
    // The remote record is asked for only if a row matched, since m_adidName comes from that row.
    // Otherwise the packaged one is read at once.
    sources = {
        {.address = !use_local_xml && m_hasConfig ? main + m_adidName : Packaged("ad_id.xml"), .failedProgress = 0.4f}};
    if (!m_adidName.empty() && !standby.empty())
        sources.push_back(
            {.address = standby + m_adidName, .failedMilestone = "n10013", .failedText = "Load standby ad_id error "});
    sources.push_back({.address = Packaged("ad_id.xml")});
    engine::Task readingRecord = ReadFirst(std::move(sources), text);
    co_await std::move(readingRecord);
    // Comes before StartGame, so that the game starts with the record of its channel. An
    // unreadable record does not stop the start.
    TakeChannelRecord(*text);
    if (OmbrinGame* const game = OmbrinGame::Instance())
        game->StartGame();
}

void ServerManager::ReadChannelNumber() {
    SdkServices& sdk = SdkServices::Get();
    const std::int64_t game = NumberOf(sdk.getGID()), platform = NumberOf(sdk.getPID());
    // Game 12 and platform 34 give "12034". If either is missing or not above 0, the channel is
    // empty.
    m_channel = game > 0 && platform > 0 ? std::to_string(game * ChannelsPerGame + platform) : "";
    m_appId = std::to_string(std::max(sdk.getAppID(), 0));
    LogInfo("m_channel +++++++++++++++    {0}m_appId +++++++++++++++    {1}", m_channel, m_appId);
}

void ServerManager::MatchChannel(const StartUp::PlatformSetting& channels) {
    // Compared as numbers, so "012034" matches "12034". Rows without an id are left out first,
    // since they would count as 0 and so equal an empty m_channel.
    const auto* const own = FindFirst(channels.ch_ad(), [this](const StartUp::ChannelAddressInfo& channel) {
        return !channel.ch_id().empty() && NumberOf(channel.ch_id()) == NumberOf(m_channel);
    });
    // Without a match the names and m_hasConfig keep their values, and the later steps turn to
    // packaged files.
    if (own) {
        m_adidName = own->ad_id();
        m_svrlName = own->srvlist_url_release();
        m_hasConfig = true;
    }
    LogInfo("OnLoadAdId ad_id-{0} srvlist_url-{1} hasConfig-{2}", m_adidName, m_svrlName, m_hasConfig);
}

void ServerManager::TakeChannelRecord(const std::string& xml) {
    auto record = xml.empty() ? std::nullopt : XmlCfgManager::GetXmlConfigByText<StartUp::ADIDConfig>(xml);
    if (!record)
        return;
    // A published client logs in through its channel, whatever the file says.
    record->set_xjuser(false);
    OwnChannel() = std::move(*record);
    // The text is kept as it was read, so its xjuser can differ from the one in OwnChannel.
    s_ADIDConfig_xml = xml;
    if (OmbrinGame* const game = OmbrinGame::Instance())
        game->SetChannelUrl2Lua(OwnChannel().channelinfourl());
}

bool ServerManager::StartLoadServiceConf(ServerDelegate callback) {
    // Stored before the task starts, because LoadService calls it.
    onServiceDelegate = std::move(callback);
    StartTask(LoadService());
    return true;
}

engine::Task ServerManager::LoadService() {
    const std::string packaged = Packaged("srvlist_url_release.xml");
    // A matched row may still lack a server list name; then the packaged file comes first as well.
    const std::string first =
        m_hasConfig && !m_svrlName.empty() ? s_PlatFromConfig.platformurl() + m_svrlName : packaged;
    LogInfo("in LoadSrvListUrl url:{0}", first);
    std::vector<Source> sources{
        {.address = first, .milestone = "n10017", .failedProgress = 0.75f, .failedText = "Load srvlist_url error "}};
    if (m_hasConfig && !m_svrlName.empty())
        sources.push_back({.address = s_PlatFromConfig.standbyplatformurl() + m_svrlName,
                           .failedMilestone = "n10020",
                           .failedText = "Load standby srvlist_url error "});
    // Without a config the packaged file is already the first source and need not be added again.
    if (m_hasConfig)
        sources.push_back({.address = packaged, .milestone = "n10023"});
    const auto text = std::make_shared<std::string>();
    engine::Task readingAddresses = ReadFirst(std::move(sources), text);
    co_await std::move(readingAddresses);
    Take(*text, m_srvListSetting);

    SetProgress(0.8f);
    StartUpLogUtil::AddTavoLog("n10024");
    const WebText version = ReadWebText(Packaged("res_version.xml"), REQUEST_TIMEOUT);
    co_await version;
    SetProgress(0.85f);
    // A missing version is only logged. The chain goes on with the m_resVersion it had.
    if (version.Result().empty())
        LogInfo("LoadResVersionConfig error ! ");
    Take(version.Result(), m_resVersion);
    // The listener is told before the server list is loaded, so it can't count on servers yet.
    onServiceDelegate(PLATFORM_INFO_LOADED);
    co_await LoadServerList();
}

}
