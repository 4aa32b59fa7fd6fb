#include "client/core/base/BaseManager.h"

#include "client/core/base/ForEachManager.h"

namespace Ombrin {

namespace {

struct Introduced {
    std::vector<engine::Ref<BaseManager>> managers;
};

auto& All() {
    return engine::Service<Introduced>::Get().managers;
}

}

void BaseManager::Introduce(BaseManager& manager) {
    manager.OnInit();
    All().emplace_back(manager);
}

void BaseManager::UpdateAll(float frameTime) {
    ForEachManager(All(), [frameTime](BaseManager& manager) { manager.OnUpdate(frameTime); });
}

void BaseManager::ReConnectAll() {
    ForEachManager(All(), [](BaseManager& manager) { manager.OnReConnect(); });
}

void BaseManager::ClearAll() {
    ForEachManager(All(), [](BaseManager& manager) { manager.Clear(); });
}

void BaseManager::ReturnLoginAll() {
    ForEachManager(All(), [](BaseManager& manager) { manager.ReturnLogin(); });
}

}
