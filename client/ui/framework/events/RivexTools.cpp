/*
 * Makes empty interface objects; without a parent, the object is made by name alone and no layer
 * is copied.
 */
#include "client/ui/framework/events/RivexTools.h"

namespace Ombrin {

using namespace engine;

Ref<Object> RivexTools::AddChild(Transform* parent, std::string name) {
    if (!parent)
        return Object::Create(std::move(name));
    const Ref<Object> child = Object::CreateWith<RectTransform>(std::move(name), parent);
    child->SetLayer(parent->GetObject().Layer());
    return child;
}

}
