#include "client/ui/framework/widgets/effects/UIFxController.h"

#include "client/characters/effects/FxManager.h"
#include "client/core/base/OmbrinGame.h"
#include "client/core/utilities/LayerUtils.h"

using engine::MaskInteraction;
using engine::Ref;
using engine::Vector3;
using Ombrin::Common::FxInstance;
using Ombrin::Common::FxManager;

namespace Ombrin {

namespace {

const std::vector<std::string_view> MaskNames{"none", "visibleInside", "visibleOutside"};

}

void UIFxController::Fields(engine::FieldList& fields) {
    fields.Add("m_FxName", &UIFxController::m_FxName);
    fields.Add("m_PlayMode", &UIFxController::m_PlayMode, {"", "play", "autoPlay"});
    fields.Add("m_MaskInteraction", &UIFxController::m_MaskInteraction, MaskNames);
    fields.Add("m_Depth", &UIFxController::m_Depth);
    fields.Add("m_Scale", &UIFxController::m_Scale);
}

void UIFxController::Created() {
    InterfaceComponent::Created();
    m_ParticleGraphic = GetObject().GetOrAddComponent<UIParticleGraphic>();
}

void UIFxController::Enabled() {
    if (m_PlayMode == EPlayMode::AutoPlay)
        Play(false);
}

void UIFxController::Disabled() {
    if (m_PlayMode != EPlayMode::AutoPlay && OmbrinGame::is_playing)
        UnLoad();
}

void UIFxController::Destroyed() {
    if (OmbrinGame::is_playing)
        UnLoad();
}

bool UIFxController::Shows(const std::string& fxName) const {
    return m_FxInstance && m_FxInstance->Key() == fxName && m_FxInstance->isLoaded();
}

bool UIFxController::Play(bool isClear) {
    if (m_FxName.empty())
        return false;
    m_IsPreloadFx = false;
    if (isClear || !Shows(m_FxName))
        Load();
    if (m_FxInstance)
        m_FxInstance->Play();
    return true;
}

bool UIFxController::Play(const std::string& fxName) {
    if (fxName.empty())
        return false;
    m_IsPreloadFx = false;
    if (std::exchange(m_FxName, fxName) != fxName || !m_FxInstance)
        Load();
    if (m_FxInstance)
        m_FxInstance->Play();
    return true;
}

bool UIFxController::PreloadFx() {
    if (m_FxName.empty())
        return false;
    if (Shows(m_FxName))
        return true;
    m_IsPreloadFx = true;
    Load();
    return true;
}

void UIFxController::Clear() {
    UnLoad();
    m_FxName.clear();
}

void UIFxController::Load() {
    UnLoad();
    m_FxInstance = FxManager::GetInstance().GetFxInstance(m_FxName, Common::EFxType::EFx_UI, LayerUtils::UILayer);
    if (!m_FxInstance || m_FxInstance->empty())
        return;
    engine::Transform& place = m_FxInstance->GetTransform();
    place.GetObject().SetActive(false);
    place.SetParent(&GetTransform(), engine::Keep::LocalPlace);
    place.SetLocalPlace(Vector3(0), engine::NoRotation);
    m_FxInstance->AddLoadedCallback(engine::Bind<&UIFxController::OnLoaded>(this));
}

void UIFxController::OnLoaded(FxInstance& instance) {
    m_FxLoadComplete = true;
    if (!engine::Approximately(m_Scale, 1))
        instance.SetScaleOfAll(m_Scale);
}

void UIFxController::EachFrame() {
    if (!std::exchange(m_FxLoadComplete, false) || !m_FxInstance)
        return;
    Adopt();
    m_FxInstance->GetObject().SetActive(true);
    if (!m_IsPreloadFx)
        m_FxInstance->Play();
    OnLoadCompleteEvent();
}

void UIFxController::Adopt() {
    m_ParticleGraphic->InitParticleSystem(m_MaskInteraction, m_FxInstance->GetObject());
}

void UIFxController::UnLoad() {
    m_FxLoadComplete = false;
    if (!m_FxInstance)
        return;
    if (m_ParticleGraphic)
        m_ParticleGraphic->ResetData();
    FxManager::GetInstance().AddCache(std::exchange(m_FxInstance, {}));
}

void UIFxController::SetDepth(int depth) {
    m_Depth = depth;
    if (m_ParticleGraphic)
        m_ParticleGraphic->SetDepth(depth);
}

void UIFxController::ChangeDepth(int depth) {
    SetDepth(depth);
    if (m_ParticleGraphic && m_FxInstance && m_FxInstance->isLoaded())
        Adopt();
}

void UIStaticFxController::Fields(engine::FieldList& fields) {
    fields.Add("m_Depth", &UIStaticFxController::m_Depth);
    fields.Add("m_MaskInteraction", &UIStaticFxController::m_MaskInteraction, MaskNames);
}

// By now it stands on its canvas. A graphic that was there before goes its own way.
void UIStaticFxController::Started() {
    if (GetComponent<UIParticleGraphic>())
        return;
    const Ref<UIParticleGraphic> graphic = AddComponent<UIParticleGraphic>();
    graphic->SetDepth(m_Depth);
    graphic->InitParticleSystem(m_MaskInteraction, GetObject());
}

void RivexParticleAdapterResolution::Started() {
    for (const auto& each :
         GetObject().GetComponentsInChildren<engine::ParticleRenderer>(engine::Search::WithInactive)) {
        each->mask = MaskInteraction::VisibleInside;
        each->maskFrom = m_Mask;
    }
}

}
