#pragma once

#include "client/core/base/RootUtility.h"
#include "engine/frame/Clock.h"

namespace Ombrin {

// A service that is a component: it stands below "Manager_Root" under its own name, survives every scene, and is made
// again should somebody destroy it.
//
// class NetManager : public VessorSingleton<NetManager>
template <class T>
class VessorSingleton : public engine::Component {
public:
    static T& GetInstance() {
        if (!s_instance) [[unlikely]]
            engine::Object::Create(engine::TypeOf<T>().shortName, &RootUtility::managerRootTrans())
                ->template AddComponent<T>();
        return *s_instance;
    }
    static bool Exists() { return s_instance != nullptr; }

    virtual void OnUpdate(float /*frameTime*/) {}
    virtual void OnReConnect() {}
    virtual void Clear() {}

    void Created() final {
        // First, so that OnInit and what it calls find this instance.
        s_instance = static_cast<T*>(this);
        OnInit();
    }
    void EachFrame() final { OnUpdate(engine::Clock::FrameTime()); }

protected:
    virtual void OnInit() {}

private:
    static inline engine::Ref<T> s_instance;
};

}
