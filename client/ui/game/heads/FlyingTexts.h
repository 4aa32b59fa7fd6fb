#pragma once

#include "client/ui/framework/widgets/text/RivexFontsController.h"
#include "client/ui/game/heads/UIHeadDynamicInfo.h"

namespace Ombrin {

// The flying texts of a panel, which has a child "Window" with their "DynamicTemplate" and "fonts". Widgets are used
// again and again.
class FlyingTexts {
public:
    // New widgets are made while there are fewer than `most` texts; one text too many is not seen.
    explicit FlyingTexts(std::size_t most) : m_most(most) {}

    void Start(engine::Object& panel);
    // Nothing is to be shown while the panel is hidden.
    bool IsShown() const { return m_rootObj && m_rootObj->IsActiveInScene(); }
    void Show(const HeadBarInfo& style, FlyingText text, const SceneCameras& cameras);
    // Once a frame: texts that are over make place, others go on.
    void Update(const SceneCameras& cameras);
    // Those that fly are over at once.
    void EndAll();

    // Of the widgets that wait, and of all.
    void DestroyWaiting();
    void DestroyAll();

private:
    static constexpr std::size_t MAX_CACHE_COUNT = 60;
    using Widgets = std::vector<engine::Ref<UIHeadDynamicInfo>>;

    engine::Ref<UIHeadDynamicInfo> TakeWidget();
    void Remove(std::size_t index);

    std::size_t m_most;
    engine::Ref<engine::Object> m_rootObj, m_headTemplateObj;
    engine::Ref<RivexFontsController> m_fontsController;
    // The oldest first.
    Widgets m_activeUIHeadDynamicList, m_uiHeadDynamicInfoCache;
};

}
