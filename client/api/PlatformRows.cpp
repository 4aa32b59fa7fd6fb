/*
 * Connects scripts to the services around the game: web requests, video transfer, portraits, the
 * channel's SDK, orders, payments, sharing and voice. A typical row gathers loose script arguments
 * into one request and hands it to a singleton fetched at the time of the call.
 * AddPlatformToScripts spreads the tables over three modules of Voltis: orders go to Util, web,
 * video and SDK rows to CallCorvaneFromLua, and payments, sharing and voice to PanelManager.
 * Recording and playing voice messages first pass IfHasVoice, which depends on the channel, while
 * live voice goes straight to its manager.
 */
#include "client/api/ApiTables.h"
#include "client/api/panels/PanelRow.h"
#include "client/core/base/OwnChannel.h"
#include "client/platform/reports/CrashReporter.h"
#include "client/platform/sdk/ZkSDKInterface.h"
#include "client/platform/services/ChargeManager.h"
#include "client/platform/services/ChargeOrders.h"
#include "client/platform/services/CustomerService.h"
#include "client/platform/share/CustomHeadManager.h"
#include "client/platform/share/DongbuManager.h"
#include "client/platform/share/ShareManager.h"
#include "client/platform/voice/GMEManager.h"
#include "client/resources/loading/ResourceManager.h"
#include "client/resources/startup/ServerManager.h"
#include "client/resources/web/DownLoadMgr.h"
#include "client/resources/web/WebRequestorManager.h"

