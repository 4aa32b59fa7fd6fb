/*
 * Draws a coloured cover with a rectangular hole over a target control and lets touches through at
 * that hole. UpdateView compares the target's position and size with the stored ones and marks the
 * mesh dirty on a change; FillMesh builds the bands from those stored values. TakesHit does not
 * use them but asks the target itself.
 */
#include "client/ui/game/guide/HighLightMask.h"

#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/ui/framework/widgets/RivexCamera.h"
#include "engine/ui/Raycaster.h"

namespace Ombrin {

using namespace engine;

bool HighLightMask::IsTargetThere() const {
    return targetRectTransform && targetRectTransform->GetObject().IsActiveInScene();
}

void HighLightMask::UpdateView() {
    const bool isValid = RivexCamera::uiCamera && IsTargetThere();
    // The mesh is rebuilt once when the target comes or goes; without this a cover would stay
    // after its target was hidden.
    if (std::exchange(_isValid, isValid) != isValid)
        MarkVerticesDirty();
    if (!isValid)
        return;
    const Vector3 position = targetRectTransform->Position();
    const Vector3 inView = RivexCamera::uiCamera->WorldToViewport(position);
    if (inView.x <= 0 || inView.x >= 1 || inView.y <= 0 || inView.y >= 1)
        return;
    const Vector2 size = targetRectTransform->Size();
    if (AreEqual(position, _targetPosition) && AreEqual(size, _targetSize))
        return;
    _targetPosition = position;
    _targetSize = size;
    // If the centre can't be found, the old one stays in use with the new size.
    _targetCenter = FindCentre(*targetRectTransform, GetRectTransform()).value_or(_targetCenter);
    CallLuaMethodManager::ResetEffectPosition();
    MarkVerticesDirty();
}

void HighLightMask::FillMesh(VertexList& mesh) {
    mesh.Clear();
    if (_isValid)
        FillAround(
            mesh, GetRectTransform().GetRect(),
            {_targetCenter.x - _targetSize.x / 2, _targetCenter.y - _targetSize.y / 2, _targetSize.x, _targetSize.y},
            GetColour().To8());
}

bool HighLightMask::TakesHit(Vector2 screenPoint, const Camera* camera) const {
    return IsTargetThere() && !ContainsScreenPoint(*targetRectTransform, screenPoint, camera);
}

Vector2 CountTargetCenter(Vector2 point, Vector2 pivot, Vector2 size) {
    const auto isUsual = [](float part) { return part == 0 || part == 0.5f || part == 1; };
    // With point (10, 20), pivot (0, 1) and size (100, 40) the offset is (50, -20), so the middle
    // is (60, 0).
    return isUsual(pivot.x) && isUsual(pivot.y) ? point + (Vector2(0.5f) - pivot) * size : point;
}

void FillAround(VertexList& mesh, const Rect& area, const Rect& hole, Colour8 colour) {
    // Left and right take the full height, top and bottom just the hole's width, so the bands
    // don't overlap and a translucent colour is not blended twice.
    const Rect bands[] = {
        {area.x, area.y, hole.x - area.x, area.height},
        {hole.x, hole.Top(), hole.width, area.Top() - hole.Top()},
        {hole.Right(), area.y, area.Right() - hole.Right(), area.height},
        {hole.x, area.y, hole.width, hole.y - area.y},
    };
    for (const Rect& band : bands)
        mesh.AddQuad(band, {}, colour);
}

std::optional<Vector2> FindCentre(const RectTransform& target, const RectTransform& space) {
    const Camera* const camera = RivexCamera::uiCamera.Get();
    if (!camera)
        return {};
    const std::optional<Vector2> point =
        ScreenToLocal(space, Vector2(camera->WorldToScreen(target.Position())), camera);
    return point ? std::optional(CountTargetCenter(*point, target.Pivot(), target.Size())) : std::nullopt;
}

}
