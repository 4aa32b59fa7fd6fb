/*
 * Passes the server's messages about dropped items on to the entities they concern, and sends the
 * player's wish to pick one up. A request that went out leaves its entity id in a queue, and each
 * answer takes the oldest id from it. The queue is a service of its own because the sending method
 * is static and has no handler at hand.
 */
#include "client/entities/drops/PropsMsgHandler.h"

#include "client/config/XmlCfgManager.h"
#include "client/entities/drops/DropItemEntity.h"
#include "client/entities/kinds/NPCEntity.h"
#include "client/entities/kinds/PlayerEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "schema/config/dropped_item.pb.h"

namespace Ombrin {

using namespace PBProto;
using Common::Config::CfgItemEntityConfig;

const CfgItemEntityConfig* PropsMsgHandler::ItemEntityConfig() {
    return Common::XmlCfgManager::GetInstance().GetXmlConfigByName<CfgItemEntityConfig>("item_entity_config");
}

void PropsMsgHandler::RegisterMsgHandler() {
    On<&PropsMsgHandler::OnCreatureDrop>(MSGID_SCENE_CREATURE_DROP_NOTIFY);
    On<&PropsMsgHandler::OnPickItemResponse>(MSGID_SCENE_PICKUP_ITEM_RESPONSE);
    On<&PropsMsgHandler::OnPickItem>(MSGID_SCENE_PICKUP_ITEM_NOTIFY);
    On<&PropsMsgHandler::OnLootRightChange>(MSGID_SCENE_LOOT_RIGHT_CHANGE_NOTIFY);
    NetManager::GetInstance().BeforeConnect.Add(engine::Bind<&PropsMsgHandler::ForgetRequests>(this));
}

// An id left over from the last connection would be taken for the first answer on the new one, and
// each later answer would then go to the wrong item.
void PropsMsgHandler::ForgetRequests() {
    engine::Service<OpenRequests>::Get().entities.clear();
}

void PropsMsgHandler::SendScenePickItemRequest(std::int32_t entityID) {
    PBMsgScenePickItemRequest request;
    request.set_entity_id(entityID);
    // Only what was really sent is queued, since nothing else gets an answer.
    if (SendToServer(MSGID_SCENE_PICKUP_ITEM_REQUEST, request))
        engine::Service<OpenRequests>::Get().entities.push_back(entityID);
}

void PropsMsgHandler::OnCreatureDrop(const PBMsgSceneCreatureDropNotify* notice) {
    if (!notice)
        return;
    int index = 0;
    for (const PBEntityData& item : notice->item_list()) {
        // Each item may bring scripts to remove the creature.
        NPCEntity* const dropper = FindEntity<NPCEntity>(notice->creature_id());
        if (!dropper)
            return;
        // The index counts the items of this one drop from 0, in the order of the list.
        EntityManager::GetInstance().CreateDropItemEntity(item, *dropper, index++);
    }
}

void PropsMsgHandler::OnPickItemResponse(const PBMsgScenePickItemResponse* response) {
    if (!response)
        return;
    std::deque<std::int32_t>& open = engine::Service<OpenRequests>::Get().entities;
    const std::int32_t oldest = open.empty() ? 0 : open.front();
    // Taken out whatever the answer says, or the queue would fall behind: with 7 and 9 open, the
    // first answer belongs to 7 and the second to 9.
    if (!open.empty())
        open.pop_front();
    if (NetManager::HandleReturnCode(response->retcode()))
        return;
    // The item may have been removed while the answer was on its way.
    if (auto* const item = FindEntity<DropItemEntity>(oldest))
        item->OnPickRefused();
}

void PropsMsgHandler::OnPickItem(const PBMsgScenePickItemNotify* notice) {
    EntityManager& entities = EntityManager::GetInstance();
    if (auto* const item = notice ? entities.GetEntity<DropItemEntity>(notice->entity_id()) : nullptr)
        item->StartPick(entities.GetPlayerEntityByRoleID(notice->role_id()));
}

void PropsMsgHandler::OnLootRightChange(const PBMsgSceneLootRightChangeNotify* notice) {
    if (!notice)
        return;
    if (auto* const item = FindEntity<DropItemEntity>(notice->entity_id()))
        item->ChangePicker(notice->loot_right());
}

}
