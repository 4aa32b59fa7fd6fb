#pragma once

#include "client/resources/loading/ResourceProcessor.h"
#include "schema/codec/Records.h"

namespace Ombrin::Common::Resource {

// A load that several wait for. Whoever asks again while it runs is still one caller.
template <class Caller>
struct SharedLoad {
    LoadingTaskPtr task;
    std::vector<Caller> waiting;

    void Join(Caller caller) {
        if (!Contains(waiting, caller))
            waiting.push_back(std::move(caller));
    }
    std::vector<Caller> TakeWaiting() { return std::exchange(waiting, {}); }
};

// An error in the callback is logged and disturbs nobody.
template <class Callback, class... Args>
void CallGuarded(const Callback& callback, const Args&... args) {
    engine::Guarded(callback.Name(), [&] { callback(args...); });
}

// The package of a key and all that it needs; none for an empty path.
[[nodiscard]] inline LoadingTaskPtr StartLoading(const std::string& key, EBundleType bundle, EAssetType type,
                                                 ResourceLoadedCallback loaded) {
    ResourceProcessor& processor = ResourceProcessor::GetInstance();
    return processor.CreateResLoadingTask(processor.GetResPath(key, bundle), key, std::move(loaded), type);
}

}
