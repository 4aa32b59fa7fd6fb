#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/graphics/RecordingBackend.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"

namespace engine {

// A scene of cubes that is drawn into the record.
class RenderTest : public testing::Test {
protected:
    RenderTest() {
        Plain("Test/Plain");
        const Vector3 corners[] = {{-1, -1, -1}, {-1, 1, 1}, {1, 1, 1}, {1, -1, -1}};
        const std::uint32_t indices[] = {0, 1, 2, 2, 3, 0};
        cube = MakeAsset<Mesh>();
        cube->SetName("cube");
        cube->SetPositions(corners);
        cube->SetIndices(0, indices);
    }
    ~RenderTest() override { EndServices(); }

    static Ref<Shader> Plain(std::string_view name, std::string_view lines = "") {
        const std::string text =
            "name " + std::string(name) + "\n" + std::string(lines) + "\nvertex:\nx\nfragment:\nx\n";
        static std::vector<std::unique_ptr<Shader>> made;
        made.push_back(Shader::Parse(text));
        made.back()->Publish();
        return *made.back();
    }
    // Each has a material of its own, whose "_Name" tells it from the others.
    Ref<MeshRenderer> AddCube(std::string name, Vector3 position, std::string_view shader = "Test/Plain") {
        const Ref<Object> object = Object::Create(name);
        object->GetTransform().SetPosition(position);
        const Ref<MeshRenderer> renderer = object->AddComponent<MeshRenderer>();
        renderer->SetMesh(cube);
        renderer->SetMainMaterial(MakeAsset<Material>(Shader::Find(shader)));
        return renderer;
    }
    static Ref<Camera> AddCamera(std::string name, Vector3 position = {0, 0, -10}) {
        const Ref<Object> object = Object::Create(name);
        object->GetTransform().SetPosition(position);
        return object->AddComponent<Camera>();
    }
    // Which x each drawing stands at: the cubes are told apart by that.
    std::vector<float> DrawnAt() const {
        std::vector<float> places;
        for (const auto& drawn : record.Draws())
            places.push_back(drawn.places.front()[3].x);
        return places;
    }

    RecordingBackend& record = RecordingBackend::Use();
    Ref<Mesh> cube;
};

}
