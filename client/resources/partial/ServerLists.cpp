/*
 * Fetches a file list from several places in turn, going on to the next only after a timeout, and
 * shows the progress on the loading screen.
 */
#include "client/resources/partial/ServerLists.h"

#include "client/core/neighbours/LoadingServices.h"
#include "client/resources/filelist/PackageDownload.h"
#include "client/resources/loading/ResourcePath.h"
#include "engine/base/Address.h"
#include "engine/base/Log.h"

namespace Ombrin {

// ShowProgress(0.5, 0.25) shows 0.6 when the request stands at 0.4.
AssetBundleRequestor::UpdateProgressDelegate ShowProgress(float from, float share) {
    return AssetBundleRequestor::UpdateProgressDelegate(
        [=](float progress) { LoadingServices::Get().SetLoadingProgress(from + share * progress); });
}

// The task keeps only a view of the list's name, so the caller's text must outlive it.
engine::Task ReadListPatiently(std::string_view list, ResourceServers servers, float timeout,
                               std::shared_ptr<PackageAnswer> answer) {
    // With a standby server there are five attempts, 0 to 4, and without one three; the last is
    // the application's own files.
    std::vector<std::string> places{servers.main, servers.main};
    if (!servers.standby.empty())
        places.insert(places.end(), 2, servers.standby);
    places.push_back(ResourcePath::streamingAssetsPath());
    for (std::size_t attempt = 0; attempt < places.size(); ++attempt) {
        AssetBundleRequestor::Request request{
            .url = PackageAddress(places[attempt], list), .timeout = timeout, .useCache = true};
        engine::LogInfo("Start load {0} : {1} - {2}", list, engine::WithoutSecrets(request.url), attempt);
        const auto reading = ReadWebPackage(std::move(request), ShowProgress(0, 1));
        co_await reading;
        *answer = reading.Result();
        answer->place = places[attempt];
        answer->isPackaged = attempt + 1 == places.size();
        if (answer->code != AssetBundleRequestor::ERR_DOWNLOAD_TIMEOUT)
            co_return;
    }
    // Reached only when the last place timed out too; the answer then holds that timeout.
    LoadingServices::Get().SetLoadingProgress(1);
}

}
