#include "client/entities/kinds/NPCEntity.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "Journey.h"

using namespace Ombrin;
using engine::Key;

namespace {

constexpr std::int32_t Wolf = 2002;

BaseEntity* Find(std::int32_t sheet) {
    return EntityManager::GetInstance().GetEntityBySheetID(sheet);
}

float DistanceTo(std::int32_t sheet) {
    const BaseEntity* const entity = Find(sheet);
    const UserEntity* const user = EntityManager::GetInstance().userEntity();
    return entity && user ? engine::Length(entity->position() - user->position()) : 1000;
}

}

TEST_F(Journey, Newcomer) {
    Play({
        {"the login", nullptr, Sees("LoginPanel/Form/Enter")},
        {"the channel knows him", Click("LoginPanel/Form/Enter"), Sees("CreatePlayerPanel/Window/Create")},
        {"a role is made", Click("CreatePlayerPanel/Window/Create"), IsInGame},
        {"the garden", nullptr, [] { return Find(Wolf) && EntityManager::GetInstance().userEntity()->entityDisplay().isReady(); }},
        {"the first steps", Hold(Key::W), [] { return DistanceTo(Wolf) < 3; }},
    });
}
