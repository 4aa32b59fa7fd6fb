/*
 * Keeps the player's line, announces it whenever it is set, even to the same number, and asks for
 * another.
 */
#include "client/world/scene/SwitchLineManager.h"

#include "client/core/base/ClientEventManager.h"
#include "client/world/scene/SceneRequests.h"

namespace Ombrin {

void SwitchLineManager::SetCurrentLine(std::int32_t line) {
    m_curLine = line;
    Common::ClientEvent::ClientEventManager::Raise(Common::ClientEvent::CE_Change_Line_Set);
}

void SwitchLineManager::SendSwitchLineRequest(std::int32_t lineID) {
    // m_curLine stays until SetCurrentLine is called.
    if (lineID != m_curLine)
        SceneRequests::SwitchLine(lineID);
}

}
