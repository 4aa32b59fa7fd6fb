/*
 * Shows short-lived texts with widgets copied from a template and used again. Show takes a waiting
 * widget or makes a copy, and puts it in the active list; Update moves it on until it has ended,
 * and Remove then clears it and puts it with the waiting ones. Start must come first, since it
 * finds the template, the parent for copies and the fonts.
 */
#include "client/ui/game/heads/FlyingTexts.h"

#include "client/core/utilities/ObjectCommonUtils.h"

namespace Ombrin {

using engine::Object;
using engine::Ref;

void FlyingTexts::Start(Object& panel) {
    const auto find = [&panel](std::string_view path) {
        const Ref<engine::Transform> found = panel.GetTransform().Find(path);
        return found ? Ref<Object>(found->GetObject()) : Ref<Object>();
    };
    m_rootObj = find("Window");
    m_headTemplateObj = find("Window/DynamicTemplate");
    if (m_headTemplateObj)
        m_headTemplateObj->SetActive(false);
    m_fontsController = ObjectCommonUtils::GetComponentOrAdd<RivexFontsController>(find("Window/fonts"));
}

Ref<UIHeadDynamicInfo> FlyingTexts::TakeWidget() {
    if (!m_uiHeadDynamicInfoCache.empty()) {
        const Ref<UIHeadDynamicInfo> widget = m_uiHeadDynamicInfoCache.front();
        m_uiHeadDynamicInfoCache.erase(m_uiHeadDynamicInfoCache.begin());
        return widget;
    }
    // No widget waits at this point, so the active ones are all there are, and their total can't
    // grow past the limit.
    if (!m_headTemplateObj || m_activeUIHeadDynamicList.size() >= m_most)
        return {};
    const Ref<Object> copy = m_headTemplateObj->Copy(&m_rootObj->GetTransform());
    copy->SetActive(true);
    return copy->GetOrAddComponent<UIHeadDynamicInfo>();
}

void FlyingTexts::Show(const HeadBarInfo& style, FlyingText text, const SceneCameras& cameras) {
    const Ref<UIHeadDynamicInfo> widget = TakeWidget();
    if (!widget)
        return;
    // The name is moved out here, so the text that goes to the widget below no longer carries it.
    widget->GetObject().SetName(std::move(text.name));
    widget->GetTransform().SetLocalScale(engine::Vector3(1));
    const Ref<engine::Font> font = m_fontsController && style.m_StyleInfo
                                       ? m_fontsController->GetUIFontByName(style.m_StyleInfo->fontName())
                                       : Ref<engine::Font>();
    widget->Show(style, font, std::move(text), cameras);
    m_activeUIHeadDynamicList.push_back(widget);
}

void FlyingTexts::Update(const SceneCameras& cameras) {
    // Backwards, because Remove erases at i and shifts just the entries already visited. The test
    // comes before the decrement, so index 0 is reached and an empty list does nothing.
    for (std::size_t i = m_activeUIHeadDynamicList.size(); i-- > 0;) {
        const Ref<UIHeadDynamicInfo>& widget = m_activeUIHeadDynamicList[i];
        if (!widget || widget->IsEnded())
            Remove(i);
        else
            widget->Follow(cameras);
    }
}

void FlyingTexts::EndAll() {
    while (!m_activeUIHeadDynamicList.empty())
        Remove(m_activeUIHeadDynamicList.size() - 1);
}

void FlyingTexts::Remove(std::size_t index) {
    const auto place = m_activeUIHeadDynamicList.begin() + static_cast<std::ptrdiff_t>(index);
    // A copy, because the erase below would invalidate a reference into the list.
    const Ref<UIHeadDynamicInfo> widget = *place;
    m_activeUIHeadDynamicList.erase(place);
    if (!widget)
        return;
    // With 60 already waiting, one more is destroyed instead of kept.
    if (m_uiHeadDynamicInfoCache.size() >= MAX_CACHE_COUNT)
        return widget->GetObject().Destroy();
    widget->Clear();
    m_uiHeadDynamicInfoCache.push_back(widget);
}

void FlyingTexts::DestroyWaiting() {
    for (const Ref<UIHeadDynamicInfo>& widget : std::exchange(m_uiHeadDynamicInfoCache, {})) {
        if (widget)
            widget->GetObject().Destroy();
    }
}

void FlyingTexts::DestroyAll() {
    DestroyWaiting();
    // The waiting list was emptied just before, so it can take the active widgets for the second
    // call. Without the first call this assignment would drop waiting widgets without destroying
    // their objects.
    m_uiHeadDynamicInfoCache = std::exchange(m_activeUIHeadDynamicList, {});
    DestroyWaiting();
}

}
