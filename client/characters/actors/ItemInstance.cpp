/*
 * Gets an item's one model by way of the assemble manager. CreateItem stores an order and adds it,
 * OnAssembleAction takes the result, places it and reports the end of loading, and Clear drops the
 * order.
 */
#include "client/characters/actors/ItemInstance.h"

#include "client/characters/actors/ActorAssembleManager.h"
#include "client/characters/actors/AssembleKinds.h"

namespace Ombrin::Common {

using Resource::EActorType;
using Resource::EAssetType;

bool ItemInstance::CreateItem(const std::string& itemPrefab) {
    if (itemPrefab.empty())
        return false;
    m_actorResLoadType = EActorResLoadType::EActorResLoad_None;
    m_itemAssemble = std::make_unique<Resource::ItemAssemble>(
        itemPrefab, Resource::ActorAssemble::Order{EActorType::EActor_Item, EAssetType::EAsset_Actor,
                                                   engine::Bind<&ItemInstance::OnAssembleAction>(this)});
    // The callback reads m_itemAssemble, so the order is stored before it is added.
    Resource::ActorAssembleManager::GetInstance().Add(*m_itemAssemble);
    return true;
}

void ItemInstance::OnAssembleAction() {
    const Ref<Object> model = m_itemAssemble ? m_itemAssemble->OnAssemble() : Ref<Object>();
    // Without a model this places an empty one, and TellLoaded still runs.
    PlaceModel(model);
    if (model) {
        model->SetLayerOfTree(GetObject().Layer());
        model->SetActive(true);
        ProcessWaitAttachObject();
    }
    TellLoaded();
}

void ItemInstance::Clear() {
    ActorInstance::Clear();
    m_itemAssemble.reset();
}

}
