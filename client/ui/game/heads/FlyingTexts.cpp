#include "client/ui/game/heads/FlyingTexts.h"

#include "client/core/utilities/ObjectCommonUtils.h"

using engine::Object;
using engine::Ref;

namespace Ombrin {

void FlyingTexts::Start(Object& panel) {
    const auto find = [&panel](std::string_view path) {
        const Ref<engine::Transform> found = panel.GetTransform().Find(path);
        return found ? Ref<Object>(found->GetObject()) : Ref<Object>();
    };
    m_RootObj = find("Window");
    m_HeadTemplateObj = find("Window/DynamicTemplate");
    if (m_HeadTemplateObj)
        m_HeadTemplateObj->SetActive(false);
    m_FontsController = ObjectCommonUtils::GetComponentOrAdd<RivexFontsController>(find("Window/fonts"));
}

Ref<UIHeadDynamicInfo> FlyingTexts::TakeWidget() {
    if (!m_UIHeadDynamicInfoCache.empty()) {
        const Ref<UIHeadDynamicInfo> widget = m_UIHeadDynamicInfoCache.front();
        m_UIHeadDynamicInfoCache.erase(m_UIHeadDynamicInfoCache.begin());
        return widget;
    }
    if (!m_HeadTemplateObj || m_ActiveUIHeadDynamicList.size() >= m_most)
        return {};
    const Ref<Object> copy = m_HeadTemplateObj->Copy(&m_RootObj->GetTransform());
    copy->SetActive(true);
    return copy->GetOrAddComponent<UIHeadDynamicInfo>();
}

void FlyingTexts::Show(const HeadBarInfo& style, FlyingText text, const SceneCameras& cameras) {
    const Ref<UIHeadDynamicInfo> widget = TakeWidget();
    if (!widget)
        return;
    widget->GetObject().SetName(std::move(text.name));
    widget->GetTransform().SetLocalScale(engine::Vector3(1));
    const Ref<engine::Font> font = m_FontsController && style.m_StyleInfo
                                       ? m_FontsController->GetUIFontByName(style.m_StyleInfo->fontName())
                                       : Ref<engine::Font>();
    widget->Show(style, font, std::move(text), cameras);
    m_ActiveUIHeadDynamicList.push_back(widget);
}

void FlyingTexts::Update(const SceneCameras& cameras) {
    for (std::size_t i = m_ActiveUIHeadDynamicList.size(); i-- > 0;) {
        const Ref<UIHeadDynamicInfo>& widget = m_ActiveUIHeadDynamicList[i];
        if (!widget || widget->IsEnded())
            Remove(i);
        else
            widget->Follow(cameras);
    }
}

void FlyingTexts::Remove(std::size_t index) {
    const auto place = m_ActiveUIHeadDynamicList.begin() + static_cast<std::ptrdiff_t>(index);
    const Ref<UIHeadDynamicInfo> widget = *place;
    m_ActiveUIHeadDynamicList.erase(place);
    if (!widget)
        return;
    if (m_UIHeadDynamicInfoCache.size() >= MAX_CACHE_COUNT)
        return widget->GetObject().Destroy();
    widget->Clear();
    m_UIHeadDynamicInfoCache.push_back(widget);
}

void FlyingTexts::DestroyWaiting() {
    for (const Ref<UIHeadDynamicInfo>& widget : std::exchange(m_UIHeadDynamicInfoCache, {})) {
        if (widget)
            widget->GetObject().Destroy();
    }
}

void FlyingTexts::DestroyAll() {
    DestroyWaiting();
    m_UIHeadDynamicInfoCache = std::exchange(m_ActiveUIHeadDynamicList, {});
    DestroyWaiting();
}

}
