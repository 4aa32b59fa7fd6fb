#pragma once

#include <unordered_set>

#include "client/characters/actors/ActorResInfo.h"
#include "client/characters/animation/KinetraControl.h"
#include "engine/render/Renderer.h"
#include "engine/skin/SpringBone.h"

namespace Ombrin::Common::Resource {

// One model: first the wait for what it is made of, then the model itself. Whoever drops it gives everything back to
// the caches, as it was before.
class ActorAssemble : public engine::Mortal {
protected:
    template <class T>
    using Ref = engine::Ref<T>;
    using Object = engine::Object;
    using Transform = engine::Transform;

public:
    struct Order {
        EActorType actorType = EActorType::EActor_Character;
        EAssetType assetType = EAssetType::EAsset_Actor;
        // Its turn has come to be put together.
        engine::Delegate<void()> loaded;
    };
    // Begins to load. None without a description.
    static std::unique_ptr<ActorAssemble> Create(const std::shared_ptr<const ActorResInfo>& info, Order order);

    ActorAssemble(const ActorAssemble&) = delete;

    virtual EAssembleType GetAssembleType() const = 0;
    bool isLoaded() const { return m_missing == 0; }
    void OnLoadResComplete() { std::exchange(m_order.loaded, nullptr)(); }

    // Puts it together, switched off. Absent when the skeleton or the whole model can't be had; parts that can't are
    // left out.
    const Ref<Object>& OnAssemble();
    const Ref<Object>& Model() const { return m_model; }

    // Absent for a model that moves by itself or not at all.
    const Ref<KinetraControlUtil::KinetraControl>& kinetraControl() const { return m_control; }
    Ref<Transform> GetBoneByName(std::string_view name);
    bool isVisible() const;
    // Holds for parts that are still to come, too.
    virtual void SetElementActive(EActorElementType, bool /*active*/) {}
    void SetRendererLayer(int layer);
    // For all materials that know the name, in this model alone.
    void SetMaterial(engine::Property name, const engine::PropertyValue& value);
    // Holds a bone there until the model goes.
    void ForceBone(const AttachBoneData& bone);
    // Whether hair and cloth swing on it.
    void SetSwinging(bool swings);

protected:
    explicit ActorAssemble(Order order) : m_order(std::move(order)) {}

    // An empty one for an empty name.
    ActorResHold Load(EActorResType type, const std::string& key);
    void LoadAnimations(const ActorResInfo& info);
    virtual Ref<Object> Assemble() = 0;
    void AddRenderers(const Object& part);
    // For a model whose clips are loaded on demand.
    void AnimateBy(const ActorResInfo& info, const Ref<Object>& model);
    // To be called first of all when the model goes: others' things leave it, and what was changed is undone.
    void Release();

private:
    void NoteOwnParts();

    Order m_order;
    int m_missing = 0;
    std::vector<ActorResHold> m_clips;
    Ref<Object> m_model;
    Ref<KinetraControlUtil::KinetraControl> m_control;
    std::vector<Ref<engine::Renderer>> m_renderers;
    // Everything that the model had when it was put together. Of several with one name the last.
    std::unordered_map<std::string, Ref<Transform>> m_bones;
    std::unordered_set<std::uint64_t> m_ownParts;
    // Where the forced bones stood before.
    std::map<Ref<Transform>, AttachBoneData> m_forcedBones;
    // Strands that were switched on or off.
    std::vector<Ref<engine::SpringBone>> m_switchedStrands;
};

}
