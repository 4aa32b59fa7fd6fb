/*
 * Answers typed questions about components by handing small visitors to the untyped walks of
 * Object. A visitor tests each component with dynamic_cast and tells by its result whether the
 * walk goes on. GetComponent has a loop of its own instead.
 */
#pragma once

// The typed look-ups of Object and Component. Part of Object.h.

namespace engine {

// Ends the walk at the first match. The visitor holds a reference to `found`, so it must not
// outlive that variable.
template <class T>
Object::Visitor Object::FindFirst(Ref<T>& found) {
    return [&found](Component& component) {
        if (T* const match = dynamic_cast<T*>(&component))
            found = match;
        return !found;
    };
}

template <class T>
Object::Visitor Object::Collect(std::vector<Ref<T>>& found) {
    return [&found](Component& component) {
        if (T* const match = dynamic_cast<T*>(&component))
            found.emplace_back(match);
        return true;
    };
}

template <class T>
Ref<Object> Object::CreateWith(std::string name, Transform* parent) {
    static_assert(std::is_base_of_v<Transform, T>);
    return Create(std::move(name), TypeOf<T>(), parent);
}

// The result is empty when nothing in the scene fits.
template <class T>
Ref<T> Object::FindComponent() {
    Ref<T> found;
    VisitScene(FindFirst(found));
    return found;
}

template <class T>
std::vector<Ref<T>> Object::FindComponents() {
    std::vector<Ref<T>> found;
    VisitScene(Collect(found));
    return found;
}

template <class T>
Ref<T> Object::AddComponent() {
    // The cast is unchecked; it holds because the component was made from the type description of
    // T itself.
    return static_cast<T*>(AddComponent(TypeOf<T>()).Get());
}

// A component of a derived type counts as present, so the result may be more special than T.
template <class T>
Ref<T> Object::GetOrAddComponent() {
    const Ref<T> present = GetComponent<T>();
    return present ? present : AddComponent<T>();
}

template <class T>
Ref<T> Object::GetComponent() const {
    // Asked often, so without the visitor.
    for (const auto& component : m_components) {
        if (component->m_isDoomed)
            continue;
        // Comparing the exact type is cheaper than dynamic_cast and settles the common case.
        // Interfaces that do not derive from Component cannot take this way. Both tests run per
        // component, so an earlier derived one still wins over a later exact one.
        if constexpr (std::is_base_of_v<Component, T>) {
            if (typeid(*component) == typeid(T))
                return static_cast<T*>(component.get());
        }
        if (T* const match = dynamic_cast<T*>(component.get()))
            return match;
    }
    return {};
}

template <class T>
std::vector<Ref<T>> Object::GetComponents() const {
    std::vector<Ref<T>> found;
    Visit(Collect(found));
    return found;
}

template <class T>
Ref<T> Object::GetComponentInParents(Search search) const {
    Ref<T> found;
    VisitParents(FindFirst(found), search);
    return found;
}

template <class T>
Ref<T> Object::GetComponentInChildren(Search search) const {
    Ref<T> found;
    VisitTree(FindFirst(found), search);
    return found;
}

template <class T>
std::vector<Ref<T>> Object::GetComponentsInChildren(Search search) const {
    std::vector<Ref<T>> found;
    VisitTree(Collect(found), search);
    return found;
}

// Looks through the whole owning object, so asking for its own type may return this very
// component.
template <class T>
Ref<T> Component::GetComponent() const {
    return m_object->GetComponent<T>();
}

template <class T>
Ref<T> Component::AddComponent() const {
    return m_object->AddComponent<T>();
}

}
