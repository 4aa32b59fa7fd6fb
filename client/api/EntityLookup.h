#pragma once

#include "client/entities/kinds/PetEntity.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/lua/binding/LuaModule.h"

// Functions for scripts that name an entity by its id. Without such an entity they do nothing, and getters give their
// default.
//
//     {"ResetEntityState", OnCharacter([](CharacterEntity& entity) { entity.ResetState(); })}
namespace Ombrin {

template <class F>
auto OnEntity(F rule) {
    return LuaLookup<&FindEntity<BaseEntity>>(rule);
}
template <class F>
auto OnCharacter(F rule) {
    return LuaLookup<&FindCharacter>(rule);
}
template <class F>
auto OnPlayer(F rule) {
    return LuaLookup<&FindEntity<PlayerEntity>>(rule);
}
template <class F>
auto OnPet(F rule) {
    return LuaLookup<&FindEntity<PetEntity>>(rule);
}
template <class F>
auto OnUser(F rule) {
    return LuaLookup<&FindUser>(rule);
}
template <class F>
auto OnUserPet(F rule) {
    return LuaLookup<&FindUserPet>(rule);
}

}
