#pragma once

#include "engine/life/Delegate.h"
#include "engine/object/Component.h"

namespace Ombrin {

// Hears the messages of the Android activity and its plugins, each an operation with one text or none, on an object
// that lasts for the whole run.
class ZkSDKCallback : public engine::Component {
public:
    // Makes the object when there is none.
    static ZkSDKCallback& InitCallback();

    // For those who use what the player chose: the path of a video, a photo in its place, the name of a portrait that
    // has arrived.
    engine::Delegate<void(const std::string& path)> OnVideoChosen;
    engine::Delegate<void()> OnPhotoTaken;
    engine::Delegate<void(const std::string& fileName)> OnPortraitDownloaded;

    void OnInitSuc();
    void OnSDKQuitGame();

    // The login. The first asks the account server about {"token": "..."}; the second tells a result.
    void OnLoginSecurity(const std::string& json);
    void OnLoginSuc(const std::string& json);
    void OnLoginFail();
    void OnSwitchLogin();
    void OnLogout();
    void OnPaySuc(const std::string&) {}

    void SetRegion(const std::string& json);
    void AppropriateCallBack(const std::string& url);
    void OnCaptureScreen();

    // The state is "1" for a phone that is bound.
    void onBindState(const std::string& state);
    void onBindVerifyCode(const std::string& state);
    void onPhoneBind(const std::string& state);

    void PicCallFunc(const std::string& path);
    void HeadImageCallBack(const std::string& text);
    void HeadImageUploadCallback(const std::string& result);
    void HeadImageDownloadCallback(const std::string& fileName);

    static void Fields(engine::FieldList& fields);

private:
    void OnSecurityAnswer(const std::string& response, bool requestSuc);

    static inline engine::Ref<ZkSDKCallback> s_instance;
};

}
