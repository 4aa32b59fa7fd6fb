#include "client/ui/game/figures/ModelRotate.h"

#include "client/core/base/ClientEventManager.h"

namespace Ombrin {

void ModelRotate::OnPointerClick(engine::PointerEvent&) {
    Common::ClientEvent::ClientEventManager::PushEventToLua(Common::ClientEvent::CE_Show_Model,
                                                            /*isImmediately=*/true, 0);
}

void ModelRotate::LateInFrame() {
    if (const float moved = std::exchange(m_moved, 0.0f); moved != 0)
        GetTransform().Turn(engine::Up, -moved / 10 * speed);
}

}
