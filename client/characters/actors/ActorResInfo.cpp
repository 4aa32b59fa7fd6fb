/*
 * Fills in and looks up the descriptions from which models are built; parts lie in a map by type,
 * so that each type has one entry at most.
 */
#include "client/characters/actors/ActorResInfo.h"

namespace Ombrin::Common {

bool CharacterResInfo::AddActorElementInfo(EActorElementType type, const std::string& meshName, bool isDynamicBone,
                                           const std::string& matName) {
    if (meshName.empty())
        return false;
    // A second call for the same type replaces the whole entry: a material name given before is
    // gone when the new call has none.
    m_ActorElementInfos[type] = {meshName, isDynamicBone, matName};
    return true;
}

const ActorElementInfo* CharacterResInfo::GetActorElementInfo(EActorElementType type) const {
    const auto found = m_ActorElementInfos.find(type);
    return found == m_ActorElementInfos.end() ? nullptr : &found->second;
}

void SimpleCharacterResInfo::ChangeSimpleCharacterResInfo(const std::string& actorPrefab,
                                                          const std::string& actorAnimator) {
    m_ActorPrefab = actorPrefab;
    m_ActorAnimator = actorAnimator.empty() ? actorPrefab : actorAnimator;
}

}
