/*
 * Enters its mesh into the world while enabled, and takes it out again if the world still exists.
 */
#include "engine/navigation/NavigationSurface.h"

#include "engine/base/Service.h"
#include "engine/navigation/NavigationWorld.h"

namespace engine {

void NavigationSurface::Fields(FieldList& fields) {
    fields.Add("mesh", &NavigationSurface::mesh);
}

void NavigationSurface::Enabled() {
    NavigationWorld::Now().Add(*this);
}

void NavigationSurface::Disabled() {
    if (Service<NavigationWorld>::Exists())
        NavigationWorld::Now().Remove(*this);
}

}
