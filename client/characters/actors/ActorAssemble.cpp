/*
 * Builds an actor's model from its resource description and later undoes what was changed on it.
 * Create picks the assembler, Load counts in m_missing what is still on its way, and OnAssemble
 * builds the model and notes which parts are its own. Forced bones and switched strands are
 * recorded as they are changed, and Release works back from those records. SetSwinging uses the
 * model without a check, so it may only be called once OnAssemble has given one.
 */
#include "client/characters/actors/ActorAssemble.h"

#include "client/characters/actors/AssembleKinds.h"
#include "client/characters/actors/CharacterBoneInfo.h"
#include "engine/skin/SkinnedRenderer.h"

namespace Ombrin::Common::Resource {

using engine::Ref;
using engine::Search;
using KinetraControlUtil::KinetraControl;

std::unique_ptr<ActorAssemble> ActorAssemble::Create(const std::shared_ptr<const ActorResInfo>& info, Order order) {
    // The order is moved only in the branch that matches, so the second test still has it whole.
    // An empty info fails both casts and gives null, like a kind that is not known here.
    if (const auto character = std::dynamic_pointer_cast<const CharacterResInfo>(info))
        return std::make_unique<CharacterAssemble>(character, std::move(order));
    if (const auto simple = std::dynamic_pointer_cast<const SimpleCharacterResInfo>(info))
        return std::make_unique<SimpleCharacterAssemble>(simple, std::move(order));
    return nullptr;
}

ActorResHold ActorAssemble::Load(EActorResType type, const std::string& key) {
    if (key.empty())
        return {};
    // The count goes up before the request, so a resource that is ready at once and calls back
    // from within LoadRes cannot push it below 0. An empty key returns earlier and is never waited
    // for.
    ++m_missing;
    return ActorResManager::Of(type).LoadRes(key, m_order.actorType, m_order.assetType,
                                             engine::Bind(this, [this] { --m_missing; }));
}

void ActorAssemble::LoadAnimations(const ActorResInfo& info) {
    if (!info.m_DynamicAnimation || info.m_ActorAnimator.empty())
        return;
    for (const std::string& name : info.m_ActorAnimationList) {
        // An animator "hero" with a clip "idle" asks for the key "hero/idle".
        if (!name.empty())
            m_clips.push_back(Load(EActorResType::EActorRes_Animation, info.m_ActorAnimator + "/" + name));
    }
}

const Ref<engine::Object>& ActorAssemble::OnAssemble() {
    m_model = Assemble();
    // This must happen before anything is attached to the model, because Release takes every part
    // not noted here or in the bone table for a foreign one.
    if (m_model)
        NoteOwnParts();
    return m_model;
}

void ActorAssemble::NoteOwnParts() {
    for (const Ref<Transform>& part : m_model->GetComponentsInChildren<Transform>(Search::WithInactive)) {
        // When two parts share a name, the one found last is the one GetBoneByName gives. The set
        // below goes by instance number and keeps both.
        m_bones[part->GetObject().Name()] = part;
        m_ownParts.insert(part.Number());
    }
}

void ActorAssemble::AddRenderers(const Object& part) {
    const auto found = part.GetComponentsInChildren<engine::Renderer>();
    m_renderers.insert(m_renderers.end(), found.begin(), found.end());
}

void ActorAssemble::AnimateBy(const ActorResInfo& info, const Ref<Object>& model) {
    if (!info.m_DynamicAnimation || info.m_ActorAnimator.empty() || !model->GetComponent<engine::Animator>())
        return;
    m_control = model->GetOrAddComponent<KinetraControl>();
    m_control->Init(info.m_ActorAnimator, m_order.actorType, m_order.assetType);
    for (const std::string& name : info.m_ActorAnimationList)
        m_control->LoadAnimation(name);
}

void ActorAssemble::Release() {
    if (!m_model)
        return;
    // The bone table may have made a bone meanwhile.
    if (const Ref<CharacterBoneInfo> table = m_model->GetComponent<CharacterBoneInfo>()) {
        for (const CharacterBoneInfo::NamedBone& bone : table->m_CommonBoneTrans)
            m_ownParts.insert(bone.bone.Number());
    }
    for (const Ref<Transform>& part : m_model->GetComponentsInChildren<Transform>(Search::WithInactive)) {
        const Transform* const parent = part->Parent();
        // Only the top of a foreign branch is unhooked, and what hangs below goes with it. With a
        // hat on the head and a feather on the hat, the hat is detached and the feather stays on
        // it.
        if (!m_ownParts.contains(part.Number()) && parent && m_ownParts.contains(parent->InstanceNumber()))
            part->SetParent(nullptr);
    }
    for (const auto& [bone, before] : m_forcedBones) {
        if (bone)
            bone->SetLocalPlace(before.pos, engine::Euler(before.rot), before.scale);
    }
    for (const Ref<engine::SpringBone>& strand : m_switchedStrands) {
        // Each entry stands for one switch, so switching once more per entry leads back to the
        // start. A strand that went from on to off to on is listed twice and ends up on again.
        if (strand)
            strand->SetEnabled(!strand->IsEnabled());
    }
    for (const Ref<engine::Renderer>& renderer : m_renderers) {
        // A renderer may have been destroyed since it was gathered, so its reference is checked
        // before use.
        if (!renderer)
            continue;
        renderer->Overrides().Clear();
        if (const Ref<engine::SkinnedRenderer> skin = renderer.As<engine::SkinnedRenderer>())
            skin->ToRest();
    }
    if (m_control)
        m_control->Clear();
}

Ref<engine::Transform> ActorAssemble::GetBoneByName(std::string_view name) {
    const auto found = m_bones.find(std::string(name));
    return found == m_bones.end() ? Ref<Transform>() : found->second;
}

void ActorAssemble::ForceBone(const AttachBoneData& forced) {
    const Ref<Transform> bone = GetBoneByName(forced.boneName);
    if (!bone)
        return;
    // try_emplace keeps the first entry, so the place from before any forcing survives. A bone of
    // scale 1 that is forced to 2 and then to 3 goes back to 1 on release.
    m_forcedBones.try_emplace(bone,
                              AttachBoneData{{}, bone->LocalPosition(), bone->LocalEulerAngles(), bone->LocalScale()});
    bone->SetLocalPlace(forced.pos, engine::Euler(forced.rot), forced.scale);
}

void ActorAssemble::SetSwinging(bool swings) {
    for (const Ref<engine::SpringBone>& strand :
         m_model->GetComponentsInChildren<engine::SpringBone>(Search::WithInactive)) {
        // Strands already in the wanted state are not recorded, or Release would switch them the
        // wrong way.
        if (strand->IsEnabled() == swings)
            continue;
        strand->SetEnabled(swings);
        m_switchedStrands.push_back(strand);
    }
}

bool ActorAssemble::isVisible() const {
    return std::ranges::any_of(m_renderers, [](const auto& renderer) { return renderer && renderer->IsVisible(); });
}

void ActorAssemble::SetRendererLayer(int layer) {
    for (const Ref<engine::Renderer>& renderer : m_renderers) {
        if (renderer)
            renderer->GetObject().SetLayer(layer);
    }
}

void ActorAssemble::SetMaterial(engine::Property name, const engine::PropertyValue& value) {
    for (const Ref<engine::Renderer>& renderer : m_renderers) {
        // The value goes into the renderer's overrides, which Release clears, and not into the
        // material. Only the main material is asked whether it has the property.
        if (renderer && renderer->MainMaterial() && renderer->MainMaterial()->Has(name))
            renderer->Overrides().Put(name, value);
    }
}

}
