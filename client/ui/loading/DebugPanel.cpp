/*
 * Gathers facts about the device, the build, the versions and the servers into one text and shows
 * it in a panel. ShowDebugInfos is the way in: it activates the object and fills the text widget,
 * and the close button only deactivates the object, so it can be opened again.
 */
#include "client/ui/loading/DebugPanel.h"

#include "client/characters/graphics/DevicesLevel.h"
#include "client/core/base/OwnChannel.h"
#include "client/platform/android/PluginTool.h"
#include "client/resources/filelist/FileList.h"
#include "client/resources/startup/ClientVersion.h"
#include "client/resources/startup/ServerManager.h"
#include "client/resources/update/UpdateManager.h"
#include "client/ui/framework/events/EventTriggerListener.h"
#include "engine/device/Application.h"
#include "engine/graphics/Graphics.h"

namespace Ombrin {

using engine::Format;

namespace {

// The enum value is the index, so the names must stand in the order of EFileSourceType, and a new
// value needs a name here.
std::string_view NameOf(EFileSourceType source) {
    static constexpr std::string_view names[] = {"EFileSource_None", "EFileSource_Web", "EFileSource_Cache",
                                                 "EFileSource_Local", "EFileSource_Failed"};
    return names[static_cast<std::size_t>(source)];
}

// Nobody but the service itself says which versions there are.
EFileSourceType UpdateSource() {
    // A message with nothing set has a size of 0, so any size above that means that details of the
    // application have arrived. Only two of the five sources can come out of this.
    return UpdateManager::GetInstance().application().ByteSizeLong() > 0 ? EFileSourceType::EFileSource_Web
                                                                         : EFileSourceType::EFileSource_None;
}

std::string DebugInfos() {
    const ServerManager& servers = ServerManager::instance();
    const UpdateManager& updates = UpdateManager::GetInstance();
    PluginTool& phone = PluginTool::instance();
    // Every value is read while this array is built, so the text is a snapshot. In the links {0}
    // stands twice, once as the target and once as the visible label.
    const std::string lines[] = {
        Format("hard_ware_level = {0}", DevicesLevel::NameOf(DevicesLevel::level())),
        Format("ServerListUrl = <a href={0}>{0}</a>", servers.srvListSetting().srvlisturl()),
        Format("UpdateControl source:{0}, ServerList source:{1}", NameOf(UpdateSource()),
               NameOf(servers.s_ServerSourceType)),
        Format("NoticeUrl = <a href={0}>{0}</a>", servers.noticeUrl()),
        Format("UpdateMode = {0}", FileListUtils::ModeName()),
        Format("BundleID = {0}, ADID = {1}, Version = {2}, BundleCode = {3}", engine::Application::Identifier(),
               OwnChannel().adid(), engine::Application::Version(), phone.GetBundleVersionCode()),
        Format("ClientAppVersion = {0}, ChannelLatestVersion = {1}", ClientVersion::clientVersionStr(),
               updates.application().client_version()),
        Format("ClientResVersion = {0}, ServerResVersion = {1}", ClientVersion::resVersion(),
               updates.resources().res_version()),
        Format("Screen width:{0} height:{1}", engine::Screen::Width(), engine::Screen::Height()),
        Format("MobileCPUInfo:{0}", phone.GetMobileCPUInfo()),
        Format("RomInfo:{0}", phone.GetRomSpace()),
        Format("CpuTemp:{0}", phone.GetMobileCPUTemp()),
    };
    std::string text;
    for (const std::string& line : lines)
        text += line + "\n";
    return text;
}

}

void DebugPanel::Created() {
    if (m_closeBtn)
        EventTriggerListener::Get(m_closeBtn->GetObject()).onClick.Add(engine::Bind(this, [this] {
            GetObject().SetActive(false);
        }));
}

void DebugPanel::ShowDebugInfos() {
    // The text is put together anew at each call, so temperature and free space are those of the
    // moment of opening and do not change while the panel stays open.
    GetObject().SetActive(true);
    if (m_infoText)
        m_infoText->SetText(DebugInfos());
}

// Nothing else in this class assigns these two references, so the methods above test them before
// use.
void DebugPanel::Fields(engine::FieldList& fields) {
    fields.Add("infoText", &DebugPanel::m_infoText);
    fields.Add("closeBtn", &DebugPanel::m_closeBtn);
}

}