namespace Ombrin {

namespace {

using Text = const std::string&;
using Texts = std::vector<std::string>;
using TextCallback = engine::Delegate<void(const std::string&)>;

// Goes with each LuaWebRequest. Scripts have no argument to choose another.
constexpr int RequestTimeout = 10000;

ZkSDKInterface& Sdk() {
    return ZkSDKInterface::Instance();
}
DongbuManager& Videos() {
    return DongbuManager::GetInstance();
}
ShareManager& Sharing() {
    return ShareManager::GetInstance();
}

void StartCrashReporter(Text version, Text user) {
    // A key of "0" marks a channel without crash reports, and InitBugly then does nothing.
    if (OwnChannel().ktappkey() != "0")
        CrashReporter::Get().Start({.version = version, .user = user});
}

LuaRows WebRows() {
    return {
        {"LuaWebRequest",
         [](Text path, WebRequestorManager::ResponseDelegate done) {
             WebRequestorManager::GetInstance().StartWebRequestEx(path, std::move(done), RequestTimeout, false);
         }},
        {"LuaDownLoad",
         [](int kind, Text url, int version, engine::Delegate<void(bool)> done) {
             DownLoadMgr::instance().DownLoad(kind, url, version, std::move(done));
         }},
        {"PreLoadLocalTexture",
         [](Text key, bool isPackaged) { Common::ResourceManager::LoadTexture(key, isPackaged); }},
    };
}

LuaRows VideoRows() {
    return {
        {"OnRequestUploadFile",
         [](Text url, Text fileKey, Text path, Texts keys, Texts values, TextCallback done) {
             // The lists arrive by value so that they can be moved into the request instead of
             // being copied again. The outcome comes later, through `done`.
             Videos().OnRequestUploadFile({url, fileKey, path, std::move(keys), std::move(values)}, std::move(done));
         }},
        {"RequestUploadFile",
         [](Text url, Text fileKey, Text path, Texts keys, Texts values, std::string& answer) {
             // The twin without a callback: the result is written to `answer` before the lambda
             // returns, so the script has it from the call itself.
             answer = Videos().RequestUploadFile({url, fileKey, path, std::move(keys), std::move(values)});
         }},
        {"GetUploadFileProgress", [](float& progress) { progress = Videos().GetUploadFileProgress(); }},
        {"StopUploadFile", [] { Videos().StopUploadFile(); }},
        {"RequestDongbuVideoStatus",
         [](Text url, Texts keys, Texts values, TextCallback done) {
             Videos().RequestDongbuVideoStatus(url, keys, values, std::move(done));
         }},
        {"OpenDialogSelVideo", [](Text, Text, TextCallback chosen) { Videos().OpenDialogSelVideo(std::move(chosen)); }},
        {"CheckDongbuAnimExit",
         [](Text fileId, Text url, DongbuManager::DownloadCallback done) {
             // With an empty id nothing is checked and `done` is dropped uncalled, so a script
             // must not wait for it.
             if (!fileId.empty())
                 Videos().CheckDongbuAnimExit(fileId, url, std::move(done));
         }},
        {"CheckDongbuVideoExit",
         [](Text fileId, LuaSwitch& isThere) { isThere = Videos().CheckDongbuVideoExit(fileId); }},
        {"GetDongbuVideoSavePath", WithOuts(&DongbuManager::GetDongbuVideoSavePath)},
        {"SaveDongbuVideo", [](Text fileId) { Videos().SaveDongbuVideo(fileId); }},
        {"DownloadDongbuVideo",
         [](Text fileId, Text url, DongbuManager::DownloadCallback done) {
             // The same rule as in CheckDongbuAnimExit: an empty id starts no download and calls
             // nobody back.
             if (!fileId.empty())
                 Videos().DownloadDongbuVideo(fileId, url, std::move(done));
         }},
        {"GetDownloadDongbuVideoProgress",
         [](float& progress) { progress = Videos().GetCurDownloadDongbuVideoProgress(); }},
        {"StopDownloadDongbuVideo",
         [](Text fileId) {
             // The id only decides whether to stop at all. It is not passed on, so any id that is
             // not empty stops the download in progress.
             if (!fileId.empty())
                 Videos().StopDownloadDongbuVideo();
         }},
        {"ShareDongbuVideo", &DoNothing<Text>},
    };
}

// Portraits and the channel.
LuaRows SdkRows() {
    // Keeps the address of GetInstance, not the manager, so that building the table does not fetch
    // CustomHeadManager. The same is done below for orders, payments, customers and voices.
    const auto portraits = &CustomHeadManager::GetInstance;
    return {
        {"CustomHeadTakePhoto",
         [portraits] {
             // The result is not used. The call makes sure that CustomHeadManager exists before
             // the SDK is asked for a picture.
             portraits();
             Sdk().TakePhoto();
         }},
        {"CustomHeadPickFromAlbum",
         [portraits] {
             // As with the camera, the manager has to be there before the album is opened.
             portraits();
             Sdk().PickFromAlbum();
         }},
        {"CopyUserCustomHead",
         [portraits](int role, Text portrait) { portraits().CopyUserCustomHead(role, portrait); }},
        {"DeleteCustomHead", [portraits] { portraits().DeleteObject(); }},
        {"SetQCloudServerKey",
         [portraits](Text app, Text region, Text bucket, Text secretId, Text secretKey) {
             portraits().InitCosXml(app, region, bucket, secretId, secretKey);
         }},
        {"InitBugly", &StartCrashReporter},
        {"getRegion", [] { return Sdk().getRegion(); }},
        {"BindPhone",
         [](int role, int server, Text number, Text code) { Sdk().bindPhone(role, server, number, code); }},
        {"GetBindState", [](int role, int server) { Sdk().getBindState(role, server); }},
        {"GetBindVerifyCode", [](int role, int server, Text number) { Sdk().getBindVerifyCode(role, server, number); }},
        {"GetLoginType", [] { return Sdk().getLoginType(); }},
        {"Login", [] { Sdk().Login(); }},
        {"ShowReview", [] { Sdk().showReview(); }},
        {"getPingshen", [] { return ServerManager::instance().m_pingshen; }},
        {"GetCurActiveGatewayID", [](int& gateway) { gateway = ServerManager::instance().activeGatewayID(); }},
    };
}

LuaRows OrderRows() {
    const auto orders = &ChargeOrders::GetInstance;
    return {
        {"ChargeReadyRequest",
         [orders](int id, Text product, int price, int count) {
             // The three kinds of order share one struct and differ in its last two fields. This
             // one leaves both name and des empty, the QQ order fills both, and the 360 order
             // fills only the name.
             orders().ChargeReadyRequest({id, product, price, count, {}, {}});
         }},
        {"ChargeReadyQQRequest",
         [orders](int id, Text product, int price, int count, Text name, Text des) {
             orders().ChargeReadyQQRequest({id, product, price, count, name, des});
         }},
        {"ChargeReady360Request",
         [orders](int id, Text product, int price, int count, Text name) {
             orders().ChargeReady360Request({id, product, price, count, name, {}});
         }},
        {"OpenBlueDiamond", [orders](Text kind) { orders().OpenBlueDiamond(kind); }},
    };
}

LuaRows PaymentRows() {
    const auto payments = &ChargeManager::GetInstance;
    const auto customers = &CustomerService::GetInstance;
    return {
        {"Payment",
         [payments](int id, int amount, double price, Text des, Text extension, Text product, Text dcn) {
             // All seven fields are filled here, in the order of the parameters. Both sides have
             // neighbouring texts of the same type, so a swap would compile without complaint.
             payments().Payment({id, amount, price, des, extension, product, dcn});
         }},
        {"Paymentoff",
         [payments](int id, int amount, double price, Text des, Text extension) {
             // The same struct as for Payment, with product and dcn left empty.
             payments().Paymentoff({id, amount, price, des, extension, {}, {}});
         }},
        {"AppStorePaymentInit", &DoNothing<std::vector<int>>},
        {"SetQQPCAppId", [](Text id) { ChargeManager::QQPC_AppId = id; }},
        {"SendCustomer",
         [customers](Text, int server, Text roleName, int role, int level, int vip) {
             // The first text is accepted and ignored, so scripts must still pass something in its
             // place for the server number to land in the second.
             customers().SendURLGetCustomer({server, roleName, role, level, vip});
         }},
        {"SendH5Chare",
         [customers](Text serverName, int server, Text roleName, int role, int level) {
             // Scripts give no vip level here, so the struct carries 0 for it. The name of the
             // server travels outside the struct.
             customers().SendH5URL(serverName, {server, roleName, role, level, 0});
         }},
    };
}

// SavaShare2Photo answers 1 or 0 instead of a boolean. Lua counts 0 as true, so a script has to
// compare the answer with 1. ShareJump and ShareJumpWithUrl accept their arguments and do nothing.
LuaRows SharingRows() {
    return {
        {"TakePhoto", [](int cameras, float size) { Sharing().TakePhoto(cameras, size); }},
        {"TakePhotoEx", [](const std::vector<int>& cameras, float size) { Sharing().TakePhotoEx(cameras, size); }},
        {"SavaShare2Photo", [] { return Sharing().SavePhoto() ? 1 : 0; }},
        {"SetShareRawImage", OfPanel([](engine::RawImage& image) { Sharing().ReLoadShareImage(image); })},
        {"ShareJump", &DoNothing<int, Text>},
        {"ShareJumpWithUrl", &DoNothing<int, Text, Text, Text>},
        {"CloseMainCullingMask", &ShareManager::CloseMainCullingMask},
        {"OpenMainCullingMask", &ShareManager::OpenMainCullingMask},
        {"SetMainCullingMask", &ShareManager::SetMainCullingMask},
    };
}

// A rule about voice messages: -1 where the channel has another service for them, or none.
template <class Rule>
int IfHasVoice(Rule rule) {
    // The rule runs at once, and only when useyoumivoice() is false, so on other channels the
    // GMEManager is not even fetched. The rule's result shares an expression with -1, so it must
    // return a number.
    return !OwnChannel().useyoumivoice() ? rule(gcloud_voice::GMEManager::instance()) : -1;
}

// Serves both PlayReocrdFile and DownloadRecordedVoiceFile.
int PlayMessage(Text fileId) {
    return IfHasVoice([&](gcloud_voice::GMEManager& voices) {
        // The 0 that follows says that the message was handed over, not that it was heard, since
        // nothing is read back from the player.
        voices.PlayReocrdFile(fileId);
        return 0;
    });
}

// Ends a recording in one of two ways. With `upload` the script gets the manager's own number from
// StopRecording, and without it the recording is cancelled and the answer is 0. Where IfHasVoice
// turns the call down, both give -1 and the recording is not touched.
int StopRecording(bool upload) {
    return IfHasVoice([upload](gcloud_voice::GMEManager& voices) {
        if (upload)
            return voices.StopRecording();
        voices.CancelRecording();
        return 0;
    });
}

LuaRows VoiceRows() {
    // Rows that use this pointer skip IfHasVoice, so they reach the GMEManager whatever
    // useyoumivoice() says, and -1 from them does not mean a channel without the service.
    // LeaveGuildRoom and LeaveRoom both call ExitRoom, but only LeaveRoom passes its result on,
    // and it ignores the text it is given.
    const auto voices = &gcloud_voice::GMEManager::instance;
    return {
        {"StartRecording", [] { return IfHasVoice([](auto& messages) { return messages.StartRecording(); }); }},
        {"StopRecording", &StopRecording},
        {"PlayReocrdFile", &PlayMessage},
        {"DownloadRecordedVoiceFile", &PlayMessage},
        {"StopPlayReocrdFile", [] { return IfHasVoice([](auto& messages) { return messages.StopPlayReocrdFile(); }); }},
        {"IsSpeaking", [voices] { return voices().IsSpeaking() ? 1 : 0; }},

        {"ChangeRealTimeVoiceSpeakerState",
         [voices](bool isOpen) {
             // The answer is 0 in each case, for the speaker as for the microphone below, so it
             // tells a script nothing about success.
             voices().EnableSpeaker(isOpen);
             return 0;
         }},
        {"ChangeRealTimeVoiceMicState",
         [voices](bool isOpen) {
             voices().EnableMic(isOpen);
             return 0;
         }},
        {"AnchorJoinGuildRoom", [voices](Text room) { voices().AnchorJoinGuildRoom(room); }},
        {"AudienceJoinGuildRoom", [voices](Text room) { voices().AudienceJoinGuildRoom(room); }},
        {"LeaveGuildRoom", [voices] { voices().ExitRoom(); }},
        {"LeaveRoom", [voices](Text) { return voices().ExitRoom(); }},
        {"ForbidMembVoice",
         [voices](Text member, bool forbid, Text) { return voices().ForbidMemberVoice(member, forbid); }},
        {"SetSpeakVolume", [voices](int volume) { voices().SetSpeakVolume(volume); }},
        {"SetMicVolume", [voices](int volume) { voices().SetMicVolume(volume); }},
        {"SetVoiceModel", &DoNothing<int>},
    };
}

}

void AddPlatformToScripts(LuaModule& globals) {
    LuaModule voltis = globals.Module("Voltis");
    voltis.Module("Util").Add(OrderRows());
    // The list holds functions, not tables, so each table is built just before it is added.
    for (const auto rows : {&WebRows, &VideoRows, &SdkRows})
        voltis.Module("CallCorvaneFromLua").Add(rows());
    // AddPanelsToScripts fills a class of the same name, so a function added here should not
    // repeat a name used there.
    for (const auto rows : {&PaymentRows, &SharingRows, &VoiceRows})
        voltis.Module("PanelManager").Add(rows());
}

}
