#pragma once

#include "client/entities/kinds/CharacterEntity.h"
#include "client/ui/framework/widgets/SceneCameras.h"
#include "client/ui/framework/widgets/icons/RivexSprite.h"
#include "client/ui/framework/widgets/shapes/RivexGradient.h"
#include "client/ui/framework/widgets/text/Outline.h"
#include "client/ui/game/heads/HeadInfoManager.h"
#include "client/ui/game/heads/ShowTextAnimController.h"
#include "engine/ui/Text.h"

namespace Ombrin {

// What a flying text says, and where.
struct FlyingText {
    std::string name;
    std::string text;
    // Over a character, which the text follows where its style says so; or over a fixed point.
    engine::Ref<CharacterEntity> entity;
    engine::Vector3 point{0};
    // Played by the panel of screen effects at the same place.
    std::string screenEffect;
    // In place of the style's: the text then keeps its own gradient, outline and picture, too.
    std::optional<engine::Colour> colour;
    // In place of the style's, when it is not empty.
    std::string clip;
};

// The widget of a flying text: its letters are on the child "Mid", which moves. A picture may be anywhere in it.
class UIHeadDynamicInfo : public engine::Component {
public:
    // For those that wait for their next text, and those behind the camera.
    static constexpr engine::Vector3 s_InvalidPos = OutOfSight;

    void Show(const HeadBarInfo& style, const engine::Ref<engine::Font>& font, FlyingText text,
              const SceneCameras& cameras);
    void Follow(const SceneCameras& cameras);
    // Without a clip it ends at once.
    bool IsEnded() const { return !m_showTextAnimController || m_showTextAnimController->IsAnimEnd(); }
    void Clear();

    void Created() override;

private:
    void SetLooks(const HeadBarInfo& style);
    void SetGradient(const StyleInfo& style);
    void SetOutline(const StyleInfo& style);
    void SetIcon(const HeadBarInfo& style);
    void PlayClip(const std::string& clip);
    void Place(const SceneCameras& cameras);

    engine::Ref<engine::Transform> m_mid;
    engine::Ref<engine::Text> m_Text;
    engine::Ref<RivexSprite> m_sprite;
    engine::Ref<RivexGradient> m_gradient;
    engine::Ref<Xj::UI::Outline> m_outline;
    engine::Ref<ShowTextAnimController> m_showTextAnimController;
    engine::Vector3 m_midRestPos{0};

    engine::Ref<CharacterEntity> m_entity;
    engine::Vector3 m_point{0};
    // Around that place, so that texts do not hide one another.
    engine::Vector3 m_scatter{0};
    bool m_isFollowing = false;
};

}
