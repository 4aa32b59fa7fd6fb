/*
 * Applies the player's picture settings to the camera and its effects. Resolution and samples act
 * at once, while bloom and colour grading only set m_updatePost, and EachFrame then builds one new
 * profile however many changes came before it. The profile names come from the scripts, and
 * GetPostProfile merges the named profiles part by part. The static functions for the resolution
 * work with the saved value and with the component created last.
 */
#include "client/characters/graphics/GraphicToggleSetting.h"

#include "client/core/base/ClientEventManager.h"
#include "client/core/neighbours/InterfaceServices.h"
#include "client/core/storage/PlayerPrefsManager.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/resources/loading/ResourceProcessor.h"

namespace Ombrin {

using engine::PostProfile;
using engine::Ref;

namespace {

constexpr const char* ResolutionKey = "ResolutionScale";

// The local type gives this reference a service slot of its own, shared by instance() and
// Created().
Ref<GraphicToggleSetting>& Last() {
    struct Slot {
        Ref<GraphicToggleSetting> setting;
    };
    return engine::Service<Slot>::Get().setting;
}

}

Ref<GraphicToggleSetting> GraphicToggleSetting::instance() {
    return Last();
}

void GraphicToggleSetting::Created() {
    Last() = *this;
    // References that are already set are kept; only empty ones are looked up on the same object.
    // One that isn't found stays empty, which is why the methods test them before use.
    if (!m_mainCamera)
        m_mainCamera = GetComponent<engine::Camera>();
    if (!m_postBehaviour)
        m_postBehaviour = GetComponent<engine::PostProcessing>();
    if (!m_motionBlur)
        m_motionBlur = GetComponent<engine::MotionBlur>();
}

void GraphicToggleSetting::InitApplyResolution() {
    if (const Ref<GraphicToggleSetting> setting = instance())
        setting->SetResolution(PlayerPrefsManager::ReadLocalDatabase(ResolutionKey, 1.0f));
}

void GraphicToggleSetting::InitResolution(float scale) {
    // HasKey is given the full key from GetKey, while reading and saving take the bare name. A
    // value that is already saved is never overwritten here.
    if (!PlayerPrefsManager::HasKey(PlayerPrefsManager::GetKey(ResolutionKey)))
        PlayerPrefsManager::SaveLocalDatabase(ResolutionKey, scale);
}

void GraphicToggleSetting::SetResolution(float scale) {
    // The exchange stores the new value and compares the old one in a single step. As the scale
    // starts at 1, applying a saved 1 does nothing unless another was set before.
    if (std::exchange(s_resolution_scale, scale) == scale)
        return;
    InterfaceServices::Get().SetScreenScale(scale);
    using namespace Common::ClientEvent;
    ClientEventManager::RaiseOnceLater(CE_Refresh_MainRoot, 0.5f);
}

void GraphicToggleSetting::SetAnti(int anti) {
    if (std::exchange(s_anti, anti) != anti)
        engine::Screen::SetSamples(std::max(anti, 1));
}

void GraphicToggleSetting::SetColorGrading(int color_g) {
    if (std::exchange(s_color_grading, color_g) != color_g)
        m_updatePost = true;
}

void GraphicToggleSetting::EnableBloom(bool enable) {
    if (std::exchange(s_enable_bloom, enable) == enable)
        return;
    // The profile follows in EachFrame, but the camera's HDR is switched right here together with
    // bloom.
    m_updatePost = true;
    if (m_mainCamera)
        m_mainCamera->allowsHdr = enable;
}

void GraphicToggleSetting::BeginMotionBlur(float amount) {
    if (!s_motion_blur || !m_motionBlur)
        return;
    m_motionBlur->amount = amount;
    m_motionBlur->SetEnabled(true);
}

void GraphicToggleSetting::StopMotionBlur() {
    // Doesn't ask s_motion_blur, so a blur that began while it was allowed can still be ended
    // afterwards.
    if (m_motionBlur)
        m_motionBlur->SetEnabled(false);
}

std::vector<std::string> GraphicToggleSetting::GetPostName(int bloom, int color, int depth) {
    std::vector<std::string> names;
    for (const engine::Value& name : CallLuaMethodManager::GetPostName(bloom, color, depth))
        names.push_back(name.Text());
    return names;
}

Ref<PostProfile> GraphicToggleSetting::GetPostProfile(const std::vector<std::string>& names) const {
    // A new asset takes the parts, so the loaded profiles, which others may use as well, stay as
    // they are.
    const Ref<PostProfile> made = engine::MakeAsset<PostProfile>();
    const auto take = [&](auto part, const PostProfile& from, bool isWanted) {
        // Later names win, but only with parts they have enabled: if A and B both enable bloom,
        // B's is taken; if B has it disabled, A's remains.
        if (isWanted && (from.*part).isEnabled)
            (*made).*part = from.*part;
    };
    for (const std::string& name : names) {
        const Ref<PostProfile> named = Common::Resource::ResourceProcessor::GetInstance().GetPostProfile(name);
        if (!named)
            continue;
        take(&PostProfile::bloom, *named, s_enable_bloom);
        take(&PostProfile::colourGrading, *named, s_color_grading > 0);
        take(&PostProfile::depthOfField, *named, s_depth_field);
    }
    return made->HasEffect() ? made : Ref<PostProfile>();
}

void GraphicToggleSetting::EachFrame() {
    // The flag is cleared before the component is tested, so a request isn't kept for later.
    // Writing bloom_index, s_depth_field or s_enablePost directly doesn't set the flag; such a
    // change shows with the next request.
    if (!std::exchange(m_updatePost, false) || !m_postBehaviour)
        return;
    const std::vector<std::string> names = GetPostName(bloom_index, s_color_grading, 0);
    if (!names.empty())
        m_curProfile = GetPostProfile(names);
    // Without names the camera gets no profile, yet m_curProfile keeps the previous one, and
    // GetCurProfile goes on returning it.
    const Ref<PostProfile> chosen = names.empty() ? Ref<PostProfile>() : m_curProfile;
    m_postBehaviour->profile = chosen;
    m_postBehaviour->SetEnabled(chosen && (s_enablePost || s_enable_bloom || s_color_grading > 0));
}

void GraphicToggleSetting::Fields(engine::FieldList& fields) {
    fields.Add("camera", &GraphicToggleSetting::m_mainCamera);
    fields.Add("finish", &GraphicToggleSetting::m_postBehaviour);
    fields.Add("motionBlur", &GraphicToggleSetting::m_motionBlur);
    fields.Add("usesFinish", &GraphicToggleSetting::s_enablePost);
    fields.Add("bloomIndex", &GraphicToggleSetting::bloom_index);
    fields.Add("resolutionScale", &GraphicToggleSetting::s_resolution_scale);
    fields.Add("samples", &GraphicToggleSetting::s_anti);
    fields.Add("depthOfField", &GraphicToggleSetting::s_depth_field);
    fields.Add("bloom", &GraphicToggleSetting::s_enable_bloom);
    fields.Add("allowsMotionBlur", &GraphicToggleSetting::s_motion_blur);
    fields.Add("colourGrading", &GraphicToggleSetting::s_color_grading);
}

}
