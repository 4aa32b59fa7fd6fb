/*
 * Gives a component its rectangle, adding one if needed, so even this const getter may change the
 * object.
 */
#include "engine/ui/InterfaceComponent.h"

namespace engine {

RectTransform& InterfaceComponent::GetRectTransform() const {
    if (RectTransform* const rect = RectTransform::Of(&GetTransform()))
        return *rect;
    return static_cast<RectTransform&>(*GetObject().AddComponent<RectTransform>());
}

}
