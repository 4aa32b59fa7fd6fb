#pragma once

#include "client/core/base/ClientEventManager.h"
#include "engine/animation/Animator.h"

namespace Ombrin::Common {

// A panel, or a part of one, that is driven by the client's own code. The panel "Head" of that kind has the component
// Ombrin::UIHeadPanel.
class UIPanelBase : public engine::Component {
public:
    enum class EUIEventType {
        // For the panel's life, and while it is shown.
        UIEvent_Always = 1,
        UIEvent_Show = 2,
    };
    using EventDelegate = ClientEvent::EventDelegate;

    // Played while it is shown; 0 leaves the scene's music on.
    int m_BgMusicID = 0;

    // Ready, with its opening animation at its end.
    virtual bool IsInited() const;
    // What the panel needs to come back as it was, when another one takes its place.
    virtual void GetBackspaceData(engine::ValueList& /*rollbackParams*/) {}

    void Created() final;
    void Started() final;
    void Enabled() final;
    void Disabled() final;
    void Destroyed() final;

protected:
    virtual void OnStart() = 0;
    // The place to call RegisterUIEvent.
    virtual void OnRegisterUIEvent() = 0;
    virtual void OnShow() = 0;
    virtual void OnClose() = 0;
    virtual void OnRemove() = 0;

    // Of two handlers of one kind for an event the first counts.
    void RegisterUIEvent(EUIEventType eventType, std::int32_t eventID, EventDelegate fun);

private:
    using Handlers = std::map<std::int32_t, EventDelegate>;
    static void Switch(const Handlers& handlers, bool isOn);

    bool m_isInited = false;
    engine::Ref<engine::Animator> m_animator;
    Handlers m_alwaysUIEventList, m_showUIEventList;
};

}
