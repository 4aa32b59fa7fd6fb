#pragma once

#include "client/core/base/VessorSingleton.h"

namespace Ombrin {

// The one light on whoever speaks in a conversation.
class DialogLight final : public VessorSingleton<DialogLight> {
public:
    // It shines there from now on, where it stands by itself; without a parent it comes back here.
    void SetLightParent(engine::Transform* parent_tran);
    void SetLightActive(bool active);

private:
    // Made when it is first wanted; absent when it can't be had.
    const engine::Ref<engine::Object>& dialog_llight();

    engine::Ref<engine::Object> m_dialogObj;
};

}
