#pragma once

#include <deque>

#include "client/characters/actors/ActorAssemble.h"
#include "client/core/base/SingleManager.h"
#include "engine/base/Setting.h"

namespace Ombrin::Common::Resource {

// Lets loaded models be put together one after another, so that no frame has to do it for many.
class ActorAssembleManager : public BaseSingle<ActorAssembleManager> {
public:
    // Seconds from one to the next; with 0 and less there is one in each frame.
    static inline engine::Setting<float> s_check_assemble_interval{0.05f};

    // Characters that are made of parts, and what has priority, go before all others.
    void Add(ActorAssemble& assemble, bool priority = false);

    void OnInit() override { isInited = true; }
    void DoUpdate(float frameTime) override;

private:
    std::deque<engine::Ref<ActorAssemble>> m_actorAssembleList;
    float m_checkAssembleTime = 0;
};

}
