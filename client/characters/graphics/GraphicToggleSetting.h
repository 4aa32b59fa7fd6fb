#pragma once

#include "engine/effects/PostProcessing.h"
#include "engine/render/Camera.h"

namespace Ombrin {

// On the game camera: how its pictures are finished, as the player wants it. The scripts choose the profiles that the
// finish is put together from.
class GraphicToggleSetting final : public engine::Component {
    template <class T>
    using Ref = engine::Ref<T>;

public:
    // The one that was made last.
    static Ref<GraphicToggleSetting> instance();

    // How large the picture is drawn, as a part of the screen. What is saved on the device holds; a default is only
    // saved where there is nothing yet.
    static void InitApplyResolution();
    static void InitResolution(float scale);
    void SetResolution(float scale);

    // Samples for each pixel.
    void SetAnti(int anti);
    // 0 for none.
    void SetColorGrading(int color_g);
    void EnableBloom(bool enable);
    // Allows what follows, for fast flight.
    void EnableMotion(bool enable) { s_motion_blur = enable; }
    void BeginMotionBlur(float amount);
    void StopMotionBlur();

    // What was put together last; absent before.
    const Ref<engine::PostProfile>& GetCurProfile() const { return m_curProfile; }
    // None where nothing of these profiles is wanted.
    Ref<engine::PostProfile> GetPostProfile(const std::vector<std::string>& names) const;
    static std::vector<std::string> GetPostName(int bloom, int color, int depth);

    bool s_enablePost = true;
    int bloom_index = 1;
    float s_resolution_scale = 1;
    int s_anti = 0;
    bool s_depth_field = false;
    bool s_enable_bloom = false;
    bool s_motion_blur = false;
    int s_color_grading = 0;

    void Created() override;
    void EachFrame() override;
    static void Fields(engine::FieldList& fields);

private:
    // Of the same object, unless content says otherwise.
    Ref<engine::Camera> m_mainCamera;
    Ref<engine::PostProcessing> m_postBehaviour;
    Ref<engine::MotionBlur> m_motionBlur;
    Ref<engine::PostProfile> m_curProfile;
    bool m_updatePost = false;
};

}
