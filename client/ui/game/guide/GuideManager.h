#pragma once

#include "client/core/base/ClientEventManager.h"
#include "client/ui/framework/events/EventTriggerListener.h"
#include "client/ui/game/guide/Guide.h"
#include "client/ui/game/guide/HighLightMask.h"

namespace Ombrin {

// Shows the player one control at a time and waits until he uses it. Scripts say which, by the path of the control
// below the root of its layer. What is seen of it is in the panel "GuidePanel".
class GuideManager : public VessorSingleton<GuideManager> {
public:
    // How the player has to touch the control. Anything else never ends the step.
    enum ETouchType { Click = 1, DoubleClick, Drag, LongPress };

    // Waits until the control is there. A forced step lets the player use nothing else; `checkIsClone` also looks for a
    // panel that is called like a copy.
    void ShowTarget(const std::string& key_name, int layer, bool checkIsClone, bool force, int touch_type);
    // Ends the step, or the wait for its control. The scripts hear nothing.
    void CancelTargetObj();
    // The scripts hear that a step was done, or hidden, in another way.
    void CancelTargetObjByOther();
    void HideTargetObjByOther();

    static bool CheckGuidePath(const std::string& name, int layer);
    // Its middle, in the space of the mask; none without a step.
    std::optional<std::vector<float>> GetGuideTargetPosition();
    std::optional<std::vector<float>> GetGuideTargetSize() const;
    // 0 when it is not there, 1 when it is on the screen, and 2 when it is outside.
    static int CountGuideTargetIsInView(const std::string& key_name, int layer);
    void PlayBgCyc();

    void OnUpdate(float frameTime) override;

protected:
    void OnInit() override;

private:
    engine::Task Search(std::string name, int layer, bool checkIsClone, bool force, int touch_type);
    void CoverTarget(engine::Object& target, HighLightMask& forcedMask);
    EventTriggerListener::VoidDelegate* TouchOf(const engine::Ref<engine::Object>& target) const;
    void OnTargetUsed(engine::Object& target);
    static void OnUserApChange(const Common::ClientEvent::ClientEvent&);

    engine::TaskHandle m_search;
    engine::Ref<engine::RectTransform> maskTans;
    engine::Ref<engine::Object> canvasObj;
    engine::Ref<HighLightMask> mask;
    // The invisible copy of a control over the mask, which hands clicks on.
    engine::Ref<engine::Object> gs;
    engine::Ref<Guide> cycGuide;
    int touch_click = 0;
};

}
