/*
 * Holds what a staged action has set for a character and applies it to movement and animation.
 * Control holds the character's own movement back, while FollowSource copies place and direction
 * from the source. For changes in flight, Show prefers the action's animation states to the
 * configured ones.
 */
#include "client/entities/modules/DongzuoModule.h"

#include "client/config/SheetCfgManager.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/MoveModule.h"
#include "client/world/ways/FlyManager.h"
#include "schema/config/dongzuo.pb.h"
#include "schema/config/fly.pb.h"

namespace Ombrin {

void DongzuoModule::SetDongzuoControl(bool isControlled) {
    m_state.isControlled = isControlled;
    if (isControlled)
        m_ownerEntity.moveModule().HoldBack();
    else
        m_ownerEntity.moveModule().Resume();
}

void DongzuoModule::SetDongzuoData(std::int32_t dongzuoId, std::int32_t sourceId) {
    m_state.id = dongzuoId;
    m_state.source = sourceId;
}

bool DongzuoModule::IsSpecialDongzuo() const {
    constexpr int Special = 3;
    // An id without a sheet counts as not special.
    const auto* const sheet = Common::FindSheet<Common::Config::CfgDongZuoSheet>(m_state.id);
    return sheet && sheet->dongzuo_type() == Special;
}

void DongzuoModule::FollowSource() {
    // If the source can't be found, the character stays where it is.
    if (const auto* const source = FindCharacter(m_state.source)) {
        m_ownerEntity.SetPosition(source->position());
        m_ownerEntity.SetForward(source->forward());
    }
}

bool DongzuoModule::Show(FlyState state) const {
    const Common::Config::CfgFlyConfig& config = FlyManager::GetInstance().FlyConfig();
    // Show indexes this by FlyState, so the order must be that of the enum.
    const FlyStates configured{config.up_state(), config.drop_state_type(), config.drop_up_state_type(),
                               static_cast<int>(config.gliding_state_type())};
    int shown = m_state.flyStates[state];
    // Each change falls back by itself: with {-1, -1, -1, 12} Gliding shows 12, and Drop takes the
    // configured state.
    if (shown == -1 && FlyManager::HasConfig())
        shown = configured[state];
    if (shown != -1)
        m_ownerEntity.stateManager().animator().ForceState(static_cast<EAniStateType>(shown));
    return shown != -1;
}

}
