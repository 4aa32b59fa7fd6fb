#pragma once

#include "engine/ui/Graphic.h"

namespace Ombrin {

// Covers its rectangle except for a hole over one control. Only that control can be touched; without one, everything.
class HighLightMask : public engine::Graphic, public engine::HitFilter {
public:
    // Cut out from now on.
    engine::Ref<engine::RectTransform> targetRectTransform;

    // Follows the control now, and in each frame. One that has left the screen leaves its hole behind.
    void UpdateView();
    void LateInFrame() override { UpdateView(); }

    bool TakesHit(engine::Vector2 screenPoint, const engine::Camera* camera) const override;

protected:
    void FillMesh(engine::VertexList& mesh) override;

private:
    bool IsTargetThere() const;

    engine::Vector3 _targetPosition{0};
    engine::Vector2 _targetCenter{0}, _targetSize{0};
    bool _isValid = false;
};

// The middle of a rectangle whose pivot is at this point, for the nine usual pivots; others leave the point as it is.
engine::Vector2 CountTargetCenter(engine::Vector2 point, engine::Vector2 pivot, engine::Vector2 size);
// Four areas around the hole, which may reach beyond.
void FillAround(engine::VertexList& mesh, const engine::Rect& area, const engine::Rect& hole, engine::Colour8 colour);
// Where a control's middle is, in the space of another rectangle; none without the interface's camera.
std::optional<engine::Vector2> FindCentre(const engine::RectTransform& target, const engine::RectTransform& space);

}
