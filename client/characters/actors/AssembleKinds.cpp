/*
 * Builds models out of loaded resources and takes them apart again. The constructors order what is
 * needed through Load; Assemble later takes the objects out of those holds and returns the
 * finished model, or an empty reference when the main resource gave none. Each destructor calls
 * Release first and then gives the model back or destroys it. The character kind alone joins
 * several objects: a skeleton, and the parts that Attach hangs on it.
 */
#include "client/characters/actors/AssembleKinds.h"

#include "client/characters/actors/ActorMipMapUtils.h"
#include "client/characters/actors/CharacterBoneInfo.h"
#include "engine/skin/SkinnedRenderer.h"

namespace Ombrin::Common::Resource {

using engine::Object;
using engine::Ref;
using engine::Transform;
using engine::Vector3;
using enum EActorResType;

namespace {

// The bone that carries what has lost its own.
constexpr std::string_view RootBone = "Bip001 Pelvis";
// What the parts are called in the model.
constexpr const char* PartNames[] = {"body", "weapon", "hair"};

Ref<Transform> FirstBone(const Object& object) {
    const Ref<CharacterBoneInfo> table = object.GetComponent<CharacterBoneInfo>();
    return table ? table->GetBoneTrans(EBoneType::Default) : Ref<Transform>();
}

Ref<Transform> FindBelow(const Object& object, std::string_view name) {
    for (const Ref<Transform>& below : object.GetComponentsInChildren<Transform>(engine::Search::WithInactive)) {
        if (below->GetObject().Name() == name)
            return below;
    }
    return {};
}

// Hangs a part, which brings bones of its own, on a bone so that its first one lies there, turned the same way.
void HangOnBone(Transform& part, const Transform& partsBone, Transform& bone) {
    part.SetParent(&bone, engine::Keep::LocalPlace);
    part.SetLocalPlace(Vector3(0), engine::NoRotation);
    // Turns the part so that its first bone ends up like the skeleton's. With the skeleton's bone
    // at 90 degrees and the part's bone 30 further, at 120, the part gets 90 - 120 + 90 = 60, and
    // its bone comes to 60 + 30 = 90.
    part.SetRotation(bone.Rotation() * engine::Inverse(partsBone.Rotation()) * part.Rotation());
    // Has to follow the turn, which moves the part's bone. If that bone now lies at (0, 1, 0) as
    // seen from the skeleton's, the part goes to (0, -1, 0) and the two meet.
    part.SetLocalPosition(-bone.ToLocal(partsBone.Position()));
}

}

CharacterAssemble::CharacterAssemble(std::shared_ptr<const CharacterResInfo> info, Order order)
    : ActorAssemble(std::move(order)), m_info(std::move(info)) {
    m_bone = Load(EActorRes_Bone, m_info->m_ActorBone);
    // The info is read here once for the parts; a change to its map afterwards does not reach this
    // model.
    for (const auto& [type, element] : m_info->m_ActorElementInfos) {
        // What is worn may be no part of the model.
        if (type != EActorElementType::EActorElement_Count)
            m_parts.push_back({type, element.m_IsDynamicBone, element.m_MatName.empty(),
                               Load(EActorRes_Mesh, element.m_MeshName), Load(EActorRes_Material, element.m_MatName)});
    }
    LoadAnimations(*m_info);
}

Ref<Object> CharacterAssemble::Assemble() {
    // Without a skeleton the parts are not even taken, so their objects stay empty and the
    // destructor passes over them.
    const Ref<Object> skeleton = m_bone.TakeObject();
    if (!skeleton)
        return {};
    AnimateBy(*m_info, skeleton);
    for (Part& part : m_parts)
        Attach(part, *skeleton);
    return skeleton;
}

void CharacterAssemble::Attach(Part& part, Object& skeleton) {
    // A part whose mesh gave no object is left out, and the rest of the model is still built.
    part.object = part.mesh.TakeObject();
    if (!part.object)
        return;
    Object& object = *part.object;
    // The type's value is the index, so a new kind of part needs its name in PartNames at the same
    // place.
    const std::string name = PartNames[static_cast<std::size_t>(part.type)];
    // The skeleton may bring a figure of its own for this part.
    if (const Ref<Transform> old = FindBelow(skeleton, name))
        old->GetObject().DestroyNow();
    // Named and hung in after the search above, which would otherwise find the new part itself.
    object.SetName(name);
    const Ref<Transform> bone = FirstBone(skeleton), partsBone = FirstBone(object);
    // Both sides need a first bone for this; if either lacks it, the part sits at the skeleton's
    // own origin, unturned.
    if (bone && partsBone) {
        HangOnBone(object.GetTransform(), *partsBone, *bone);
    } else {
        object.GetTransform().SetParent(&skeleton.GetTransform(), engine::Keep::LocalPlace);
        object.GetTransform().SetLocalPlace(Vector3(0), engine::NoRotation);
    }
    // The part may have been switched off before its object existed; SetElementActive left that in
    // isActive.
    object.SetActive(part.isActive);
    AddRenderers(object);

    const Ref<engine::Material> material = part.material.GetShared<engine::Material>();
    const Ref<Transform> root = FindBelow(skeleton, RootBone);
    for (const auto& renderer : object.GetComponentsInChildren<engine::SkinnedRenderer>(engine::Search::WithInactive)) {
        // A mesh without bones of its own is moved by the skeleton's, which are looked up there;
        // the others keep the bones they brought.
        if (!part.isDynamicBone) {
            renderer->FindBones(skeleton.GetTransform());
            renderer->rootBone = root;
        }
        if (material) {
            // One material fills every slot: a renderer with three gets it three times, and one
            // with none still gets it once.
            renderer->SetMaterials(std::vector(std::max<std::size_t>(renderer->Materials().size(), 1), material));
            continue;
        }
        for (const Ref<engine::Material>& own : renderer->Materials())
            ActorMipMapUtils::ProcessActorMipMap(own);
    }
}

void CharacterAssemble::SetElementActive(EActorElementType type, bool active) {
    for (Part& part : m_parts) {
        if (part.type != type)
            continue;
        // Kept in the part as well, so that it also counts when the model is not assembled yet.
        part.isActive = active;
        if (part.object)
            part.object->SetActive(active);
    }
}

CharacterAssemble::~CharacterAssemble() {
    Release();
    // The parts go before the skeleton, because they hang below it and would otherwise leave
    // together with it.
    for (const Part& part : m_parts) {
        if (!part.object)
            continue;
        // An object that was to get another material is destroyed and not given back, as it would
        // carry that material along. What counts is the name in the order, not whether the
        // material arrived.
        if (part.hasOwnMaterials)
            part.mesh.GiveBack(part.object);
        else
            part.object->DestroyNow();
    }
    m_bone.GiveBack(Model());
}

SimpleCharacterAssemble::SimpleCharacterAssemble(std::shared_ptr<const SimpleCharacterResInfo> info, Order order)
    : ActorAssemble(std::move(order)), m_info(std::move(info)) {
    // Without a model name nothing is ordered, neither the model nor its clips.
    if (m_info->m_ActorPrefab.empty())
        return;
    m_prefab = Load(EActorRes_Prefab, m_info->m_ActorPrefab);
    LoadAnimations(*m_info);
}

Ref<Object> SimpleCharacterAssemble::Assemble() {
    const Ref<Object> model = m_prefab.TakeObject();
    if (!model)
        return {};
    AddRenderers(*model);
    AnimateBy(*m_info, model);
    return model;
}

SimpleCharacterAssemble::~SimpleCharacterAssemble() {
    Release();
    m_prefab.GiveBack(Model());
}

ItemAssemble::ItemAssemble(const std::string& itemPrefab, Order order) : ActorAssemble(std::move(order)) {
    m_prefab = Load(EActorRes_Prefab, itemPrefab);
}

Ref<Object> ItemAssemble::Assemble() {
    const Ref<Object> model = m_prefab.TakeObject();
    if (model)
        AddRenderers(*model);
    return model;
}

ItemAssemble::~ItemAssemble() {
    Release();
    m_prefab.GiveBack(Model());
}

BatchAssemble::BatchAssemble(const std::string& prefab, Order order) : ActorAssemble(std::move(order)) {
    // The bake goes by the model's name: "tree" asks for "batch-tree".
    m_bake = Load(EActorRes_Prefab, "batch-" + prefab);
}

Ref<Object> BatchAssemble::Assemble() {
    // The object is bare and just marks the place; what is drawn comes from the bake, without
    // which there is no model.
    return Bake() ? Object::Create("m") : Ref<Object>();
}

BatchAssemble::~BatchAssemble() {
    Release();
    // Made by Assemble and not taken from a hold, so it is destroyed here instead of being given
    // back. It is absent when the bake was.
    if (Model())
        Model()->Destroy();
}

}
