#pragma once

#include "client/characters/actors/ActorAssemble.h"
#include "client/characters/actors/ActorInstance.h"

namespace Ombrin::Common {

// A weapon in a hand, or something that lies on the ground: one model that does not move by itself.
class ItemInstance final : public ActorInstance {
public:
    // False without a name.
    bool CreateItem(const std::string& itemPrefab);
    void Clear() override;

private:
    void OnAssembleAction();

    std::unique_ptr<Resource::ActorAssemble> m_itemAssemble;
};

}
