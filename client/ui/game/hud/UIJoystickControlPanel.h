#pragma once

#include "client/ui/framework/widgets/effects/UIFxController.h"
#include "client/ui/framework/widgets/icons/RivexSprite.h"
#include "client/ui/game/hud/HeldStick.h"
#include "client/ui/game/hud/HudPanel.h"
#include "engine/motion/TweenPath.h"

namespace Ombrin {

// Moves the player. The stick comes to the finger, and its knob is the button of the mount; beside it is the button for
// taking off and landing. Where he flies by himself another stick steers to the left and the right.
class UIJoystickControlPanel : public HudPanel {
    template <class T>
    using Ref = engine::Ref<T>;
    using Vector2 = engine::Vector2;

public:
    void EachFrame() override;

protected:
    void OnStart() override;
    void OnRegisterUIEvent() override;
    void OnShow() override;
    void OnClose() override;
    void OnRemove() override {}

private:
    // One of the two, and where it rests.
    struct Stick {
        HeldStick finger{HeldStick::Taken::ByDrag};
        FloatingStick place;
        Ref<engine::Object> root;
        Ref<engine::Transform> knob;
        Vector2 rootRest{0}, knobRest{0};
        float reach = 0;

        void Take(Vector2 pixels);
        // Where the finger is from the base.
        Vector2 Move(Vector2 pixels);
        void PlaceKnob(Vector2 offset) const;
        void GoHome();
    };

    void InitMoveStick();
    void InitFlyStick();
    void InitFlyEffect();

    void OnBeginDrag(Vector2 place);
    void OnDrag(Vector2 movement);
    void OnEndDrag(bool isByFinger);
    void OnClick();
    void OnFlyBeginDrag(Vector2 place);
    void OnFlyDrag(Vector2 movement);
    void OnFlyEndDrag(bool isByFinger);

    void OnSkillFly();
    void OnFlyOpenStateRefresh();
    void OnMountOpenStateRefresh();
    void OnFlyStateChange();
    void PlayFlyUIEffect();
    void OnLoadSceneFinish();

    Stick m_move, m_fly;
    // As seen from the base.
    Vector2 m_direction{0};
    Ref<RivexSprite> m_BgImage, m_skillFlySprite;
    Ref<engine::TweenPath> m_flyEffectPath;
    Ref<UIFxController> m_flyEffect;
    engine::Vector3 m_initFlyEffectPos{0};
};

}
