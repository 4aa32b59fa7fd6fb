#pragma once

#include "client/characters/actors/ActorAssemble.h"
#include "client/characters/animation/GPUAnimationData.h"

// How each kind of model is put together, and taken apart again.
namespace Ombrin::Common::Resource {

// A skeleton with a body, a weapon and hair, which hang on its bones.
class CharacterAssemble final : public ActorAssemble {
public:
    CharacterAssemble(std::shared_ptr<const CharacterResInfo> info, Order order);
    ~CharacterAssemble() override;
    EAssembleType GetAssembleType() const override { return EAssembleType::EAssemble_Character; }
    void SetElementActive(EActorElementType type, bool active) override;

protected:
    Ref<Object> Assemble() override;

private:
    struct Part {
        EActorElementType type;
        bool isDynamicBone = false;
        bool hasOwnMaterials = true;
        ActorResHold mesh, material;
        bool isActive = true;
        Ref<Object> object;
    };
    void Attach(Part& part, Object& skeleton);

    const std::shared_ptr<const CharacterResInfo> m_info;
    ActorResHold m_bone;
    std::vector<Part> m_parts;
};

// A whole model that moves.
class SimpleCharacterAssemble final : public ActorAssemble {
public:
    SimpleCharacterAssemble(std::shared_ptr<const SimpleCharacterResInfo> info, Order order);
    ~SimpleCharacterAssemble() override;
    EAssembleType GetAssembleType() const override { return EAssembleType::EAssemble_SimpleCharacter; }

protected:
    Ref<Object> Assemble() override;

private:
    const std::shared_ptr<const SimpleCharacterResInfo> m_info;
    ActorResHold m_prefab;
};

// A whole model that does not.
class ItemAssemble final : public ActorAssemble {
public:
    ItemAssemble(const std::string& itemPrefab, Order order);
    ~ItemAssemble() override;
    EAssembleType GetAssembleType() const override { return EAssembleType::EAssemble_Item; }

protected:
    Ref<Object> Assemble() override;

private:
    ActorResHold m_prefab;
};

// A place in a crowd, which is drawn at once from a bake.
class BatchAssemble final : public ActorAssemble {
public:
    BatchAssemble(const std::string& prefab, Order order);
    ~BatchAssemble() override;
    EAssembleType GetAssembleType() const override { return EAssembleType::EAssemble_SimpleCharacter; }
    // Absent when there is no such bake.
    Ref<Rendering::Optimize::GPUAnimationData> Bake() const {
        return m_bake.GetShared<Rendering::Optimize::GPUAnimationData>();
    }

protected:
    Ref<Object> Assemble() override;

private:
    ActorResHold m_bake;
};

}
