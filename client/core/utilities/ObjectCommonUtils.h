#pragma once

#include "engine/object/Object.h"

namespace Ombrin {

// Look-ups and changes in object trees that take "nothing" for an answer and as an argument.
class ObjectCommonUtils {
    using Object = engine::Object;
    using Transform = engine::Transform;
    template <class T>
    using Ref = engine::Ref<T>;

public:
    // An empty name means `go` itself, one with "/" is a path below it. Any other is looked for among the children,
    // then below the first child, below the second and so on, children always before what is deeper.
    static Ref<Object> GetChild(const Ref<Object>& go, std::string_view name, bool includeSelf = false);
    // By a path, or a direct child.
    static Ref<Transform> GetTransChild(const Ref<Transform>& trans, std::string_view name);

    template <class T>
    static Ref<T> GetChildComponent(const Ref<Object>& go, std::string_view name) {
        const Ref<Object> child = GetChild(go, name);
        return child ? child->GetComponent<T>() : Ref<T>();
    }
    template <class T>
    static std::vector<Ref<T>> GetChildComponents(const Ref<Object>& go, std::string_view name) {
        const Ref<Object> child = GetChild(go, name);
        return child ? child->GetComponents<T>() : std::vector<Ref<T>>();
    }
    template <class T>
    static Ref<T> GetComponentOrAdd(const Ref<Object>& go) {
        return go ? go->GetOrAddComponent<T>() : Ref<T>();
    }
    template <class T>
    static Ref<T> GetChildComponentOrAdd(const Ref<Object>& go, std::string_view name) {
        return GetComponentOrAdd<T>(GetChild(go, name));
    }
    // Nothing for an empty name.
    template <class T>
    static Ref<T> AddChildComponent(const Ref<Object>& go, std::string_view name) {
        return name.empty() ? Ref<T>() : GetChildComponentOrAdd<T>(go, name);
    }

    // Of an object, or of the one that has this component.
    static void SetActive(const Ref<Object>& go, bool isActive) {
        if (go)
            go->SetActive(isActive);
    }
    template <std::derived_from<engine::Component> T>
    static void SetActive(const Ref<T>& component, bool isActive) {
        if (component)
            component->GetObject().SetActive(isActive);
    }
    static void SetObjLayer(const Ref<Object>& go, int layer, bool recursively);
    static void SetObjLayer(const Ref<Transform>& trans, int layer, bool recursively);

    // The object is empty when this returns; what was in it goes at the end of the frame.
    static void DestoryChildren(const Ref<Object>& go);
    // Whether `parent` stands above `child`.
    static bool IsChild(const Ref<Transform>& child, const Ref<Transform>& parent);
};

}
