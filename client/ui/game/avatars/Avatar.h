#pragma once

#include "client/characters/shadows/ShadowRender.h"
#include "engine/render/Light.h"
#include "schema/config/ui_scene.pb.h"

namespace Ombrin::Common {

enum class ECameraType { Perspective, Orthographic };
enum class ERenderTargetType { EFullRenderTarget, EHalfRenderTarget, EHeadRenderTarget };

// Draws one figure into a picture, with a camera that sees its layer alone. Its record says where the camera stands,
// and whether there are a light and a shadow for it. All of this goes with the avatar.
class Avatar {
    template <class T>
    using Ref = engine::Ref<T>;

public:
    struct View {
        int layer = 0;
        ECameraType camera = ECameraType::Orthographic;
        ERenderTargetType target = ERenderTargetType::EFullRenderTarget;
        // Of a new picture.
        int width = 600, height = 600;
        // For the names of what is made.
        int index = 0;
        engine::Transform* parent = nullptr;
    };

    Avatar() = default;
    Avatar(const Avatar&) = delete;
    ~Avatar() { Clear(); }

    // The figure stands where it will be seen. Without a record the camera stays where it is.
    void InitAvatar(engine::Object& figure, const Config::CfgAvatarInfo* record, const View& view);
    // It is drawn anew in each frame.
    const Ref<engine::RenderTexture>& GetAvatarTexture() const { return m_texture; }
    const Ref<engine::Camera>& avatarCamera() const { return m_camera; }
    void Clear();

private:
    void MakeCamera(const View& view);
    void PlaceCamera(engine::Object& figure, const Config::CfgCameraRenderInfo* record, ECameraType type);
    void SetLight(const Config::CfgAvatarInfo& record, const View& view);
    void OpenShadow(engine::Object& figure, const Config::CfgAvatarInfo& record);

    Ref<engine::Camera> m_camera;
    Ref<engine::RenderTexture> m_texture;
    Ref<engine::Light> m_light;
    Ref<engine::Object> m_shadowPanel;
};

}
