#pragma once

#include "client/core/base/SingleManager.h"
#include "engine/render/Camera.h"
#include "engine/ui/Image.h"

namespace Ombrin {

// Makes a picture for the player to share: of the world, of the interface, or of both. There is one such picture, a file
// in the player's folder, and the next one takes its place.
class ShareManager : public BaseSingle<ShareManager> {
public:
    // The world with the interface of such pictures over it, or that interface alone. `lv` is the size, by the screen's.
    void TakePhoto(int camera_type, float lv);
    // Numbers of CameraOf, in the order in which they draw.
    void TakePhotoEx(const std::vector<int>& camera_types, float lv);
    // Shows it, once it is read.
    void ReLoadShareImage(engine::RawImage& image);
    bool SavePhoto() const;

    // Single layers of the world.
    static void CloseMainCullingMask(int layer);
    static void OpenMainCullingMask(int layer);
    // All of them, whoever had hidden the world.
    static void SetMainCullingMask();

    void OnInit() override;

private:
    enum CameraType { Main = 1, Interface = 2, Share = 3 };
    static engine::Ref<engine::Camera> CameraOf(int type);
    static std::string PicturePath();
    engine::Task Load(engine::Ref<engine::RawImage> image);
};

}
