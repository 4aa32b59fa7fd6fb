/*
 * Renders cameras into a picture off the screen, stores it as one JPEG and lets it be shown or
 * copied to the album. TakePhoto picks the cameras and TakePhotoEx does the work, telling the
 * scripts once the file is in place; ReLoadShareImage and SavePhoto read that same file. The mask
 * methods change the layers of the main camera, and with them what later pictures of the world
 * contain.
 */
#include "client/platform/share/ShareManager.h"

#include "client/core/base/RootUtility.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/platform/share/PhoneAlbum.h"
#include "client/resources/loading/ResourcePath.h"
#include "client/ui/framework/widgets/RivexCamera.h"
#include "client/world/camera/CameraControl.h"
#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "engine/graphics/Graphics.h"
#include "engine/web/Web.h"

namespace Ombrin {

using engine::Camera;

namespace {

constexpr const char* mShareTextureName = "wxshare.jpg";
constexpr const char* ListenerName = "(share_callback)";
constexpr int SavedMessage = 58001;

}

std::string ShareManager::PicturePath() {
    return ResourcePath::persistentDataPath() + "/" + mShareTextureName;
}

void ShareManager::OnInit() {
    // A listener that already exists is kept, so a second run adds no other.
    if (!engine::Object::Find(ListenerName))
        engine::Object::Create(ListenerName)->Persist();
    isInited = true;
}

engine::Ref<Camera> ShareManager::CameraOf(int type) {
    switch (type) {
    case Main:
        return Camera::Main();
    case Interface:
        return RivexCamera::uiCamera;
    case Share:
        return RivexCamera::uiShareCamera;
    }
    return {};
}

// For Interface it is the Share camera that draws. Another number draws nothing, and the picture
// stays black.
void ShareManager::TakePhoto(int camera_type, float lv) {
    if (camera_type == Main)
        TakePhotoEx({Main, Share}, lv);
    else if (camera_type == Interface)
        TakePhotoEx({Share}, lv);
    else
        TakePhotoEx({}, lv);
}

void ShareManager::TakePhotoEx(const std::vector<int>& camera_types, float lv) {
    // Both cameras must exist, even where neither is in the list; otherwise there is no new file
    // and no message.
    if (!CameraOf(Main) || !CameraOf(Interface))
        return;
    // Half of a width of 1125 is cut to 562. The lower bound of 1 keeps a tiny lv from asking for
    // an empty target.
    engine::RenderTexture target({.width = std::max(1, static_cast<int>(engine::Screen::Width() * lv)),
                                  .height = std::max(1, static_cast<int>(engine::Screen::Height() * lv)),
                                  .depthBits = 24});
    // The camera of the interface draws over what is there.
    target.Clear({0, 0, 0, 1});
    for (const int type : camera_types)
        if (const engine::Ref<Camera> camera = CameraOf(type))
            camera->Render(target);
    const std::optional<engine::Picture> picture = target.ReadPixels();
    std::string error = "the graphics card has none";
    // The old picture stays, and nobody takes it for the new one.
    if (!picture || !engine::ReplaceFile(PicturePath(), engine::EncodeJpeg(*picture, 100), &error)) {
        engine::LogError("No picture to share: {0}", error);
        return;
    }
    engine::LogInfo("pic saved at : {0}", PicturePath());
    CallLuaMethodManager::TakePhotoSuc();
}

void ShareManager::ReLoadShareImage(engine::RawImage& image) {
    engine::StartTask(CoroutineManager::Instance(), Load(image));
}

engine::Task ShareManager::Load(engine::Ref<engine::RawImage> image) {
    const engine::WebCall call = engine::Web::Start({.address = "file://" + PicturePath()});
    co_await call;
    const engine::Ref<engine::Texture2D> texture =
        call.Result().IsFine() ? engine::Texture2D::FromFile(call.Result().body, mShareTextureName) : nullptr;
    // The image may have gone while the file was being read, so it is tested after the wait and
    // not before.
    if (!texture || !image)
        co_return;
    image->SetEnabled(true);
    image->SetTexture(texture);
}

bool ShareManager::SavePhoto() const {
    return SaveToAlbum(PicturePath(), "qmxr", ".jpg", SavedMessage);
}

// Layer 3 has the bit value 8. The & 31 keeps the shift below the width of the number, so 32
// counts as 0.
void ShareManager::CloseMainCullingMask(int layer) {
    if (const engine::Ref<Camera> camera = CameraOf(Main))
        camera->layers.bits &= ~(1u << (layer & 31));
}

void ShareManager::OpenMainCullingMask(int layer) {
    if (const engine::Ref<Camera> camera = CameraOf(Main))
        camera->layers.bits |= 1u << (layer & 31);
}

void ShareManager::SetMainCullingMask() {
    CameraControl::Tell<&CameraControl::ShowWorld>();
    if (const engine::Ref<Camera> camera = CameraOf(Main))
        camera->layers = engine::LayerMask::All();
}

}
