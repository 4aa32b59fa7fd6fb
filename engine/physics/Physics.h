#pragma once

#include "engine/physics/Collider.h"

namespace engine {

enum class Triggers { Skip, Include };

struct RayHit {
    Vector3 point{0};
    // Of the surface there.
    Vector3 normal{0};
    // How far the ray, or the centre of the sphere, went.
    float distance = 0;
    Ref<Collider> collider;
    Ref<Object> object;
};

// Questions about where colliders stand at this moment. What a ray or a sphere starts in is no hit.
class Physics {
public:
    static std::optional<RayHit> CastRay(const Ray& ray, float length, LayerMask layers = LayerMask::All(),
                                         Triggers triggers = Triggers::Skip);
    // One hit a collider, the nearest first.
    static std::vector<RayHit> CastRayThrough(const Ray& ray, float length, LayerMask layers = LayerMask::All(),
                                              Triggers triggers = Triggers::Skip);
    static std::optional<RayHit> CastSphere(const Ray& ray, float radius, float length,
                                            LayerMask layers = LayerMask::All(), Triggers triggers = Triggers::Skip);

    // In the order in which the colliders appeared.
    static std::vector<Ref<Collider>> FindInSphere(Vector3 centre, float radius, LayerMask layers = LayerMask::All(),
                                                   Triggers triggers = Triggers::Include);
    static std::vector<Ref<Collider>> FindInBox(Vector3 centre, Vector3 size, Quaternion rotation = NoRotation,
                                                LayerMask layers = LayerMask::All(),
                                                Triggers triggers = Triggers::Include);

    // Whether colliders of the two layers stop and hear each other; at first all do. Rays and searches go by their
    // masks only.
    static void SetLayersMeet(int a, int b, bool doMeet);
};

void AddPhysicsTypes();

}
