#pragma once

#include "engine/assets/PackageStore.h"
#include "engine/life/Delegate.h"
#include "engine/object/Component.h"
#include "engine/web/Web.h"

namespace Ombrin {

enum class EABReqStateType { EABReqState_Free, EABReqState_Waiting, EABReqState_Downloading, EABReqState_Opening };

// Downloads one package and opens it.
class AssetBundleRequestor : public engine::Component {
public:
    // 0 and the open package, or an error and none.
    using ResponseDelegate = engine::Delegate<void(const engine::Ref<engine::Package>&, int code)>;
    using UpdateProgressDelegate = engine::Delegate<void(float progress)>;

    enum ErrorMsgCodeDefine { ERR_REQUEST_INVALID = -1, ERR_DOWNLOAD_TIMEOUT = -2, ERR_DOWNLOAD_FAIL = -3 };

    struct Request {
        std::string url;
        // Seconds.
        float timeout = 30;
        // After this share of the time, that much has to be there.
        float timeoutRate = 1;
        int retryTimes = 0;
        // Takes the copy that an earlier run downloaded for the same resource version, and leaves one.
        bool useCache = false;
    };

    bool isFree() const { return m_abReqStateType == EABReqStateType::EABReqState_Free; }
    bool StartWWWRequest(Request request, ResponseDelegate callback, UpdateProgressDelegate progressCallback);
    void Clear();
    // For a package that turned out wrong although it is whole: the server may have put it right meanwhile.
    static void ForgetCopies();

    void EachFrame() override;

private:
    void Begin();
    void Watch();
    void TakePackage(const std::string& bytes);
    void Open();
    void Fail(int code, const std::string& error);
    void End(const engine::Ref<engine::Package>& package, int code);

    Request m_request;
    ResponseDelegate m_responseCallback;
    UpdateProgressDelegate m_updateProgressCallback;
    float m_progress = 0;
    double m_requestTimeout = 0, m_progressTimeout = 0;
    EABReqStateType m_abReqStateType = EABReqStateType::EABReqState_Free;
    engine::WebCall m_call;
    // Empty without a cache.
    std::string m_cachePath;
    // What loads is the copy of an earlier run.
    bool m_isCopy = false;
    engine::Pending<engine::Ref<engine::Package>> m_opening;
};

}
