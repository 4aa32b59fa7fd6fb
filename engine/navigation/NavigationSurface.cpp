#include "engine/navigation/NavigationSurface.h"

#include "engine/navigation/NavigationWorld.h"

namespace engine {

void NavigationSurface::Fields(FieldList& fields) {
    fields.Add("mesh", &NavigationSurface::mesh);
}

void NavigationSurface::Enabled() {
    NavigationWorld::Now().Add(*this);
}

void NavigationSurface::Disabled() {
    NavigationWorld::Now().Remove(*this);
}

}
