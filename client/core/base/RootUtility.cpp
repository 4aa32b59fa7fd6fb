/*
 * Makes objects that outlive scene changes. Each root sits in a static reference that is tested on
 * every call, so its object is made on first use and again whenever that reference tests empty.
 */
#include "client/core/base/RootUtility.h"

namespace Ombrin {

engine::Object& RootUtility::CreatePersistent(std::string name) {
    const engine::Ref<engine::Object> object = engine::Object::Create(std::move(name));
    object->Persist();
    return *object;
}

engine::Transform& RootUtility::managerRootTrans() {
    static engine::Ref<engine::Object> root;
    if (!root)
        root = CreatePersistent("Manager_Root");
    return root->GetTransform();
}

engine::Transform& RootUtility::poolRootTrans() {
    static engine::Ref<engine::Object> root;
    if (!root)
        root = CreatePersistent("Pool_Root");
    return root->GetTransform();
}

CoroutineManager& CoroutineManager::Instance() {
    static engine::Ref<CoroutineManager> instance;
    return RootUtility::Only(instance);
}

}
