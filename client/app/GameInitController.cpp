/*
 * Brings the client from the loading screen to its first view, spread over many frames so that the
 * screen keeps moving. InitAsync sets the order: resources, configurations, optional preloading of
 * XML files and sheets, services, managers, then message handlers and camera. The long parts write
 * their share into progress fields, which EachFrame adds up and sends to the loading panel while
 * m_initing is set. At the end the callback given to Init is called.
 */
#include "client/app/GameInitController.h"

#include <span>

#include "client/app/ManagerList.h"
#include "client/characters/shadows/SimpleShadowMgr.h"
#include "client/config/SheetCfgManager.h"
#include "client/config/XmlCfgManager.h"
#include "client/core/base/NativeTime.h"
#include "client/entities/combat/FightMsgHandler.h"
#include "client/entities/drops/PropsMsgHandler.h"
#include "client/entities/manager/EntityMsgHandler.h"
#include "client/net/login/LoginMsgHandler.h"
#include "client/net/manager/MsgHeartbeatManager.h"
#include "client/platform/share/LocalNotificationManager.h"
#include "client/platform/voice/VoiceManager.h"
#include "client/quality/OmbrinAdapterSetting.h"
#include "client/resources/loading/ResourcePath.h"
#include "client/resources/loading/ResourceProcessor.h"
#include "client/resources/preload/PreloadResManager.h"
#include "client/resources/startup/SystemTexts.h"
#include "client/ui/framework/widgets/buttons/UIAudioManager.h"
#include "client/ui/loading/UILoadingPanel.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/cutscenes/CinemaManager.h"
#include "client/world/ways/FlyManager.h"
#include "engine/base/Log.h"
#include "schema/config/preload.pb.h"

