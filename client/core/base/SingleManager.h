#pragma once

#include "engine/base/Service.h"
#include "engine/life/Ref.h"

namespace Ombrin {

// A service for the whole run whose owner decides when it is initialised and whether it is stepped. The game root does
// both for those of its list.
class SingleManager : public engine::Mortal {
public:
    // Set by the manager at the end of its OnInit.
    bool isInited = false;
    // Set by whoever begins to initialise it.
    bool isIniting = false;

    virtual void OnInit() = 0;
    virtual void DoUpdate(float /*frameTime*/) {}
    virtual void OnReConnect() {}
    virtual void Clear() {}
};

// class SoundManager : public BaseSingle<SoundManager>
template <class T>
class BaseSingle : public SingleManager {
public:
    static T& GetInstance() { return engine::Service<T>::Get(); }
};

// A single instance and nothing more.
template <class T>
class SingletonBase : public engine::Mortal {
public:
    static T& GetInstance() { return engine::Service<T>::Get(); }
};

}
