#pragma once

#include "engine/object/ObjectContent.h"

namespace engine {

// An object tree that is there to be copied. See ObjectContent for its form in a package.
class ObjectTemplate : public Asset {
public:
    ObjectTemplate() = default;
    explicit ObjectTemplate(TemplateObject root) : m_root(std::move(root)) {}

    // The copy is called "<name>(Clone)" and keeps the active flag; see Object::Copy.
    Ref<Object> Copy(Transform* parent = nullptr) const { return m_root ? m_root->Copy(parent) : Ref<Object>(); }
    Ref<Object> CopyInactive(Transform* parent = nullptr) const {
        return m_root ? m_root->CopyInactive(parent) : Ref<Object>();
    }
    // To look into; none while the template loads.
    const Object* Root() const { return m_root.get(); }

    void VisitAssets(const AssetVisitor& visit) const override {
        if (m_root)
            ObjectContent::VisitAssets(*m_root, visit);
    }

private:
    friend class Package;

    TemplateObject m_root{nullptr, nullptr};
};

}
