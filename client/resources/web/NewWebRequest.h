#pragma once

#include "engine/assets/PackageStore.h"
#include "engine/audio/AudioClip.h"
#include "engine/graphics/Texture.h"
#include "engine/life/Delegate.h"
#include "engine/object/Component.h"
#include "engine/web/Web.h"

namespace Ombrin {

// Single requests without a list, a retry or a second thought. Each gets ten seconds. They end without an answer when
// the scene is replaced.
class NewWebRequest : public engine::Component {
public:
    static constexpr int REQUEST_TIMEOUT = 10;

    using RequestCallback = engine::Delegate<void(const engine::WebResult&)>;

    static NewWebRequest& Instance();

    void Get(const std::string& url, RequestCallback callback);
    void DownloadFile(const std::string& url, const std::string& filePathAndName, RequestCallback callback);
    // None when it fails.
    void GetTexture(const std::string& url, engine::Delegate<void(const engine::Ref<engine::Texture2D>&)> callback);
    void GetAssetBundle(const std::string& url, engine::Delegate<void(const engine::Ref<engine::Package>&)> callback);
    // Not called when it fails.
    void GetAudioClip(const std::string& url, engine::Delegate<void(const engine::Ref<engine::AudioClip>&)> callback);
    void Post(const std::string& url, std::vector<engine::FormPart> form, RequestCallback callback);
    void UploadByPut(const std::string& url, std::string bytes, engine::Delegate<void(bool)> callback);

private:
    void Run(engine::WebRequest request, RequestCallback callback);
    engine::Task Answer(std::shared_ptr<engine::WebCall> call, RequestCallback callback);

    static inline engine::Ref<NewWebRequest> s_instance;
};

}
