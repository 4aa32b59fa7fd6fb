/*
 * Holds a table that ties tween kinds to the components they can move, with functions that read
 * and write the moved value as a Vector4. Find walks the table from the top and hands out a
 * matching entry; the caller then gets the component from that entry, reads where it stands and
 * writes new numbers to it. Values with fewer than four numbers are padded on reading, and their
 * writers ignore the padding.
 */
#include "engine/motion/MotionChannel.h"

#include "engine/graphics/Graphics.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/Renderer.h"
#include "engine/ui/CanvasParts.h"
#include "engine/ui/Text.h"

namespace engine {

namespace {

// Builds an entry from the types of two lambdas; their values aren't used. Plain function pointers
// can't carry captures, so the lambdas inside make a fresh Read() or Write() for each call. That
// works only as long as the lambdas passed in capture nothing.
template <class T, class Read, class Write>
constexpr MotionChannel Of(TweenKind kind, Read, Write) {
    // The casts to T are unchecked: read and write may only be given a component that came from
    // this same entry's find.
    return {kind, [](const Object& object) -> Ref<Component> { return object.GetComponent<T>(); },
            [](const Component& component) { return Vector4(Read()(static_cast<const T&>(component))); },
            [](Component& component, Vector4 numbers) { Write()(static_cast<T&>(component), numbers); }};
}

Vector4 Numbers(float number) {
    return {number, 0, 0, 0};
}
Vector4 Numbers(Vector3 vector) {
    return {vector, 0};
}
Vector4 Numbers(const Rect& rect) {
    return {rect.x, rect.y, rect.width, rect.height};
}
Colour ColourOf(Vector4 numbers) {
    return {numbers.r, numbers.g, numbers.b, numbers.a};
}
Colour Faded(Colour colour, float alpha) {
    colour.a = alpha;
    return colour;
}

// An override of the colour on the renderer itself counts first, then the main colour of its
// material, and white when it has no material. The channels below write only the override, so the
// material stays as it is.
Colour ColourOf(const Renderer& renderer) {
    const Ref<Material> material = renderer.MainMaterial();
    return ColourOf(renderer.Overrides().Get("_Color", material ? Vector4(material->MainColour()) : Vector4(1)));
}

// In pixels; without a target texture the screen's size counts.
Vector2 TargetSize(const Camera& camera) {
    return camera.target ? Vector2(camera.target->Width(), camera.target->Height())
                         : Vector2(Screen::Width(), Screen::Height());
}
// An aspect of 0 or less counts as not set, and the shape of the pixel rectangle is used instead.
// Its height is taken as at least 1, so an empty rectangle causes no division by zero.
float Shape(const Camera& camera) {
    const Rect pixels = camera.PixelRect();
    return camera.aspect > 0 ? camera.aspect : pixels.width / std::max(pixels.height, 1.0f);
}

constexpr auto LocalPosition = [](const Transform& place) { return Numbers(place.LocalPosition()); };
constexpr auto SetLocalPosition = [](Transform& place, Vector4 to) { place.SetLocalPosition(Vector3(to)); };
constexpr auto LocalAngles = [](const Transform& place) { return Numbers(place.LocalEulerAngles()); };
constexpr auto SetLocalAngles = [](Transform& place, Vector4 to) { place.SetLocalEulerAngles(Vector3(to)); };
constexpr auto LocalScale = [](const Transform& place) { return Numbers(place.LocalScale()); };
constexpr auto SetLocalScale = [](Transform& place, Vector4 to) { place.SetLocalScale(Vector3(to)); };

using Kind = TweenKind;

// The order matters where a kind has several entries: on an object with both a Graphic and a
// Light, Colour moves the Graphic, and Fade prefers a CanvasGroup to a Graphic. Punches and shakes
// share their functions with the local moves, turns and scales, since they differ only in the
// numbers that TweenAnimation works out.
constexpr MotionChannel Channels[] = {
    Of<Transform>(
        Kind::Move, [](const Transform& place) { return Numbers(place.Position()); },
        [](Transform& place, Vector4 to) { place.SetPosition(Vector3(to)); }),
    Of<Transform>(Kind::LocalMove, LocalPosition, SetLocalPosition),
    Of<Transform>(Kind::PunchPosition, LocalPosition, SetLocalPosition),
    Of<Transform>(Kind::ShakePosition, LocalPosition, SetLocalPosition),
    Of<Transform>(
        Kind::Rotate, [](const Transform& place) { return Numbers(place.EulerAngles()); },
        [](Transform& place, Vector4 to) { place.SetEulerAngles(Vector3(to)); }),
    Of<Transform>(Kind::LocalRotate, LocalAngles, SetLocalAngles),
    Of<Transform>(Kind::PunchRotation, LocalAngles, SetLocalAngles),
    Of<Transform>(Kind::ShakeRotation, LocalAngles, SetLocalAngles),
    Of<Transform>(Kind::Scale, LocalScale, SetLocalScale),
    Of<Transform>(Kind::PunchScale, LocalScale, SetLocalScale),
    Of<Transform>(Kind::ShakeScale, LocalScale, SetLocalScale),
    Of<RectTransform>(
        Kind::Size, [](const RectTransform& place) { return Vector4(place.SizeDelta(), 0, 0); },
        [](RectTransform& place, Vector4 to) { place.SetSizeDelta(Vector2(to)); }),

    Of<Graphic>(
        Kind::Colour, [](const Graphic& graphic) { return graphic.GetColour(); },
        [](Graphic& graphic, Vector4 to) { graphic.SetColour(ColourOf(to)); }),
    Of<Light>(
        Kind::Colour, [](const Light& light) { return light.colour; },
        [](Light& light, Vector4 to) { light.colour = ColourOf(to); }),
    Of<Renderer>(
        Kind::Colour, [](const Renderer& renderer) { return ColourOf(renderer); },
        [](Renderer& renderer, Vector4 to) { renderer.Overrides().Set("_Color", to); }),
    Of<CanvasGroup>(
        Kind::Fade, [](const CanvasGroup& group) { return Numbers(group.Alpha()); },
        [](CanvasGroup& group, Vector4 to) { group.SetAlpha(to.x); }),
    Of<Graphic>(
        Kind::Fade, [](const Graphic& graphic) { return Numbers(graphic.GetColour().a); },
        [](Graphic& graphic, Vector4 to) { graphic.SetColour(Faded(graphic.GetColour(), to.x)); }),
    Of<Renderer>(
        Kind::Fade, [](const Renderer& renderer) { return Numbers(ColourOf(renderer).a); },
        [](Renderer& renderer, Vector4 to) {
            // The colour is read again at each write and only its alpha replaced, so a change that
            // something else made to red, green or blue in the meantime is kept.
            renderer.Overrides().Set("_Color", Vector4(Faded(ColourOf(renderer), to.x)));
        }),
    // Its text is no number.
    Of<Text>(
        Kind::Text, [](const Text&) { return Vector4(0); }, [](Text&, Vector4) {}),

    Of<Camera>(
        Kind::CameraAspect, [](const Camera& camera) { return Numbers(Shape(camera)); },
        [](Camera& camera, Vector4 to) { camera.aspect = to.x; }),
    Of<Camera>(
        Kind::CameraBackground, [](const Camera& camera) { return camera.clearColour; },
        [](Camera& camera, Vector4 to) { camera.clearColour = ColourOf(to); }),
    Of<Camera>(
        Kind::CameraFieldOfView, [](const Camera& camera) { return Numbers(camera.fieldOfView); },
        [](Camera& camera, Vector4 to) { camera.fieldOfView = to.x; }),
    Of<Camera>(
        Kind::CameraOrthographicSize, [](const Camera& camera) { return Numbers(camera.orthographicSize); },
        [](Camera& camera, Vector4 to) { camera.orthographicSize = to.x; }),
    Of<Camera>(
        Kind::CameraPixelRect, [](const Camera& camera) { return Numbers(camera.PixelRect()); },
        [](Camera& camera, Vector4 to) {
            // The viewport is kept in fractions of the target, so an x of 480 on a target 1920
            // wide becomes 0.25. The size is asked for at each write and so follows a target that
            // changes its size during the motion.
            const Vector2 size = TargetSize(camera);
            camera.viewport = {to.x / size.x, to.y / size.y, to.z / size.x, to.w / size.y};
        }),
    Of<Camera>(
        Kind::CameraRect, [](const Camera& camera) { return Numbers(camera.viewport); },
        [](Camera& camera, Vector4 to) {
            camera.viewport = {to.x, to.y, to.z, to.w};
        }),
};

}

const MotionChannel* MotionChannel::Find(const Object& object, TweenKind kind) {
    // The component found here serves only as a test, so callers run the entry's find again to get
    // it. None has no entry and gives nullptr, as a missing component does. The result points into
    // the constant table and stays valid for the whole run.
    const auto* const found = std::ranges::find_if(
        Channels, [&](const MotionChannel& channel) { return channel.kind == kind && channel.find(object); });
    return found == std::end(Channels) ? nullptr : found;
}

}
