#pragma once

#include "engine/object/Object.h"

namespace Ombrin {

// A cell of the ring, smaller at the back and larger in front.
class OfflineProduceItem : public engine::Component {
public:
    // Where on the ring it is: 0 to 360, with the back at 90.
    void OnDragStart(float angle);
    // How large it is there. The ring's depth is a part of these.
    static float ScaleAt(float angle, float forward, float back);
    static void Fields(engine::FieldList& fields);

private:
    float m_ScaleForward = 450, m_ScaleBack = 300;
};

// Ten cells on an ellipse, which can spin.
class OfflineProduceTween : public engine::Component {
public:
    static constexpr int Cells = 10;

    // By so many degrees.
    void PlayTurnAround(float value);
    void AutoPlayTween() { m_isSpinning = true; }
    void OnTweenScEnd();

    void Started() override;
    void EachFrame() override;
    static void Fields(engine::FieldList& fields);

private:
    std::vector<engine::Ref<engine::Transform>> m_CellList;
    float m_Radius = 375;
    // How flat it is.
    float m_RadiusMini = 0.3f;
    // Degrees a frame.
    float m_Rate = -7;
    float m_angle = 0;
    bool m_isSpinning = false;
};

}
