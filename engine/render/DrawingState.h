#pragma once

#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawing.h"
#include "engine/render/LightSets.h"

// What the drawing of this run knows. For the files of this folder.
namespace engine {

class Projector;

struct InstancedDrawing {
    Ref<Mesh> mesh;
    int subMesh;
    Ref<Material> material;
    std::vector<Matrix4> places;
    PropertyBlock values;
    int layer;
    Bounds bounds;
};

struct DrawingState {
    static DrawingState& Now();

    // The components that work. Objects may outlive the drawing when the engine ends.
    template <class T>
    static void Add(std::vector<T*> DrawingState::*list, T* component) {
        (Now().*list).push_back(component);
    }
    // The place stays empty until the end of the frame: somebody may walk the list.
    template <class T>
    static void Remove(std::vector<T*> DrawingState::*list, T* component) {
        if (Service<DrawingState>::Exists())
            std::replace((Now().*list).begin(), (Now().*list).end(), component, static_cast<T*>(nullptr));
    }

    std::vector<Renderer*> renderers;
    std::vector<Camera*> cameras;
    std::vector<Light*> lights;
    std::vector<Projector*> projectors;
    std::vector<InstancedDrawing> instanced;
    LightSets lightSets;
    Ref<Camera> currentCamera;

    PhaseStep drawing{Phase::Drawing, Drawing::DrawFrame};
};

}
