#pragma once

#include "engine/navigation/NavigationMesh.h"
#include "engine/object/Object.h"

namespace engine {

// Where one can walk in the scene. There is one at a time: the one that began to work last counts.
class NavigationSurface : public Component {
public:
    Ref<NavigationMesh> mesh;

    void Enabled() override;
    void Disabled() override;
    static void Fields(FieldList& fields);
};

}
