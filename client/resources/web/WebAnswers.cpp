/*
 * Turns the callbacks of the two request managers into pending values that a task can wait for.
 * Each read makes a shared state, hands the manager a callback that finishes it, and returns a
 * pending on the same state. A refused request never calls back, so its state is finished on the
 * spot; otherwise the task would wait forever.
 */
#include "client/resources/web/WebAnswers.h"

#include "client/resources/web/WebRequestorManager.h"

namespace Ombrin {

namespace {

using StartRequest = bool (WebRequestorManager::*)(const std::string&, WebServices::Callback, int, bool);

WebText Read(StartRequest start, const std::string& url, int timeout, bool retryOnce) {
    const auto state = std::make_shared<engine::PendingState<std::string>>();
    const WebServices::Callback answered([state](const std::string& response, bool requestSuc) {
        // After a failure the response holds the requestor's error text, which must not pass for
        // an answer from the server.
        state->Finish(requestSuc ? response : std::string());
    });
    if (!(WebRequestorManager::GetInstance().*start)(url, answered, timeout, retryOnce))
        state->Finish({});
    return WebText(state);
}

}

WebText ReadWebText(const std::string& url, int timeout, bool retryOnce) {
    return Read(&WebRequestorManager::StartWebRequest, url, timeout, retryOnce);
}

WebText ReadFreshWebText(const std::string& url, int timeout, bool retryOnce) {
    return Read(&WebRequestorManager::StartWebRequestEx, url, timeout, retryOnce);
}

engine::Pending<PackageAnswer> ReadWebPackage(AssetBundleRequestor::Request request,
                                              AssetBundleRequestor::UpdateProgressDelegate progressCallback) {
    const auto state = std::make_shared<engine::PendingState<PackageAnswer>>();
    const AssetBundleRequestor::ResponseDelegate answered(
        [state](const engine::Ref<engine::Package>& package, int code) {
            state->Finish({.package = package, .code = code});
        });
    // A refusal leaves the defaults of PackageAnswer: no package and code -1.
    if (!AssetBundleRequestorManager::GetInstance().StartWWWRequest(std::move(request), answered,
                                                                    std::move(progressCallback)))
        state->Finish({});
    return engine::Pending<PackageAnswer>(state);
}

}
