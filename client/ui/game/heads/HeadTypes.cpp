/*
 * Registers the head components and gives the interface's widgets a function that finds an
 * entity's head, so that those widgets don't depend on the entities.
 */
#include "client/ui/game/heads/HeadTypes.h"

#include "client/entities/manager/EntityManager.h"
#include "client/ui/framework/widgets/media/UIEntityPos.h"
#include "client/ui/game/heads/HeadInfoUpdater.h"
#include "client/ui/game/heads/UIEntityFollow.h"
#include "client/ui/game/heads/UIHeadNamePanel.h"

namespace Ombrin {

namespace {

engine::Vector3 HeadOf(int entityId) {
    BaseEntity* const entity = FindEntity(entityId);
    // An unknown entity gives the world's origin, which the caller can't tell from a real
    // position.
    return entity ? entity->GetHeadPosition() : engine::Vector3(0);
}

}

void AddHeadTypes() {
    engine::Types::Add<ShowTextAnimController, UIHeadDynamicInfo, UIHeadNamePanel, MiniGameDamageHUD, HeadInfoUpdater,
                       UIEntityFollow>();
}

void InstallHeads() {
    UIEntityPos::s_GetEntityHeadPosHandler = engine::Bind<&HeadOf>();
}

}
