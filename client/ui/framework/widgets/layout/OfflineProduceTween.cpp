/*
 * Sets ten cells on an ellipse and turns them through one shared angle. PlayTurnAround adds to
 * that angle, spaces the cells 36 degrees apart from it, and tells each item its angle so that it
 * can size itself. AutoPlayTween starts the spinning in EachFrame and OnTweenScEnd stops it; a
 * turn by 0 just lays the cells out.
 */
#include "client/ui/framework/widgets/layout/OfflineProduceTween.h"

namespace Ombrin {

using engine::Vector3;

void OfflineProduceItem::Fields(engine::FieldList& fields) {
    fields.Add("m_ScaleForward", &OfflineProduceItem::m_ScaleForward);
    fields.Add("m_ScaleBack", &OfflineProduceItem::m_ScaleBack);
}

float OfflineProduceItem::ScaleAt(float angle, float forward, float back) {
    // The size changes evenly between the quarters. With 450 and 300 it is 1 at 0 and 180, 1 - 90
    // / 300 = 0.7 at 90, and 1 + 90 / 450 = 1.2 at 270.
    if (angle < 90)
        return 1 - angle / back;
    if (angle < 180)
        return 1 - (180 - angle) / back;
    return 1 + (angle < 270 ? angle - 180 : 360 - angle) / forward;
}

void OfflineProduceItem::OnDragStart(float angle) {
    GetTransform().SetLocalScale(Vector3(ScaleAt(angle, m_ScaleForward, m_ScaleBack)));
}

void OfflineProduceTween::Fields(engine::FieldList& fields) {
    fields.Add("m_CellList", &OfflineProduceTween::m_CellList);
    fields.Add("m_Radius", &OfflineProduceTween::m_Radius);
    fields.Add("m_RadiusMini", &OfflineProduceTween::m_RadiusMini);
    fields.Add("m_Rate", &OfflineProduceTween::m_Rate);
    fields.Operation("AutoPlayTween", &OfflineProduceTween::AutoPlayTween);
    fields.Operation("OnTweenScEnd", &OfflineProduceTween::OnTweenScEnd);
}

void OfflineProduceTween::Started() {
    GetTransform().SetLocalScale(Vector3(1));
    m_angle = 0;
    PlayTurnAround(0);
}

void OfflineProduceTween::EachFrame() {
    if (m_isSpinning)
        PlayTurnAround(m_Rate);
}

void OfflineProduceTween::OnTweenScEnd() {
    m_isSpinning = false;
    PlayTurnAround(0);
}

void OfflineProduceTween::PlayTurnAround(float value) {
    if (m_CellList.size() < Cells)
        return;
    m_angle += value;
    const Vector3 centre = GetTransform().LocalPosition();
    for (int cell = 0; cell < Cells; ++cell) {
        const engine::Ref<engine::Transform>& place = m_CellList[static_cast<std::size_t>(cell)];
        if (!place)
            continue;
        constexpr float Between = 360.0f / Cells;
        const float angle = m_angle + Between * static_cast<float>(cell);
        const float radians = angle * engine::DegreesToRadians;
        place->SetLocalPosition(
            {centre.x + std::cos(radians) * m_Radius, centre.y + std::sin(radians) * m_Radius * m_RadiusMini, 0});
        // m_angle is never wrapped and falls below 0 with a negative rate, while ScaleAt needs 0
        // to 360: after one frame at -7 the first cell gets 353.
        if (const auto item = place->GetComponent<OfflineProduceItem>())
            item->OnDragStart(engine::Repeat(angle, 360));
    }
}

}
