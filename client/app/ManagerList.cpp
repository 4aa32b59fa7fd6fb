/*
 * Keeps the managers of the main loop: a fixed table of getters says which they are and in what
 * order, Fill calls the getters and stores the results, and Update gives each the frame's time.
 * Before Fill the list is empty, and Update has nothing to step.
 */
#include "client/app/ManagerList.h"

#include "client/app/LogicMgr.h"
#include "client/characters/actors/ActorAssembleManager.h"
#include "client/characters/models/CreateRoleManager.h"
#include "client/characters/models/WingInstanceManager.h"
#include "client/core/base/ClientStateMgr.h"
#include "client/core/base/ComponentPoolManager.h"
#include "client/core/base/ForEachManager.h"
#include "client/entities/combat/ZhanbaoManager.h"
#include "client/platform/media/SoundManager.h"
#include "client/platform/share/ShareManager.h"
#include "client/resources/partial/MiniClientManager.h"
#include "client/ui/framework/panels/PanelCoreManager.h"
#include "client/ui/framework/panels/ScreenAdapterManager.h"
#include "client/ui/game/scenes/OmbrinUISceneManager.h"
#include "client/world/input/CustomManager.h"

namespace Ombrin {

namespace {

// Returns the common base, so that the getters of different managers have one signature and fit
// into one table.
template <class T>
SingleManager& Get() {
    return T::GetInstance();
}

// The table holds functions, so it makes no manager by itself. The position of an entry is its
// turn in the frame.
constexpr SingleManager& (*Order[])() = {
    &Get<ComponentPoolManager>,
    &Get<SoundManager>,
    &Get<PanelCoreManager>,
    &Get<CustomManager>,
    &Get<ZhanbaoManager>,
    &Get<LogicMgr>,
    &Get<Common::Resource::ActorAssembleManager>,
    &Get<ClientStateMgr>,
    &Get<OmbrinUISceneManager>,
    &Get<Common::CreateRoleManager>,
    &Get<ScreenAdapterManager>,
    &Get<WingInstanceManager>,
    &Get<ShareManager>,
    &Get<MiniClientManager>,
};

}

ManagerList::Managers& ManagerList::Get() {
    // A type of its own, so that the service is this list's alone and not shared with another user
    // of the same vector type.
    struct List {
        Managers managers;
    };
    return engine::Service<List>::Get().managers;
}

// Appends without looking for duplicates: a second call would list each manager twice and have it
// stepped twice a frame.
void ManagerList::Fill() {
    for (const auto get : Order)
        Get().emplace_back(get());
}

void ManagerList::Update(float frameTime) {
    ForEachManager(Get(), [frameTime](SingleManager& manager) { manager.DoUpdate(frameTime); });
}

}
