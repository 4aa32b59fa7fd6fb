#pragma once

#include "client/arena/units/UnitPlayer.h"
#include "client/characters/effects/FxInstance.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"

namespace Vortak_UI {

// What the player has: time, hit points, energy, experience and level. Arrows at the edge lead to reward boxes that are
// out of sight.
class UIHUD final : public engine::InterfaceComponent {
public:
    engine::Ref<engine::Text> lbTimer, lbLevel, lbHP, lbEnergy;
    engine::Ref<engine::Slider> sliderHPBar, sliderEnergyBar, sliderExpBar;
    // So far before a box the arrow points.
    float targetOffset = 0;
    // For the boxes that are nearest; more boxes have none.
    std::vector<engine::Ref<engine::Graphic>> findList;

    static void Fields(engine::FieldList& fields);
    void Created() override;
    void Enabled() override;
    void EachFrame() override;
    void Disabled() override;

    // "Time Left: 1:05".
    static std::string TimeText(float seconds);
    // Where the way from the one point to the other leaves a rectangle around the middle; none when it doesn't.
    static std::optional<engine::Vector2> LeavesAt(engine::Vector2 from, engine::Vector2 to, engine::Vector2 size);

private:
    void ShowPlayer(const Vortak::UnitPlayer& player) const;
    // How many arrows that takes.
    std::size_t PointAtBoxes(engine::Vector3 player);
    // False for a box that is in sight.
    bool PointAt(engine::Graphic& arrow, engine::Vector3 box, engine::Vector3 player) const;
    // On the canvas, also of what is behind the camera.
    engine::Vector2 PlaceOf(engine::Vector3 scenePoint) const;
    void OnRewardBoxChange(bool isThere, engine::Object& box);
    void OnPlayerLevelUp(Vortak::UnitPlayer& player);

    std::vector<engine::Ref<engine::Object>> m_boxes;
    engine::Ref<Ombrin::Common::FxInstance> m_levelUp;
    engine::Subscription m_boxChanges, m_levelUps;
};

}
