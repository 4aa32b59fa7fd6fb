#pragma once

#include "engine/render/Renderer.h"
#include "engine/render/Ribbon.h"

namespace engine {

// A line through points: a beam, a path.
class LineRenderer : public Renderer {
public:
    LineRenderer();

    RibbonLook look;
    std::vector<Vector3> points;
    // Else the points move with the object.
    bool usesWorldSpace = true;

    std::optional<Bounds> WorldBounds() const override;
    void Draw(DrawList& list, const Camera* camera) override;
    static void Fields(FieldList& fields);

private:
    Mesh m_mesh;
};

// What its object leaves behind while it moves. It begins anew each time when it is switched on.
class TrailRenderer : public Renderer {
public:
    TrailRenderer();

    // The start is at the object.
    RibbonLook look;
    // For how many seconds a point stays.
    float time = 1;
    // A new point comes when the object has moved that far.
    float step = 0.1f;

    void Clear() { m_points.clear(); }

    std::optional<Bounds> WorldBounds() const override;
    void Draw(DrawList& list, const Camera* camera) override;
    void Enabled() override;
    void LateInFrame() override;
    static void Fields(FieldList& fields);

private:
    struct Point {
        Vector3 place;
        double diesAt;
    };
    // The oldest first.
    std::vector<Point> m_points;
    Mesh m_mesh;
};

}
