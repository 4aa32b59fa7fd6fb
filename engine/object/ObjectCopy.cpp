/*
 * Copies an object tree in two passes and then lets the copy enter the scene. The first pass makes
 * a twin of each object and component and notes it in the original, the second copies the fields,
 * when the targets inside the tree have their twins. The notes are wiped when the copier goes,
 * which is before EnterScene is called.
 */
#include "engine/object/Object.h"

namespace engine {

// Builds the whole tree outside the scene before any hook runs: first the things, so that every reference has its
// target, then the fields.
class ObjectCopier {
public:
    explicit ObjectCopier(const Object& original) : m_root(Twin(original)) { m_root.m_isOutside = true; }
    ~ObjectCopier() {
        for (const Mortal* const copied : m_copied)
            copied->SetTwin(nullptr);
    }

    Object& CopyTree() {
        for (const auto& [to, from] : m_components)
            CopyFields(*from->m_type->fields, static_cast<Mortal*>(to), static_cast<const Mortal*>(from));
        return m_root;
    }

private:
    // Writes the members directly instead of through the setters, so no notice such as ParentSet
    // or ChildrenChanged is given while the tree is half built.
    Object& Twin(const Object& from) {
        auto& to = *new Object(from.m_name, from.m_transform->Type());
        to.m_tag = from.m_tag;
        to.m_layer = from.m_layer;
        to.m_isActive = from.m_isActive;
        Remember(to, from);
        to.m_components.reserve(from.m_components.size());
        for (const auto& component : from.m_components) {
            const bool isTransform = component.get() == from.m_transform;
            // What is already marked for destruction is not carried into the copy.
            if (component->m_isDoomed)
                continue;
            // The constructor of Object has already made a Transform of the right type, so that
            // one is filled instead of adding a second.
            Component& twin =
                isTransform ? *to.m_transform : to.Adopt(Object::MakeComponent(component->Type()), component->Type());
            twin.m_isEnabled = component->m_isEnabled;
            Remember(twin, *component);
            if (!component->m_type->fields->fields.empty())
                m_components.emplace_back(&twin, component.get());
        }
        to.m_transform->m_position = from.m_transform->m_position;
        to.m_transform->m_rotation = from.m_transform->m_rotation;
        to.m_transform->m_scale = from.m_transform->m_scale;
        to.m_transform->m_children.reserve(from.m_transform->m_children.size());
        for (const Transform* const child : from.m_transform->m_children) {
            if (child->GetObject().IsPassedOver())
                continue;
            Transform& twin = Twin(child->GetObject()).GetTransform();
            twin.m_parent = to.m_transform;
            to.m_transform->m_children.push_back(&twin);
        }
        return to;
    }

    void Remember(Mortal& to, const Mortal& from) {
        // Without a Ref to the original no field can point to it, so it needs no twin.
        if (from.ReferenceCount() == 0)
            return;
        from.SetTwin(&to);
        m_copied.push_back(&from);
    }

    std::vector<const Mortal*> m_copied;
    std::vector<std::pair<Component*, const Component*>> m_components;
    // Must stay the last member: its initializer runs Twin, which already fills the two lists
    // above.
    Object& m_root;
};

Ref<Object> Object::Copy(Transform* parent) const {
    Object& copy = ObjectCopier(*this).CopyTree();
    copy.m_name += "(Clone)";
    copy.EnterScene(parent);
    return copy;
}

Ref<Object> Object::CopyInactive(Transform* parent) const {
    Object& copy = ObjectCopier(*this).CopyTree();
    copy.m_name += "(Clone)";
    // Cleared before the copy enters the scene, so that entering wakes nothing.
    copy.m_isActive = false;
    copy.EnterScene(parent);
    return copy;
}

}
