#pragma once

#include "client/resources/web/WebAnswers.h"
#include "engine/frame/Task.h"

// How the file lists of the resource servers are fetched.
namespace Ombrin {

struct ResourceServers {
    std::string main, standby;
};

// Shows a request's progress on the loading screen, as a part of the whole.
AssetBundleRequestor::UpdateProgressDelegate ShowProgress(float from, float share);

// Asks one place after the other for as long as they hang: each server twice, then the application. The first answer
// counts, be it an error. The time for each is in seconds.
engine::Task ReadListPatiently(std::string_view list, ResourceServers servers, float timeout,
                               std::shared_ptr<PackageAnswer> answer);

}