namespace Ombrin {

using Common::SheetCfgManager;
using Common::XmlCfgManager;
using Common::Resource::ResourceProcessor;

namespace {

// A frame ends after every item whose index is a multiple of this.
constexpr std::size_t FRAME_MGR_COUNT = 3;
// Used like FRAME_MGR_COUNT: of 12 sheets, those with index 0, 5 and 10 end a frame.
constexpr int FRAME_SHEET_COUNT = 5;

// A named piece of work without arguments, for the tables below.
struct Step {
    const char* name;
    void (*run)();
};

// The two configuration managers come first, ahead of the entries for preloading and device
// settings.
constexpr Step Configurations[] = {
    {"XmlCfgManager", [] { XmlCfgManager::GetInstance().OnInit(ResourcePath::persistentConfPath()); }},
    {"SheetCfgManager", [] { SheetCfgManager::GetInstance().OnInit(ResourcePath::persistentConfPath()); }},
    {"PreloadResManager", [] { PreloadResManager::GetInstance().PreLoadCreatePlayerRes(); }},
    {"OmbrinAdapterSetting", &OmbrinAdapterSetting::Init},
};

// Where an entry only calls GetInstance, the call itself is the point: it brings the service into
// being now and not at its first use.
constexpr Step Services[] = {
    {"LocalNotificationManager", [] { LocalNotificationManager::GetInstance().Init(); }},
    {"NativeTime", [] { NativeTime::GetInstance(); }},
    {"UIAudioManager", [] { UIAudioManager::GetInstance(); }},
    {"CinemaManager", [] { Common::CinemaManager::GetInstance(); }},
    {"VoiceManager", [] { Common::VoiceManager::GetInstance(); }},
};

// Turns a handler type into a plain function, so that it fits into a Step.
template <class Handler>
void Register() {
    engine::Service<Handler>::Get().RegisterMsgHandler();
}

constexpr Step MessageHandlers[] = {
    {"LoginMsgHandler", &Register<MsgHandle::LoginMsgHandler>},
    {"EntityMsgHandler", &Register<EntityMsgHandler>},
    {"FightMsgHandler", &Register<FightMsgHandler>},
    {"HeartbeatMsgHandler", &Register<MsgHandle::HeartbeatMsgHandler>},
    {"PropsMsgHandler", &Register<PropsMsgHandler>},
    {"FlyMsgHandler", &Register<FlyMsgHandler>},
};

// Each step is guarded separately, so one that fails does not keep the rest from running.
void Run(std::span<const Step> steps) {
    for (const Step& step : steps)
        engine::Guarded(step.name, step.run);
}

constexpr Step FirstView[] = {
    {"message handlers", [] { Run(MessageHandlers); }},
    {"SimpleShadowMgr", [] { SimpleShadowMgr::GetInstance().ShowShadow(true); }},
    {"CameraControl", [] { CameraControl::Tell<&CameraControl::ChangeCameraState>("Normal", false); }},
};

}

// The flag and the callback are set before the task starts, because InitAsync uses both.
void GameInitController::Init(engine::Delegate<void()> callback) {
    m_initing = true;
    m_callback = std::move(callback);
    StartTask(InitAsync());
}

// The weights add up to 1. With shaders and XML done, half of the sheets and no manager yet, the
// result is 0.3 + 0.3 + 0.15 = 0.75.
float GameInitController::progress() const {
    return 0.3f * ResourceProcessor::GetInstance().shader_progress() + 0.3f * m_progressXml + 0.3f * m_progressProto +
           0.1f * m_progressManager;
}

void GameInitController::EachFrame() {
    if (m_initing)
        UILoadingPanel::Tell<&UILoadingPanel::SetLoadingProgress>(progress());
}

// Without the list of the packages nothing can go on.
engine::Task GameInitController::InitResources() {
    // Repeats until the resources are read. After a failure it waits for the answer to the retry
    // question, and then starts again with a fresh state.
    for (bool isRead = false; !isRead;) {
        // Shared between this coroutine and the callback, since the callback may come in a later
        // frame.
        const auto reading = std::make_shared<engine::PendingState<bool>>();
        ResourceProcessor::GetInstance().InitResources(
            engine::Delegate<void(bool)>([reading](bool isFine) { reading->Finish(isFine); }));
        const engine::Pending<bool> read(reading);
        co_await read;
        isRead = read.Result();
        if (!isRead) {
            const engine::Pending<bool> retry = AskToRetry(ESystemText_UpdateFailed);
            co_await retry;
        }
    }
}

engine::Task GameInitController::InitAsync() {
    co_await InitResources();
    // Has to run before the next line, because OmbrinAdapterSetting::Init is one of these steps.
    Run(Configurations);
    // Without a quality entry for the device both kinds of preloading are off.
    const auto* const device = OmbrinAdapterSetting::s_HardQuality();
    s_enableXml = device && device->preload_xml();
    s_enableInitSheet = device && device->preload_sheet();
    if (s_enableXml)
        co_await InitXml();
    if (s_enableInitSheet)
        co_await InitSheets();
    Run(Services);
    co_await InitManagers();
    Run(FirstView);
    // Cleared before the callback, so EachFrame sends no more progress once the game goes on.
    m_initing = false;
    m_callback();
}

engine::Task GameInitController::InitXml() {
    const std::vector<std::string> names = XmlCfgManager::GetInstance().GetAllXmlList();
    if (!names.empty()) {
        co_await engine::NextFrame();
        co_await engine::NextFrame();
    }
    for (std::size_t i = 0; i < names.size(); ++i) {
        XmlCfgManager::GetInstance().GetXmlConfigByName(names[i]);
        // Counts the file just read: with four files the steps are 0.25, 0.5, 0.75 and 1.
        m_progressXml = static_cast<float>(i + 1) / static_cast<float>(names.size());
        co_await engine::NextFrame();
    }
    m_progressXml = 1;
}

engine::Task GameInitController::InitSheets() {
    const auto& list = Common::Configuration<Common::Config::CfgPreloadSheetConfig>("preload_sheet_cfg");
    for (int i = 0; i < list.sheet_info_size(); ++i) {
        const auto& sheet = list.sheet_info(i);
        const RecordType* const type = FindRecordType(sheet.sheet_type());
        // Entries with id 0 or an unknown type are passed over, but still count for the progress.
        if (sheet.sheet_id() != 0 && type)
            SheetCfgManager::GetInstance().GetSheetConfigByID(sheet.sheet_id(), sheet.sheet_name(), type);
        // Uses the index itself, so four sheets give 0, 0.25, 0.5 and 0.75; the line after the
        // loop sets 1, also for an empty list.
        m_progressProto = static_cast<float>(i) / static_cast<float>(list.sheet_info_size());
        if (i % FRAME_SHEET_COUNT == 0)
            co_await engine::NextFrame();
    }
    m_progressProto = 1;
}

engine::Task GameInitController::InitManagers() {
    // The list has to be filled before Get reads it.
    ManagerList::Fill();
    const ManagerList::Managers managers = ManagerList::Get();
    for (std::size_t i = 0; i < managers.size(); ++i) {
        SingleManager& manager = *managers[i];
        // The game root has begun with the client's states long ago.
        if (!manager.isInited && !manager.isIniting) {
            // Set before OnInit, so the manager already counts as being initialised while its own
            // code runs.
            manager.isIniting = true;
            engine::Guarded(manager.Describe(), [&manager] { manager.OnInit(); });
        }
        // Managers that were skipped move the progress on as well.
        m_progressManager = static_cast<float>(i) / static_cast<float>(managers.size());
        if (i % FRAME_MGR_COUNT == 0)
            co_await engine::NextFrame();
    }
    m_progressManager = 1;
}

}
