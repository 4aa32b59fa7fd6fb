#pragma once

#include "engine/assets/PackageStore.h"

namespace engine {

// What was built into the application, by path: Resources::Load<ObjectTemplate>("Camera/avatar_camera"). These are the
// files in Folders::BuiltIn that are there at the first call. They follow the rules of a package, and content refers to
// them as "resources:Camera/avatar_camera". What is missing is absent without a log line.
class Resources {
public:
    template <class T = Asset>
    static Ref<T> Load(std::string_view path) {
        const Ref<Package> builtIn = PackageStore::Find("resources");
        return builtIn->Has(path) ? builtIn->Load<T>(path) : Ref<T>();
    }
    static Pending<Ref<Asset>> LoadAsync(std::string_view path) {
        const Ref<Package> builtIn = PackageStore::Find("resources");
        return builtIn->Has(path) ? builtIn->LoadAsync(path) : Pending<Ref<Asset>>();
    }
};

}
