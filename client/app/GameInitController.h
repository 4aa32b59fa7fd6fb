#pragma once

#include "engine/base/Setting.h"
#include "engine/life/Delegate.h"
#include "engine/object/Component.h"

namespace Ombrin {

// What is made once everything is up to date, spread over frames so that the loading panel keeps moving: the packages
// with the shaders, the configurations, the services, the managers of the main loop and the message handlers. What
// fails is logged, and the rest goes on.
class GameInitController : public engine::Component {
public:
    // Load every named configuration, and the sheets of the preload list, now rather than on first use. The device's
    // level decides.
    static inline engine::Setting<bool> s_enableXml{false};
    static inline engine::Setting<bool> s_enableInitSheet{false};

    void Init(engine::Delegate<void()> callback);
    // From 0 to 1.
    float progress() const;

    void EachFrame() override;

private:
    engine::Task InitAsync();
    engine::Task InitResources();
    engine::Task InitXml();
    engine::Task InitSheets();
    engine::Task InitManagers();

    bool m_initing = false;
    engine::Delegate<void()> m_callback;
    float m_progressXml = 0;
    float m_progressProto = 0;
    float m_progressManager = 0;
};

}
