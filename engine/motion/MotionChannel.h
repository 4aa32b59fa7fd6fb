#pragma once

#include "engine/object/Object.h"

namespace engine {

// What a tween animation moves. The numbers are fixed: scripts ask for them.
enum class TweenKind {
    None,
    Move,
    LocalMove,
    Rotate,
    LocalRotate,
    Scale,
    // Of a graphic, a light or a renderer.
    Colour,
    // Of a canvas group, a graphic or a renderer.
    Fade,
    // Writes it letter by letter.
    Text,
    // Swings along the end vector, less each time, and comes to rest where it was.
    PunchPosition,
    PunchRotation,
    PunchScale,
    // The same, but each time another way.
    ShakePosition,
    ShakeRotation,
    ShakeScale,
    CameraAspect,
    CameraBackground,
    CameraFieldOfView,
    CameraOrthographicSize,
    CameraPixelRect,
    CameraRect,
    // Of a rectangle in the interface.
    Size,
};

// Up to four numbers of a component.
struct MotionChannel {
    TweenKind kind;
    Ref<Component> (*find)(const Object&);
    Vector4 (*read)(const Component&);
    void (*write)(Component&, Vector4);

    // What a kind moves on this object, as the first of its channels that finds its component; none when it has
    // nothing of the sort.
    static const MotionChannel* Find(const Object& object, TweenKind kind);
};

}
