/*
 * Registers the component types for rendering in one call; Renderer is abstract, and its fields
 * come in through the types derived from it.
 */
#include "engine/render/RenderTypes.h"

#include "engine/render/Camera.h"
#include "engine/render/Environment.h"
#include "engine/render/Light.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/LodGroup.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Projector.h"

namespace engine {

void AddRenderTypes() {
    Types::Add<Camera, SceneEnvironment, Light, LineRenderer, TrailRenderer, LodGroup, MeshRenderer, Projector>();
}

}
