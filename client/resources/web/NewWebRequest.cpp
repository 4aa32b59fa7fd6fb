/*
 * Sends single requests and passes their results to callbacks. Most requests go through Run, which
 * sets the time limit and starts Answer as a task of this component; DownloadFile starts Answer
 * itself because its call comes from Web::Download. Textures, packages and audio clips are a Get
 * whose callback turns the body into the object asked for.
 */
#include "client/resources/web/NewWebRequest.h"

#include "client/resources/web/WebPicture.h"
#include "engine/base/Log.h"
#include "engine/object/Object.h"

namespace Ombrin {

using engine::Ref;
using engine::WebResult;

NewWebRequest& NewWebRequest::Instance() {
    // The reference is tested on every call, because the object is not made persistent and can go
    // with its scene.
    if (!s_instance)
        s_instance = engine::Object::Create("PelmarWebRequset")->AddComponent<NewWebRequest>();
    return *s_instance;
}

// Both parameters are taken by value, so the coroutine keeps them itself: the method that started
// it has returned before the answer comes.
engine::Task NewWebRequest::Answer(std::shared_ptr<engine::WebCall> call, RequestCallback callback) {
    co_await *call;
    engine::Guarded("web answer", [&] { callback(call->Result()); });
}

void NewWebRequest::Run(engine::WebRequest request, RequestCallback callback) {
    // This replaces whatever limit the request came with.
    request.timeout = REQUEST_TIMEOUT;
    StartTask(Answer(std::make_shared<engine::WebCall>(engine::Web::Start(std::move(request))), std::move(callback)));
}

void NewWebRequest::Get(const std::string& url, RequestCallback callback) {
    Run({.address = url}, std::move(callback));
}

void NewWebRequest::DownloadFile(const std::string& url, const std::string& filePathAndName, RequestCallback callback) {
    engine::FileDownload download{.address = url, .path = filePathAndName, .timeout = REQUEST_TIMEOUT};
    StartTask(
        Answer(std::make_shared<engine::WebCall>(engine::Web::Download(std::move(download))), std::move(callback)));
}

void NewWebRequest::GetTexture(const std::string& url, engine::Delegate<void(const Ref<engine::Texture2D>&)> callback) {
    // The url and the callback are copied into the lambda, which runs after GetTexture has
    // returned. A good result takes longer still, since the callback then waits for the decoder; a
    // damaged picture and a failed request both end in a null texture.
    Get(url, RequestCallback([url, callback](const WebResult& result) {
            if (result.IsFine())
                DecodeWebPicture(result.body, url, callback);
            else
                callback(Ref<engine::Texture2D>());
        }));
}

void NewWebRequest::GetAssetBundle(const std::string& url,
                                   engine::Delegate<void(const Ref<engine::Package>&)> callback) {
    // The package is opened inside the answer, straight from the bytes in memory, with no file in
    // between.
    Get(url, RequestCallback([callback](const WebResult& result) {
            callback(result.IsFine() ? engine::PackageStore::OpenBytes(result.body) : Ref<engine::Package>());
        }));
}

void NewWebRequest::GetAudioClip(const std::string& url,
                                 engine::Delegate<void(const Ref<engine::AudioClip>&)> callback) {
    Get(url, RequestCallback([url, callback](const WebResult& result) {
            const Ref<engine::AudioClip> clip =
                result.IsFine() ? engine::AudioClip::FromFile(result.body, url) : Ref<engine::AudioClip>();
            if (clip)
                callback(clip);
        }));
}

void NewWebRequest::Post(const std::string& url, std::vector<engine::FormPart> form, RequestCallback callback) {
    Run({.address = url, .method = "POST", .form = std::move(form)}, std::move(callback));
}

void NewWebRequest::UploadByPut(const std::string& url, std::string bytes, engine::Delegate<void(bool)> callback) {
    // The caller learns only whether the upload succeeded; the server's body and the error text
    // are dropped.
    Run({.address = url, .method = "PUT", .body = std::move(bytes)},
        RequestCallback([callback](const WebResult& result) { callback(result.IsFine()); }));
}

}
