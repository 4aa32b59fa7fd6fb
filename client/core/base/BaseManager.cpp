#include "client/core/base/BaseManager.h"

#include "engine/base/Log.h"
#include "engine/life/Ref.h"

namespace Ombrin {

namespace {

struct ManagerList {
    std::vector<engine::Ref<BaseManager>> managers;
};

template <class Call>
void ForAll(Call call) {
    const auto& managers = engine::Service<ManagerList>::Get().managers;
    for (std::size_t i = 0; i < managers.size(); ++i) {
        BaseManager* const manager = managers[i].Get();
        if (!manager)
            continue;
        try {
            call(*manager);
        } catch (...) {
            engine::LogError("{0}: {1}", manager->Describe(), engine::CurrentErrorText());
        }
    }
}

}

void BaseManager::Introduce(BaseManager& manager) {
    manager.OnInit();
    engine::Service<ManagerList>::Get().managers.emplace_back(manager);
}

void BaseManager::UpdateAll(float frameTime) {
    ForAll([frameTime](BaseManager& manager) { manager.OnUpdate(frameTime); });
}

void BaseManager::ReConnectAll() {
    ForAll([](BaseManager& manager) { manager.OnReConnect(); });
}

void BaseManager::ClearAll() {
    ForAll([](BaseManager& manager) { manager.Clear(); });
}

void BaseManager::ReturnLoginAll() {
    ForAll([](BaseManager& manager) { manager.ReturnLogin(); });
}

}
