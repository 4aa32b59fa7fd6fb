/*
 * Brings effects into interface panels, sorted and masked like the rest of the panel. Play and
 * PreloadFx fetch an instance from FxManager, which stays hidden until its loaded callback raises
 * m_fxLoadComplete. The next EachFrame hands it to the UIParticleGraphic, shows it, plays it
 * unless it was only preloaded, and tells OnLoadCompleteEvent. UnLoad goes the other way and puts
 * the instance into the cache. UIStaticFxController and RivexParticleAdapterResolution treat
 * particles that stand in the panel already, once at their start.
 */
#include "client/ui/framework/widgets/effects/UIFxController.h"

#include "client/characters/effects/FxManager.h"
#include "client/core/base/OmbrinGame.h"
#include "client/core/utilities/LayerUtils.h"

namespace Ombrin {

using Common::FxInstance;
using Common::FxManager;
using engine::MaskInteraction;
using engine::Ref;
using engine::Vector3;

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
    m_particleGraphic = GetObject().GetOrAddComponent<UIParticleGraphic>();
}

void UIFxController::Enabled() {
    if (m_PlayMode == EPlayMode::AutoPlay)
        Play(false);
}

void UIFxController::Disabled() {
    // In AutoPlay the instance is kept while hidden, so the Play in Enabled can start it again
    // without loading.
    if (m_PlayMode != EPlayMode::AutoPlay && OmbrinGame::is_playing)
        UnLoad();
}

void UIFxController::Destroyed() {
    if (OmbrinGame::is_playing)
        UnLoad();
}

bool UIFxController::Shows(const std::string& fxName) const {
    return m_fxInstance && m_fxInstance->Key() == fxName && m_fxInstance->isLoaded() && !m_fxInstance->empty();
}

bool UIFxController::Play(bool isClear) {
    if (m_FxName.empty())
        return false;
    m_isPreloadFx = false;
    // Shows is also false while the effect is still loading, so a call in that time begins the
    // load afresh.
    if (isClear || !Shows(m_FxName))
        Load();
    if (m_fxInstance)
        m_fxInstance->Play();
    return true;
}

bool UIFxController::Play(const std::string& fxName) {
    if (fxName.empty())
        return false;
    m_isPreloadFx = false;
    // The exchange gives back the old name, so a new name loads. With the same name the present
    // instance is used again, even if it is still loading; after Stop there is none, and it loads.
    if (std::exchange(m_FxName, fxName) != fxName || !m_fxInstance || m_fxInstance->empty())
        Load();
    if (m_fxInstance)
        m_fxInstance->Play();
    return true;
}

bool UIFxController::PreloadFx() {
    if (m_FxName.empty())
        return false;
    if (Shows(m_FxName))
        return true;
    m_isPreloadFx = true;
    Load();
    return true;
}

void UIFxController::Clear() {
    UnLoad();
    m_FxName.clear();
}

void UIFxController::Load() {
    UnLoad();
    m_fxInstance = FxManager::GetInstance().GetFxInstance(m_FxName, Common::EFxType::EFx_UI, LayerUtils::UILayer);
    if (!m_fxInstance || m_fxInstance->empty())
        return;
    engine::Transform& place = m_fxInstance->GetTransform();
    // Hidden until EachFrame has set its sorting order and mask; otherwise it could show for a
    // moment in the wrong layer.
    place.GetObject().SetActive(false);
    place.SetParent(&GetTransform(), engine::Keep::LocalPlace);
    place.SetLocalPlace(Vector3(0), engine::NoRotation);
    m_fxInstance->AddLoadedCallback(engine::Bind<&UIFxController::OnLoaded>(this));
}

void UIFxController::OnLoaded(FxInstance& instance) {
    m_fxLoadComplete = true;
    if (!engine::Approximately(m_Scale, 1))
        instance.SetScaleOfAll(m_Scale);
}

void UIFxController::EachFrame() {
    // Taking the flag down while reading it makes the steps below run once for each load.
    if (!std::exchange(m_fxLoadComplete, false) || !m_fxInstance)
        return;
    // Has to come before showing and playing. The renderers are found although the object is still
    // inactive, as the search includes inactive ones.
    Adopt();
    m_fxInstance->GetObject().SetActive(true);
    if (!m_isPreloadFx)
        m_fxInstance->Play();
    OnLoadCompleteEvent();
}

void UIFxController::Adopt() {
    m_particleGraphic->InitParticleSystem(m_MaskInteraction, m_fxInstance->GetObject());
}

void UIFxController::UnLoad() {
    // Otherwise a load that had just finished for the old effect would count for the one that
    // comes next.
    m_fxLoadComplete = false;
    if (!m_fxInstance)
        return;
    // Before the instance goes to the cache its renderers must get their own sorting orders back,
    // or its next user would add to raised ones.
    if (m_particleGraphic)
        m_particleGraphic->ResetData();
    FxManager::GetInstance().AddCache(std::exchange(m_fxInstance, {}));
}

void UIFxController::SetDepth(int depth) {
    m_Depth = depth;
    if (m_particleGraphic)
        m_particleGraphic->SetDepth(depth);
}

void UIFxController::ChangeDepth(int depth) {
    SetDepth(depth);
    // Taking it over a second time doesn't add the depths up, since InitParticleSystem resets the
    // renderers first.
    if (m_particleGraphic && m_fxInstance && m_fxInstance->isLoaded())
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
    // The depth has to be set first: InitParticleSystem adds it to the renderers as it stands at
    // that moment.
    graphic->SetDepth(m_Depth);
    graphic->InitParticleSystem(m_MaskInteraction, GetObject());
}

void RivexParticleAdapterResolution::Started() {
    // Inactive ones are included, so particles that are shown later are already cut at the mask.
    for (const auto& each :
         GetObject().GetComponentsInChildren<engine::ParticleRenderer>(engine::Search::WithInactive)) {
        each->mask = MaskInteraction::VisibleInside;
        each->maskFrom = m_Mask;
    }
}

}
