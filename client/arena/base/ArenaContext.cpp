#include "client/arena/base/ArenaContext.h"

#include "client/arena/stage/GameControl.h"
#include "client/arena/stage/ZarnSceneManager.h"
#include "engine/base/Service.h"
#include "engine/physics/Physics.h"

namespace Vortak {

namespace {

// What the level brings, or an empty one.
template <class Table>
const Table& TableOr(const engine::Ref<Table>& table) {
    static const Table none;
    return table ? *table : none;
}

}

// Hundreds of bullets need not hear of one another, nor of the floor and of what lies on it.
ArenaContext::ArenaContext() {
    for (const int layer : {ArenaLayer::ShootObject, ArenaLayer::Collectible, ArenaLayer::Terrain})
        engine::Physics::SetLayersMeet(ArenaLayer::ShootObject, layer, false);
}

ArenaContext& ArenaContext::Get() {
    return engine::Service<ArenaContext>::Get();
}

engine::Ref<UnitPlayer> ArenaContext::Player() const {
    return control ? control->GetPlayer() : nullptr;
}

bool ArenaContext::IsPaused() const {
    return !manager || manager->Pasused();
}

double ArenaContext::Time() const {
    return manager ? manager->CurrTime : 0;
}

float ArenaContext::FrameTime() const {
    return manager ? manager->DeltaTime : 0;
}

const Effect_DB& ArenaContext::Effects() const {
    return TableOr(manager ? manager->effetcts : nullptr);
}

const Ability_DB& ArenaContext::Abilities() const {
    return TableOr(manager ? manager->skills : nullptr);
}

}
