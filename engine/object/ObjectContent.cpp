/*
 * Turns a JSON description into an object tree that stands outside the scene, and lists the assets
 * that such a tree refers to. Reading takes two passes. The first builds the objects, components
 * and children and notes which JSON belongs to which component, the second fills the fields.
 * References are paths, looked up from the root or from the object whose fields are being read.
 * What cannot be understood goes to the complaint callback, and reading goes on.
 */
#include "engine/object/ObjectContent.h"

#include <charconv>

#include "engine/base/Format.h"

namespace engine {

namespace {

// The numbers are written over the fallback, so what is not read keeps its default. This needs x,
// y and z to lie next to each other.
Vector3 ReadVector(const Json& from, Vector3 fallback) {
    detail::ReadNumbers(&fallback.x, 3, from);
    return fallback;
}

}

// Lives for one call of ObjectContent::Read. It keeps pointers into the JSON and references to
// both callbacks, so these must outlast it; the tree is allocated on its own and remains.
class ObjectContent::Reader : public ReferenceTable {
public:
    Reader(const AssetFinder& findAsset, const Complaints& complain) : m_findAsset(findAsset), m_complain(complain) {}

    Object& Read(const Json& content) {
        m_root = &Build(content);
        // Now that everything stands, references find their targets.
        for (const auto& [component, fields] : m_fields) {
            // Must be set before the fields are read, as paths that begin with "./" are resolved
            // from it.
            m_carrier = &component->GetObject();
            ReadFields(*component->m_type->fields, static_cast<Mortal*>(component), *fields, *this);
        }
        return *m_root;
    }

    // An empty path means the root and a bare "./" the object that carries the field. "Arm/Hinge"
    // is searched from the root, "./Hinge" among the children of the carrier.
    Mortal* FindObject(std::string_view path) override {
        const bool isOwn = path.starts_with(BelowMe);
        Object* const from = isOwn ? m_carrier : m_root;
        path.remove_prefix(isOwn ? BelowMe.size() : 0);
        if (path.empty())
            return from;
        const Ref<Transform> found = from->GetTransform().Find(path);
        return found ? &found->GetObject() : nullptr;
    }

    // A number after the last '#' chooses among the components that fit, counted from 0; without
    // it the first is taken. For "Arm#1" the first fit sees 1 and counts down, the second sees 0
    // and is returned.
    Mortal* FindComponent(std::string_view path, bool (*isMeant)(Mortal&)) override {
        const auto mark = path.rfind('#');
        int number = 0;
        if (mark != std::string_view::npos)
            std::from_chars(path.data() + mark + 1, path.data() + path.size(), number);
        auto* const object = static_cast<Object*>(FindObject(path.substr(0, mark)));
        if (!object)
            return nullptr;
        for (const auto& component : object->m_components) {
            if (isMeant(*component) && number-- == 0)
                return component.get();
        }
        return nullptr;
    }

    Mortal* FindAsset(std::string_view name, bool (*isMeant)(Mortal&)) override {
        return m_findAsset ? m_findAsset(name, isMeant) : nullptr;
    }

    void Complain(const Json& at, std::string_view reason) override {
        if (m_complain)
            m_complain(at, reason);
        else
            ReferenceTable::Complain(at, reason);
    }

private:
    Object& Build(const Json& content) {
        for (const auto& [name, value] : content.Fields()) {
            if (std::ranges::find(Members, name) == std::end(Members))
                Complain(value, Format("objects have no \"{0}\"", name));
        }
        auto& object = *new Object(content["name"].Text(), TypeOf<Transform>());
        // Set before anything is added, so that the object counts as outside from the start.
        object.m_isOutside = true;
        object.m_isActive = content["active"].Bool(true);
        object.m_tag = content["tag"].Text("Untagged");
        const Json& layer = content["layer"];
        const int layerNumber = layer.IsText() ? Layers::Number(layer.Text()) : static_cast<int>(layer.Integer());
        if (layerNumber < 0)
            Complain(layer, Format("there is no layer \"{0}\"", layer.Text()));
        // An unknown layer name gives a negative number. After the complaint the object lands on
        // layer 0.
        object.SetLayer(std::max(0, layerNumber));
        for (const Json& component : content["components"].Items())
            AddComponent(object, component);
        Transform& transform = object.GetTransform();
        transform.SetLocalPlace(ReadVector(content["position"], Vector3(0)),
                                Euler(ReadVector(content["rotation"], Vector3(0))),
                                ReadVector(content["scale"], Vector3(1)));
        // A child is still outside and without a parent here, so SetParent links it without an
        // unlink and passes the parent's outside state on.
        for (const Json& child : content["children"].Items())
            Build(child).GetTransform().SetParent(&transform, Keep::LocalPlace);
        return object;
    }

    void AddComponent(Object& object, const Json& content) {
        const std::string& name = content["type"].Text();
        const TypeInfo* const type = Types::Find(name);
        if (!type || !type->make || !type->isComponent) {
            Complain(content["type"], Format("{0} wants the unknown component \"{1}\"", object.Describe(), name));
            return;
        }
        Component& component = *object.AddComponent(*type);
        component.m_isEnabled = content["enabled"].Bool(true);
        // The fields wait until the whole tree stands, since they may refer to objects that are
        // built later.
        if (content["fields"].IsObject())
            m_fields.emplace_back(&component, &content["fields"]);
    }

    static constexpr std::string_view Members[] = {"name",     "active", "tag",        "layer",   "position",
                                                   "rotation", "scale",  "components", "children"};

    static constexpr std::string_view BelowMe = "./";

    const AssetFinder& m_findAsset;
    const Complaints& m_complain;
    Object* m_root = nullptr;
    // Whose fields are read.
    Object* m_carrier = nullptr;
    std::vector<std::pair<Component*, const Json*>> m_fields;
};

TemplateObject ObjectContent::Read(const Json& content, const AssetFinder& findAsset, const Complaints& complain) {
    // The deleter calls DestroyNow, so a template ends by the same path as other objects.
    return {&Reader(findAsset, complain).Read(content), [](Object* object) { object->DestroyNow(); }};
}

// Walks depth first, inactive objects included. An asset that two components refer to is visited
// for both.
void ObjectContent::VisitAssets(const Object& object, const AssetVisitor& visit) {
    for (const auto& component : object.m_components)
        VisitFieldAssets(*component->m_type->fields, static_cast<const Mortal*>(component.get()), visit);
    const Transform& transform = object.GetTransform();
    for (int i = 0; i < transform.ChildCount(); ++i)
        VisitAssets(transform.Child(i).GetObject(), visit);
}

}
