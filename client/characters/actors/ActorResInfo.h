#pragma once

#include "client/characters/base/ActorTypes.h"
#include "client/config/CfgPlayerExtensions.h"

namespace Ombrin::Common {

enum class EAssembleType { EAssemble_None, EAssemble_Character, EAssemble_SimpleCharacter, EAssemble_Item };

// What a model is made of. Whoever wants one fills this in.
class ActorResInfo {
public:
    virtual ~ActorResInfo() = default;
    virtual EAssembleType GetAssembleType() const { return EAssembleType::EAssemble_None; }

    // The animations are clips of their own, and not the states of a controller that the model brings.
    bool m_DynamicAnimation = true;
    // Loaded together with the model. The first one is played when nobody asked for another.
    std::vector<std::string> m_ActorAnimationList;
    // The folder of the clips: "hero" and "run" make "hero/run".
    std::string m_ActorAnimator;
};

struct ActorElementInfo {
    std::string m_MeshName;
    // It has swinging bones of its own and keeps them.
    bool m_IsDynamicBone = false;
    // Empty for the part's own materials.
    std::string m_MatName;
};

// A skeleton that is dressed with a body, a weapon and hair.
class CharacterResInfo final : public ActorResInfo {
public:
    EAssembleType GetAssembleType() const override { return EAssembleType::EAssemble_Character; }

    // False, and nothing happens, without a mesh.
    bool AddActorElementInfo(EActorElementType type, const std::string& meshName, bool isDynamicBone = false,
                             const std::string& matName = {});
    // With the mesh's own materials.
    bool ChangeActorElementInfo(EActorElementType type, const std::string& meshName, bool isDynamicBone = false) {
        return AddActorElementInfo(type, meshName, isDynamicBone);
    }
    // None when there is no such part.
    const ActorElementInfo* GetActorElementInfo(EActorElementType type) const;

    std::string m_ActorBone;
    std::map<EActorElementType, ActorElementInfo> m_ActorElementInfos;
};

// A figure that comes as a whole.
class SimpleCharacterResInfo final : public ActorResInfo {
public:
    // Without an animator the clips lie in the folder that is called like the model.
    explicit SimpleCharacterResInfo(const std::string& actorPrefab, const std::string& actorAnimator = {}) {
        ChangeSimpleCharacterResInfo(actorPrefab, actorAnimator);
    }
    void ChangeSimpleCharacterResInfo(const std::string& actorPrefab, const std::string& actorAnimator = {});
    EAssembleType GetAssembleType() const override { return EAssembleType::EAssemble_SimpleCharacter; }

    std::string m_ActorPrefab;
};

// A player's model and the effects that its clothes bring along.
struct CharacterData {
    std::shared_ptr<CharacterResInfo> m_CharacterResInfo;
    std::vector<std::int32_t> m_AttachFxIDs;
};

struct ActorElementShowData {
    std::string m_ActorElementPrefab;
    std::int32_t m_AttachFxID = 0;
};

// Where a bone is held, whatever the animations say.
struct AttachBoneData {
    std::string boneName;
    engine::Vector3 pos{0};
    engine::Vector3 rot{0};
    engine::Vector3 scale{1};
};

}
