#pragma once

#include "engine/base/Service.h"
#include "engine/life/Ref.h"

namespace Ombrin {

// A service for the whole run that is stepped once a frame and hears of the turns of the game. Singleton<T> makes it.
class BaseManager : public engine::Mortal {
public:
    virtual void OnUpdate(float /*frameTime*/) {}
    virtual void OnReConnect() {}
    virtual void Clear() {}
    virtual void ReturnLogin() {}

    // These reach every manager in the order of their making, also those that appear meanwhile. One that fails is
    // logged and the next goes on.
    static void UpdateAll(float frameTime);
    static void ReConnectAll();
    static void ClearAll();
    static void ReturnLoginAll();

protected:
    virtual void OnInit() {}
    // Managers that it makes in its OnInit come before it.
    static void Introduce(BaseManager& manager);
};

// class SkillMgr : public Singleton<SkillMgr>
template <class T>
class Singleton : public BaseManager {
public:
    // Made, initialised and introduced on first use. While it is being initialised it is given as it is.
    static T& GetInstance() {
        if (!engine::Service<T>::Exists()) [[unlikely]]
            Introduce(engine::Service<T>::Get());
        return engine::Service<T>::Get();
    }
};

}
