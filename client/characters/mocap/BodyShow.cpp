/*
 * Builds balls for the tracked points of a body, or takes ready ones, and stretches cubes between
 * them as bars. Both constructors end in CreateConnects, which walks AIC::connects, makes a bar
 * where both balls exist and places it through UpdateConnects. The place of a ball in m_balls is
 * its AIC::EP number, so that order must be kept. A bar hangs on its first ball, and once either
 * ball has moved it fits again only after UpdateConnects.
 */
#include "client/characters/mocap/BodyShow.h"

#include "engine/render/MeshRenderer.h"

namespace Ombrin {

using engine::Colour;
using engine::Object;
using engine::Ref;
using engine::Transform;
using engine::Vector3;

namespace {

constexpr float UsualThickness = 0.01f;

Ref<engine::Material> Paint(Colour colour) {
    const Ref<engine::Material> paint = engine::MakeAsset<engine::Material>(engine::Shader::Find("Scene/Lit"));
    paint->SetMainColour(colour);
    return paint;
}

// One unit wide, around the middle.
Ref<engine::Mesh> MakeCube() {
    const Ref<engine::Mesh> cube = engine::MakeAsset<engine::Mesh>();
    std::vector<Vector3> places, normals;
    std::vector<std::uint32_t> indices;
    for (int side = 0; side < 6; ++side) {
        const int axis = side / 2;
        const float sign = side % 2 == 0 ? 0.5f : -0.5f;
        const auto first = static_cast<std::uint32_t>(places.size());
        for (const auto& [across, up] : {std::pair(-0.5f, -0.5f), {0.5f, -0.5f}, {0.5f, 0.5f}, {-0.5f, 0.5f}}) {
            Vector3 place(0), normal(0);
            place[axis] = sign;
            normal[axis] = sign * 2;
            // The factor is 1 or -1, so the negative sides get their corners mirrored. Without it
            // their triangles would be wound against their normals.
            place[(axis + 1) % 3] = across * normal[axis];
            place[(axis + 2) % 3] = up;
            places.push_back(place);
            normals.push_back(normal);
        }
        for (const std::uint32_t corner : {0, 2, 1, 0, 3, 2})
            indices.push_back(first + corner);
    }
    cube->SetPositions(places);
    cube->SetNormals(normals);
    cube->SetIndices(0, indices);
    return cube;
}

}

BodyShow::BodyShow(Ref<Object> root, std::vector<Ref<Transform>> balls, Colour connectColour)
    : m_root(std::move(root)), m_balls(std::move(balls)) {
    CreateConnects(connectColour);
}

BodyShow::BodyShow(const Object& ball, Colour connectColour, Colour brightness, std::string rootName, float ballSize,
                   int pointCount)
    : m_root(Object::Create(std::move(rootName))) {
    // A larger count is cut to the 26 points of the table, and 0 or less gives a body without
    // balls.
    for (int i = 0; i < std::min<int>(pointCount, AIC::total_cnt); ++i) {
        const AIC::Point& point = AIC::Points[i];
        const Ref<Object> copy = ball.Copy(&m_root->GetTransform());
        copy->SetName(point.name);
        copy->GetTransform().SetLocalScale(Vector3(ballSize));
        // A brightness of 0.7 keeps the colour of the table, 0.6 * (0.7 + 0.3) = 0.6, and 0 dims
        // it to 0.18. Alpha has + 1 instead, so it stays whole at 0.
        const Colour part = point.part_color;
        if (const auto renderer = copy->GetComponent<engine::Renderer>())
            renderer->SetMainMaterial(Paint({part.r * (brightness.r + 0.3f), part.g * (brightness.g + 0.3f),
                                             part.b * (brightness.b + 0.3f), part.a * (brightness.a + 1)}));
        // Added even when the copy has no renderer, or the later balls would slip to wrong point
        // numbers.
        m_balls.emplace_back(copy->GetTransform());
    }
    CreateConnects(connectColour);
}

void BodyShow::CreateConnects(Colour colour) {
    const Ref<engine::Mesh> cube = MakeCube();
    const Ref<engine::Material> paint = Paint(colour);
    // With 20 balls the sim_bip points, 20 to 25, come back empty, and the nine lines that touch
    // them get no bar.
    const auto find = [this](AIC::EP point) {
        return static_cast<std::size_t>(point) < m_balls.size() ? m_balls[point] : Ref<Transform>();
    };
    for (const auto& [first, second] : AIC::connects) {
        const Ref<Transform> from = find(first), to = find(second);
        if (!from || !to)
            continue;
        const Ref<Object> bar =
            Object::Create(std::string(AIC::Points[first].name) + "_to_" + AIC::Points[second].name, from.Get());
        const Ref<engine::MeshRenderer> renderer = bar->AddComponent<engine::MeshRenderer>();
        renderer->SetMesh(cube);
        renderer->SetMainMaterial(paint);
        m_connects.push_back({bar->GetTransform(), from, to});
    }
    UpdateConnects(UsualThickness);
}

void BodyShow::UpdateConnects(float thickness) const {
    for (const Bar& each : m_connects) {
        if (!each.bar || !each.from || !each.to)
            continue;
        const Vector3 way = each.to->Position() - each.from->Position(), parent = each.from->LocalScale();
        each.bar->SetPosition(each.from->Position() + way / 2.0f);
        // The scale of the first ball also acts on its bar, so it is divided out: for balls 0.3
        // apart with scale 0.05, x becomes 6 and shows as 0.3. The ball's scale must be even and
        // not zero.
        each.bar->SetLocalScale({engine::Length(way) / parent.x, thickness / parent.y, thickness / parent.y});
        each.bar->SetRotation(engine::FromToRotation(Vector3(1, 0, 0), way));
    }
}

}
