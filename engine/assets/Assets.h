#pragma once

#include "engine/assets/Pending.h"
#include "engine/object/TypeInfo.h"

namespace engine {

// Owns every asset of this run. Main thread only.
class Assets {
public:
    // Takes over what was made at run time. It stays until a sweep finds nobody who refers to it.
    template <class T>
    static Ref<T> Add(std::unique_ptr<T> asset) {
        T* const added = asset.get();
        Own(std::move(asset), typeid(*added) == typeid(T) ? &TypeOf<T>() : nullptr);
        return added;
    }
    // Another asset with the same values; absent for what cannot be copied.
    template <class T>
    static Ref<T> Copy(const Ref<T>& asset) {
        return CopyOf(*asset).template As<T>();
    }
    // Every `Ref` to it reads absent before this returns.
    static void Destroy(const Ref<Asset>& asset);

    // Frees, at the end of the frame, each asset that only other unused assets refer to. Gives their number.
    static Pending<std::size_t> Sweep();

    static std::size_t Count();

private:
    friend class Package;
    friend class PackageStore;
    struct State;

    static Asset& Own(std::unique_ptr<Asset> asset, const TypeInfo* type);
    static Ref<Asset> CopyOf(const Asset& asset);
    static std::size_t SweepNow();
    // The package that holds one reference to it comes and goes.
    static void SetInPackage(Asset& asset, std::string address);
    static void LeavePackage(Asset& asset) { asset.m_isInPackage = false; }
    // The memory stays until the end of the frame, since a thing may be ended by its own call.
    static void Bury(std::unique_ptr<Mortal> dead);
};

}
