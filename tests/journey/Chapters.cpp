#include "client/entities/kinds/NPCEntity.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "Journey.h"

using namespace Ombrin;
using engine::Key;

namespace {

constexpr std::int32_t Wolf = 2002;
const std::string Attack = "MainWindowPanel/skillbar_panel/root/skill_root/item_skill_atk/Button";

BaseEntity* Find(std::int32_t sheet) {
    return EntityManager::GetInstance().GetEntityBySheetID(sheet);
}

bool IsAlive(std::int32_t sheet) {
    const auto* const creature = dynamic_cast<CharacterEntity*>(Find(sheet));
    return creature && !creature->IsDead();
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
        {"the first steps", Hold(Key::W), [] { return DistanceTo(Wolf) < 4; }},
        {"the wolf falls", LetGo(Key::W), Pressing(Attack, [] { return !IsAlive(Wolf); })},
        {"his bag", Click("MainInterfacePanel/Menu/Bag"), Sees("BagPanel/Window")},
        {"and back", Click("BagPanel/Window/Close"), [] { return !Hand::Find("BagPanel"); }},
        {"the portrait leads to himself", Click("MainInterfacePanel/Player"), Sees("RolePanel")},
    });
}
