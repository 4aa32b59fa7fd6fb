#include "client/platform/sdk/ZkSDKCallback.h"

#include "client/core/base/ClientEventManager.h"
#include "client/core/base/OmbrinGame.h"
#include "client/core/utilities/JsonText.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/platform/android/Android.h"
#include "client/platform/sdk/ZkSDKInterface.h"
#include "client/platform/telemetry/StartUpLogUtil.h"
#include "client/resources/startup/AccountServer.h"
#include "client/resources/web/WebRequestorManager.h"
#include "engine/base/Text.h"
#include "engine/files/Folders.h"
#include "engine/graphics/Graphics.h"

namespace Ombrin {

using engine::Json;
using engine::LogError;
using engine::LogInfo;

namespace {

constexpr int REQUEST_TIMEOUT_DES = 5000;

// False for what is neither true nor false.
bool ReadFlag(const Json& value, bool& flag) {
    const std::string text = engine::ToLower(TextOf(value));
    flag = text == "true";
    return value.IsNone() || flag || text == "false";
}

void TellBinding(bool isBound, bool isNew) {
    CallLuaMethodManager::OnBindStateBack(isBound ? 1 : 0, isBound && isNew ? 1 : 0);
}

}

ZkSDKCallback& ZkSDKCallback::InitCallback() {
    if (!s_instance) {
        LogInfo("Callback->InitCallback");
        engine::Ref<engine::Object> object = engine::Object::Find(Android::Listener);
        if (!object)
            object = engine::Object::Create(Android::Listener);
        object->Persist();
        s_instance = object->GetOrAddComponent<ZkSDKCallback>();
    }
    return *s_instance;
}

void ZkSDKCallback::Fields(engine::FieldList& fields) {
    fields.Operation("OnInitSuc", &ZkSDKCallback::OnInitSuc);
    fields.Operation("OnSDKQuitGame", &ZkSDKCallback::OnSDKQuitGame);
    fields.Operation("OnLoginSecurity", &ZkSDKCallback::OnLoginSecurity);
    fields.Operation("OnLoginSuc", &ZkSDKCallback::OnLoginSuc);
    fields.Operation("OnLoginFail", &ZkSDKCallback::OnLoginFail);
    fields.Operation("OnSwitchLogin", &ZkSDKCallback::OnSwitchLogin);
    fields.Operation("OnLogout", &ZkSDKCallback::OnLogout);
    fields.Operation("OnPaySuc", &ZkSDKCallback::OnPaySuc);
    fields.Operation("SetRegion", &ZkSDKCallback::SetRegion);
    fields.Operation("AppropriateCallBack", &ZkSDKCallback::AppropriateCallBack);
    fields.Operation("OnCaptureScreen", &ZkSDKCallback::OnCaptureScreen);
    fields.Operation("onBindState", &ZkSDKCallback::onBindState);
    fields.Operation("onBindVerifyCode", &ZkSDKCallback::onBindVerifyCode);
    fields.Operation("onPhoneBind", &ZkSDKCallback::onPhoneBind);
    fields.Operation("PicCallFunc", &ZkSDKCallback::PicCallFunc);
    fields.Operation("HeadImageCallBack", &ZkSDKCallback::HeadImageCallBack);
    fields.Operation("HeadImageUploadCallback", &ZkSDKCallback::HeadImageUploadCallback);
    fields.Operation("HeadImageDownloadCallback", &ZkSDKCallback::HeadImageDownloadCallback);
}

void ZkSDKCallback::OnInitSuc() {
    OmbrinGame::s_SDKInitialized = true;
    StartUpLogUtil::AddLog("ZkSDKOnInitSuc");
}

void ZkSDKCallback::OnSDKQuitGame() {
    if (OmbrinGame* const game = OmbrinGame::Instance())
        game->OnQuitGame();
}

void ZkSDKCallback::OnLoginSecurity(const std::string& json) {
    StartUpLogUtil::AddTavoLog("n40002");
    const auto login = ParseObject(json);
    if (!login || !login->Has("token"))
        return;
    const std::string url = AccountServer::GetLoginSecurityURL(TextOf((*login)["token"]));
    StartUpLogUtil::AddTavoLog("n40003");
    const WebRequestorManager::ResponseDelegate answered = engine::Bind<&ZkSDKCallback::OnSecurityAnswer>(this);
    if (!WebRequestorManager::GetInstance().StartWebRequest(url, answered, REQUEST_TIMEOUT_DES, true))
        OnSecurityAnswer({}, false);
}

void ZkSDKCallback::OnSecurityAnswer(const std::string& response, bool requestSuc) {
    if (!requestSuc || response.empty()) {
        LogError("Load security error ");
        StartUpLogUtil::AddTavoLog("n40004");
        return;
    }
    StartUpLogUtil::AddTavoLog("n40005");
    ZkSDKInterface::Instance().securityPassBack(response);
}

void ZkSDKCallback::OnLoginSuc(const std::string& json) {
    const auto login = ParseObject(json);
    if (!login) {
        LogError("The data parse error.");
        return;
    }
    ZkLoginResult result;
    if (!ReadFlag((*login)["isSuc"], result.isSuc) || !ReadFlag((*login)["isSwitchAccount"], result.isSwitchAccount))
        return;
    result.userID = TextOf((*login)["userID"]);
    result.sdkUserID = TextOf((*login)["sdkUserID"]);
    result.username = TextOf((*login)["username"]);
    result.sdkUsername = TextOf((*login)["sdkUsername"]);
    result.token = TextOf((*login)["token"]);
    ZkSDKInterface::Instance().TellLogin(result);
}

void ZkSDKCallback::OnLoginFail() {
    ZkSDKInterface::Instance().Logout();
    Common::ClientEvent::ClientEventManager::RaiseInLua(Common::ClientEvent::CE_SDK_Login_Suc, {false, ""});
}

void ZkSDKCallback::OnSwitchLogin() {
    LogError("Callback->OnSwitchLogin");
    engine::Guarded("switch logout", ZkSDKInterface::Instance().OnSwitchLogout);
    engine::Guarded("logout", ZkSDKInterface::Instance().OnLogout);
}

void ZkSDKCallback::OnLogout() {
    LogError("Callback->OnLogout");
    engine::Guarded("logout", ZkSDKInterface::Instance().OnLogout);
}

void ZkSDKCallback::SetRegion(const std::string& json) {
    const auto region = ParseObject(json);
    if (!region) {
        LogError("failed to SetRegion-");
        return;
    }
    LogError("SetRegion-{0}", json);
    if (region->Has("region")) {
        LogError("SetRegion2-{0}", json);
        ZkSDKInterface::Instance().setRegion(TextOf((*region)["region"]));
    }
}

void ZkSDKCallback::AppropriateCallBack(const std::string& url) {
    if (!url.empty())
        OmbrinGame::s_appropriateURL = url;
}

void ZkSDKCallback::OnCaptureScreen() {
    LogInfo("OnCaptureScreen  ====");
    const std::string path = engine::Folders::Persistent() + "/ScreenShot.png";
    LogInfo("OnCaptureScreen  ====path:{0}", path);
    if (engine::Screen::SavePng(path))
        ZkSDKInterface::Instance().ScreenShot(path);
    else
        LogError("OnCaptureScreen: there is no picture, or no place for it");
}

void ZkSDKCallback::onBindState(const std::string& state) {
    if (state.empty())
        return;
    LogInfo("onBindState state:{0}", state);
    TellBinding(state == "1", false);
}

void ZkSDKCallback::onBindVerifyCode(const std::string& state) {
    if (!state.empty())
        LogInfo("onBindVerifyCode state:{0}", state);
}

void ZkSDKCallback::onPhoneBind(const std::string& state) {
    if (state.empty())
        return;
    LogInfo("onPhoneBind state:{0}", state);
    TellBinding(state == "1", true);
}

void ZkSDKCallback::PicCallFunc(const std::string& path) {
    if (path.empty())
        return;
    LogInfo("Video Path  **********  {0}", path);
    OnVideoChosen(path);
}

void ZkSDKCallback::HeadImageCallBack(const std::string& text) {
    if (text.empty())
        OnPhotoTaken();
}

void ZkSDKCallback::HeadImageUploadCallback(const std::string& result) {
    LogInfo("HeadImageUploadCallback {0}", result);
    if (!result.empty())
        CallLuaMethodManager::OnCustomHeadUploaded();
}

void ZkSDKCallback::HeadImageDownloadCallback(const std::string& fileName) {
    LogInfo("HeadImageDownloadCallback {0}", fileName);
    if (!fileName.empty())
        OnPortraitDownloaded(fileName);
}

}
