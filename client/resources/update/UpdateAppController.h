#pragma once

#include "client/resources/web/DownloadPace.h"
#include "engine/base/Setting.h"
#include "engine/life/Delegate.h"
#include "engine/object/Component.h"
#include "engine/web/Web.h"

namespace Ombrin {

// Fetches a new application and hands it to the system's installer: while the player waits, or in the background, over
// Wi-Fi only, for the next start to offer. Both go on where an earlier run ended. The version, size and check sum of a
// whole download are stored, so that it is known again.
class UpdateAppController : public engine::Component {
public:
    enum ErrorCode { ERR_HTTP_REQUEST = -1, ERR_DOWNLOAD_APP = -2, ERR_WRITE_APP = -3, ERR_NO_ENOUGH_SPACE = -4 };

    // For the background: bytes in each 25 ms, MB that stay free, and how many requests may fail.
    static inline engine::Setting<std::int32_t> s_MaxReadStreamSize{256};
    static inline engine::Setting<std::int32_t> s_NeedExtraSpaceSize{200};
    static inline engine::Setting<std::int32_t> s_TryRequestHttpMaxCnt{3};
    // Frames between two looks at the network.
    static inline engine::Setting<std::int32_t> s_CheckNetInterval{100};

    // An application is downloaded and installed. Anything else opens in the browser, and then this gives false: the
    // player comes back.
    bool OpenUpdateURL(const std::string& url);
    void RetryUpdateApp() { OpenUpdateURL(m_updateAppUrl); }

    // The size is in MB.
    void StaBackgroundUpdateApp(const std::string& url, std::int32_t appSize, engine::Delegate<void()> callback);
    // Whether the whole application of this version has been downloaded. With `checkDel` older ones are deleted.
    static bool CheckEnableInstallLatestApp(const std::string& url, std::int32_t version, bool checkDel);

    // Where the application of this address is kept. Empty for one without a usable file name.
    static std::string LocalAppFilePath(const std::string& url);
    // Hands it to the installer and quits.
    void Install(const std::string& filePath);

    // Bytes that are there, also while the download rests, and all of them once the server has told.
    std::int64_t curDownloadAppPos() const { return m_curDownloadAppPos; }
    std::int64_t totalDownloadSize() const { return m_totalDownloadSize; }

    void EachFrame() override;

private:
    enum class Work { None, Foreground, Background };

    void StartCall();
    void WatchForeground();
    void WatchBackground();
    void PauseUpdate(bool pause);
    void UpdateComplete(int code);
    engine::Task InstallApp(std::string filePath);

    Work m_work = Work::None;
    std::string m_updateAppUrl, m_localAppFilePath;
    std::int32_t m_version = 0;
    engine::WebCall m_call;
    std::int64_t m_curDownloadAppPos = 0, m_totalDownloadSize = 0;

    std::int32_t m_updateAppSize = 0;
    int m_tryRequestHttpCount = 0;
    double m_nextStart = 0;
    bool m_isPauseUpdate = true;
    int m_updateFrame = 0;
    std::shared_ptr<DownloadPace> m_pace = std::make_shared<DownloadPace>();
    engine::Delegate<void()> m_onBackgroundUpdateEnd;
};

}
