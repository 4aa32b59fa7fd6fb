#pragma once

#include "engine/object/Transform.h"

namespace engine {

// Whether a search enters what is switched off. "Active" is judged by the own flags below the object that is searched.
enum class Search { ActiveOnly, WithInactive };

// A named thing in the scene tree. What it is and does comes from its components.
class Object final : public Mortal {
public:
    // Active, at the root of the scene or below `parent`.
    static Ref<Object> Create(std::string name, Transform* parent = nullptr);
    // With a rectangle or another extension of Transform.
    template <class T>
    static Ref<Object> CreateWith(std::string name, Transform* parent = nullptr);
    // By name, or by a path from a root; active ones only.
    static Ref<Object> Find(std::string_view nameOrPath);
    static Ref<Object> FindWithTag(std::string_view tag);
    // The first and all components of a type in the scene, active ones only.
    template <class T>
    static Ref<T> FindComponent();
    template <class T>
    static std::vector<Ref<T>> FindComponents();
    static std::vector<Ref<Object>> Roots();

    ~Object() override;

    // The whole tree with its components and their fields; references inside it point into the copy. It keeps the
    // active flag, is called "<name>(Clone)" and stands at the root of the scene, or below `parent` at the same local
    // place.
    Ref<Object> Copy(Transform* parent = nullptr) const;
    // Nothing in the copy runs until somebody activates it.
    Ref<Object> CopyInactive(Transform* parent = nullptr) const;

    const std::string& Name() const { return m_name; }
    void SetName(std::string name) { m_name = std::move(name); }
    std::string Path() const;
    const std::string& Tag() const { return m_tag; }
    void SetTag(std::string tag) { m_tag = std::move(tag); }
    int Layer() const { return m_layer; }
    void SetLayer(int layer);
    void SetLayerOfTree(int layer);
    std::string Describe() const override { return "\"" + m_name + "\""; }

    // The own flag, and whether all parents have it too. The hooks of the whole tree run before SetActive returns.
    bool IsActive() const { return m_isActive; }
    bool IsActiveInScene() const { return m_isActiveInScene; }
    void SetActive(bool isActive);

    // Survives when the scene is replaced. Applies to the whole tree that this belongs to.
    void Persist();
    bool IsPersistent() const;

    // At the end of the frame; look-ups pass it over from now on. Everything below goes too.
    void Destroy();
    // The hooks run, and every `Ref` into the tree reads absent, before this returns.
    void DestroyNow();
    // One of the two was called: look-ups do not see it, nor what lies below.
    bool IsPassedOver() const { return m_isDoomed || m_isDead; }

    Transform& GetTransform() const { return *m_transform; }

    template <class T>
    Ref<T> AddComponent();
    Ref<Component> AddComponent(const TypeInfo& type);
    template <class T>
    Ref<T> GetOrAddComponent();

    // T may be a type, a base class or an interface. The order is that in which they were added; trees are walked
    // depth first, parents before children.
    template <class T>
    Ref<T> GetComponent() const;
    template <class T>
    std::vector<Ref<T>> GetComponents() const;
    template <class T>
    Ref<T> GetComponentInParents(Search search = Search::ActiveOnly) const;
    template <class T>
    Ref<T> GetComponentInChildren(Search search = Search::ActiveOnly) const;
    template <class T>
    std::vector<Ref<T>> GetComponentsInChildren(Search search = Search::ActiveOnly) const;

    // Calls the operation on every component that has one of this name. False when none has.
    bool Send(std::string_view operation, const Json& value = {});

private:
    friend class Component;
    friend class Transform;
    friend class ObjectWorld;
    friend class ObjectContent;
    friend class ObjectCopier;

    static inline std::size_t s_count = 0;

    // False ends the walk.
    using Visitor = std::function<bool(Component&)>;
    void Visit(const Visitor& visitor) const;
    bool VisitTree(const Visitor& visitor, Search search) const;
    void VisitParents(const Visitor& visitor, Search search) const;
    static void VisitScene(const Visitor& visitor);
    template <class T>
    static Visitor FindFirst(Ref<T>& found);
    template <class T>
    static Visitor Collect(std::vector<Ref<T>>& found);

    Object(std::string name, const TypeInfo& transformType);
    static Ref<Object> Create(std::string name, const TypeInfo& transformType, Transform* parent);
    static std::unique_ptr<Component> MakeComponent(const TypeInfo& type);

    Component& Adopt(std::unique_ptr<Component> component, const TypeInfo& type);
    void ReplaceTransform(std::unique_ptr<Component> transform, const TypeInfo& type);
    void SetActiveInScene(bool isActive);
    void TellMoved();
    void EnterScene(Transform* parent);
    // Stands among the children of a parent, or the roots of the scene.
    bool IsLinked() const { return m_transform->Parent() || !m_isOutside; }
    void Kill();
    void Bury();

    std::string m_name;
    std::string m_tag = "Untagged";
    Transform* m_transform = nullptr;
    std::vector<std::unique_ptr<Component>> m_components;
    int m_layer = 0;
    bool m_isActive = true;
    bool m_isActiveInScene = false;
    bool m_isPersistent = false;
    // Stands outside the scene: a template, or a copy that is being built.
    bool m_isOutside = false;
    bool m_isDoomed = false;
    bool m_isDead = false;
    bool m_isBuried = false;
};

}

#include "engine/object/ObjectSearch.h"
