/*
 * Finds objects in a tree by name or path, sets layers and empties objects. Null arguments are
 * caught first, so calls can be chained without checks between them: a failed look-up simply makes
 * the next step do nothing or return nothing.
 */
#include "client/core/utilities/ObjectCommonUtils.h"

namespace Ombrin {

using engine::Object;
using engine::Ref;
using engine::Transform;

namespace {

// The first loop checks all direct children before the second one descends. With children A and B,
// where A holds an X and B is followed by a sibling X, the sibling wins. Deeper down the order is
// by branch: all of A is searched before B.
Ref<Object> Search(const Transform& below, std::string_view name) {
    for (int i = 0; i < below.ChildCount(); ++i) {
        if (below.Child(i).GetObject().Name() == name)
            return below.Child(i).GetObject();
    }
    for (int i = 0; i < below.ChildCount(); ++i) {
        if (const Ref<Object> found = Search(below.Child(i), name))
            return found;
    }
    return {};
}

}

Ref<Object> ObjectCommonUtils::GetChild(const Ref<Object>& go, std::string_view name, bool includeSelf) {
    // A null `go` is returned as it is, so the code below can rely on an object.
    if (!go || name.empty() || (includeSelf && go->Name() == name))
        return go;
    if (name.find('/') == std::string_view::npos)
        return Search(go->GetTransform(), name);
    // Only names with "/" get here; the engine resolves them as a path, without the deep search.
    const Ref<Transform> found = go->GetTransform().Find(name);
    return found ? Ref<Object>(found->GetObject()) : Ref<Object>();
}

Ref<Transform> ObjectCommonUtils::GetTransChild(const Ref<Transform>& trans, std::string_view name) {
    return trans && !name.empty() ? trans->Find(name) : trans;
}

void ObjectCommonUtils::SetObjLayer(const Ref<Object>& go, int layer, bool recursively) {
    if (!go)
        return;
    if (recursively)
        go->SetLayerOfTree(layer);
    else
        go->SetLayer(layer);
}

void ObjectCommonUtils::SetObjLayer(const Ref<Transform>& trans, int layer, bool recursively) {
    if (trans)
        SetObjLayer(Ref<Object>(trans->GetObject()), layer, recursively);
}

void ObjectCommonUtils::DestoryChildren(const Ref<Object>& go) {
    if (!go)
        return;
    // The list is taken before detaching, since afterwards the transform no longer leads to these
    // children.
    const std::vector<Ref<Transform>> children = go->GetTransform().Children();
    go->GetTransform().DetachChildren();
    for (const Ref<Transform>& child : children) {
        if (!child)
            continue;
        // Destruction waits for the end of the frame, so the child is switched off now to keep it
        // from being active until then.
        child->GetObject().SetActive(false);
        child->GetObject().Destroy();
    }
}

bool ObjectCommonUtils::IsChild(const Ref<Transform>& child, const Ref<Transform>& parent) {
    return child && parent && child->IsBelow(*parent);
}

}
