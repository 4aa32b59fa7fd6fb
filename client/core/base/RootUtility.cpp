#include "client/core/base/RootUtility.h"

namespace Ombrin {

namespace {

engine::Object& PersistentObject(engine::Ref<engine::Object>& object, const char* name) {
    if (!object) {
        object = engine::Object::Create(name);
        object->Persist();
    }
    return *object;
}

}

engine::Transform& RootUtility::managerRootTrans() {
    static engine::Ref<engine::Object> root;
    return PersistentObject(root, "Manager_Root").GetTransform();
}

engine::Transform& RootUtility::poolRootTrans() {
    static engine::Ref<engine::Object> root;
    return PersistentObject(root, "Pool_Root").GetTransform();
}

CoroutineManager& CoroutineManager::Instance() {
    static engine::Ref<engine::Object> host;
    return *PersistentObject(host, "CoroutineManager").GetOrAddComponent<CoroutineManager>();
}

}
