#pragma once

#include "client/resources/web/AssetBundleRequestorManager.h"

// The requestors' answers, for tasks to wait for.
namespace Ombrin {

// Empty when the request failed or was refused. The time is in milliseconds.
using WebText = engine::Pending<std::string>;
WebText ReadWebText(const std::string& url, int timeout, bool retryOnce = false);
// Past every cache on the way.
WebText ReadFreshWebText(const std::string& url, int timeout, bool retryOnce = false);

struct PackageAnswer {
    engine::Ref<engine::Package> package;
    int code = AssetBundleRequestor::ERR_REQUEST_INVALID;
    // Who had it, where several were asked.
    std::string place;
    // It came with the application.
    bool isPackaged = false;
};
engine::Pending<PackageAnswer> ReadWebPackage(AssetBundleRequestor::Request request,
                                              AssetBundleRequestor::UpdateProgressDelegate progressCallback = {});

}
