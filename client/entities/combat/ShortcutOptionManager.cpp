/*
 * Drops the ids that name no character, keeps the rest in m_hitEntityList, and goes on by their
 * number: two or more open the selection panel, a single one is touched at once, and none leaves
 * everything as it was.
 */
#include "client/entities/combat/ShortcutOptionManager.h"

#include "client/entities/combat/UserTargetMgr.h"
#include "client/entities/kinds/CharacterEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "schema/config/creature.pb.h"
#include "schema/protocol/common.pb.h"

namespace Ombrin {

namespace {

void Touch(std::int32_t entityId) {
    constexpr int ByTouch = 1;
    UserTargetMgr::GetInstance().SetTargetForUserEntity(entityId);
    UserTargetMgr::GetInstance().ClearFightBackPlayer(ByTouch);
    // The scripts hear of the target, and may have had it removed.
    const auto* const entity = FindCharacter(entityId);
    // A character without a creature sheet is still aimed at, but no touch is reported for it.
    if (entity && entity->cfgCreatureSheet())
        CallLuaMethodManager::HandleTouchEntity(entityId, entity->cfgCreatureSheet()->creature_type() ==
                                                              PBProto::ECreature_ClientNpc);
}

}

void ShortcutOptionManager::Resolve(std::vector<std::int32_t> entityIds) {
    m_hitEntityList = std::move(entityIds);
    // Filtering comes before the count, so [5, 9] with 9 gone is a touch on 5 and opens no panel.
    std::erase_if(m_hitEntityList, [](std::int32_t id) { return !FindCharacter(id); });
    if (m_hitEntityList.size() > 1)
        CallLuaMethodManager::OpenClickSelectPanel();
    else if (!m_hitEntityList.empty())
        Touch(m_hitEntityList.front());
}

}
