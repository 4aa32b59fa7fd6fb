#pragma once

#include "client/core/base/BaseManager.h"

namespace Ombrin {

// A scene runs in several copies, its lines. The server tells with each switch of the scene on which one the player is.
class SwitchLineManager : public Singleton<SwitchLineManager> {
public:
    // 0 before the first scene.
    std::int32_t curLine() const { return m_curLine; }
    void SetCurrentLine(std::int32_t line);
    // Asks for another line than the current one.
    void SendSwitchLineRequest(std::int32_t lineID);

private:
    std::int32_t m_curLine = 0;
};

}
