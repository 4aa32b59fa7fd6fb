#include "client/platform/android/DesktopAndroid.h"
#include "client/platform/android/PhoneFile.h"
#include "engine/base/Address.h"
#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "engine/web/Web.h"

// The plugin that keeps players' portraits in the operator's cloud storage. "phone.json" says where that is.
namespace Ombrin {

using engine::ValueList;

namespace {

constexpr const char* Storage = "com.lumadrin.headimg.MainActivity";
constexpr double LongestWait = 30;
// In bytes.
constexpr std::int64_t LargestPortrait = 8 << 20;

std::string AddressOf(const ValueList& bucketAndKey) {
    return PhoneAnswers(Storage)["address"].Text() + "/" +
           engine::EncodeComponent(bucketAndKey.at(0).To<std::string>()) + "-" +
           engine::EncodeComponent(bucketAndKey.at(1).To<std::string>());
}

}

void DesktopAndroid::AddStorageMethods() {
    // The local storage knows everybody.
    Set(Storage, "InitCosXml", [] {});
    Set(Storage, "Upload", [this](const ValueList& arguments) {
        engine::StartTask(*this, Upload(AddressOf(arguments), arguments.at(2).To<std::string>()));
    });
    Set(Storage, "Download", [this](const ValueList& arguments) {
        engine::StartTask(*this, Download(AddressOf(arguments), arguments.at(2).To<std::string>(),
                                          arguments.at(3).To<std::string>()));
    });
    Set(Storage, "DeleteObject",
        [this](const ValueList& arguments) { engine::StartTask(*this, Delete(AddressOf(arguments))); });
}

engine::Task DesktopAndroid::Upload(std::string address, std::string path) {
    engine::WebRequest request{
        .address = address, .method = "PUT", .contentType = "image/jpeg", .timeout = LongestWait};
    request.body = engine::ReadFile(path).value_or("");
    const engine::WebCall call = engine::Web::Start(std::move(request));
    co_await call;
    if (!call.Result().IsFine())
        engine::LogError("The portrait is not kept: {0}", call.Result().error);
    Send("HeadImageUploadCallback", call.Result().IsFine() ? "0" : "");
}

engine::Task DesktopAndroid::Download(std::string address, std::string folder, std::string fileName) {
    engine::FileDownload download{.address = address, .path = folder + "/" + fileName, .timeout = LongestWait};
    download.largest = LargestPortrait;
    const engine::WebCall call = engine::Web::Download(std::move(download));
    co_await call;
    if (!call.Result().IsFine())
        engine::LogError("The portrait does not come: {0}", call.Result().error);
    // Also when it failed: who waits for the file looks for it then.
    Send("HeadImageDownloadCallback", fileName);
}

engine::Task DesktopAndroid::Delete(std::string address) {
    engine::WebRequest request{.address = address, .method = "DELETE", .timeout = LongestWait};
    const engine::WebCall call = engine::Web::Start(std::move(request));
    co_await call;
    if (!call.Result().IsFine())
        engine::LogError("The portrait is still kept: {0}", call.Result().error);
}

}
