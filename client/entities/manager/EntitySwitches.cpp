// What the player wants to see of the others, and what is hidden for a while.

#include "client/characters/shadows/ShadowRender.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/kinds/PetEntity.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/entities/modules/MagicWeaponModule.h"
#include "client/world/camera/CameraControl.h"

namespace Ombrin {

using Common::ClientEvent::ClientEventManager;

namespace {

void HideAllHeadInfo() {
    ClientEventManager::Raise(Common::ClientEvent::CE_HideAllHeadInfo);
}

template <class Function>
void EachOtherPlayer(const EntityManager& entities, Function function) {
    entities.ForEach<PlayerEntity>([&](PlayerEntity& player) {
        // Robots are made as PlayerEntity too, so the class alone does not say who is a player.
        if (player.IsPlayer())
            function(player);
    });
}

}

void EntityManager::SetMaxPlayerCount(int count) {
    // The new count is stored before the update, which reads it, and setting the same count again
    // walks through nobody.
    if (std::exchange(m_maxPlayerCount, count) != count)
        ChangePlayerShowState();
}

// The first of the list change, as many as it takes.
void EntityManager::ChangePlayerShowState() {
    // With a limit of 10 and 13 shown, missing is -3 and the first three suitable players become
    // fakes. With 7 shown it is 3, and three fakes become real again.
    int missing = m_maxPlayerCount - m_shown.realPlayers;
    const bool isToFake = missing < 0;
    EachOtherPlayer(*this, [&](PlayerEntity& player) {
        // Passes over those who already are as wanted, and never fakes one who is to stay visible.
        // If too few others are left, more than the limit remain shown.
        if (missing == 0 || player.isUseFake() == isToFake || (isToFake && player.isAlwaysVisibility()))
            return;
        player.OnChangeShowState(isToFake);
        missing += isToFake ? 1 : -1;
    });
}

void EntityManager::ChangePetShow(EEntityType type, bool show) {
    ForEach<PetEntity>([&](PetEntity& pet) {
        // PetEntity covers the pets of others and the user's own, so the type tells them apart.
        // OnChangeShowState takes the opposite of show, hence the negation.
        if (pet.entityType() == type)
            pet.OnChangeShowState(!show);
    });
}

void EntityManager::SetCanShowPet(bool show) {
    if (std::exchange(m_showPet, show) != show)
        ChangePetShow(EEntityType::Pet, show);
}

void EntityManager::SetCanShowUserPet(bool show) {
    if (std::exchange(m_showUserPet, show) != show)
        ChangePetShow(EEntityType::UserPet, show);
}

void EntityManager::SetShowFabao(bool show) {
    if (std::exchange(m_showFabao, show) != show)
        EachOtherPlayer(*this, [&](PlayerEntity& player) { player.magicWeaponModule()->UpdateShown(); });
}

void EntityManager::SetShowUserFabao(bool show) {
    // The exchange comes first, so the setting is kept even when there is no user to update.
    if (std::exchange(m_showUserFabao, show) != show && userEntity())
        userEntity()->magicWeaponModule()->UpdateShown();
}

void EntityManager::SetDisableFashion(bool disable) {
    if (std::exchange(m_disableFashion, disable) != disable)
        EachOtherPlayer(*this, [](PlayerEntity& player) { player.ChangeFashionDisable(); });
}

void EntityManager::SetDisableUserFashion(bool disable) {
    if (std::exchange(m_disableUserFashion, disable) != disable && userEntity())
        userEntity()->ChangeFashionDisable();
}

void EntityManager::SetShowRuntimeShadow(int level) {
    // The level is kept even if there is no shadow renderer now. 0 or less switches the shadow
    // off, 1 is Low and anything higher is Medium.
    m_runtimeShadow = level;
    if (const engine::Ref<ShadowRender> shadow = CameraControl::ShadowOfPlayer()) {
        using enum ShadowRender::ShadowQuality;
        shadow->SetEnabled(level > 0);
        if (level > 0)
            shadow->setShadowQuality(level == 1 ? Low : Medium);
    }
    if (userEntity())
        userEntity()->OnLookChanged();
}

// Whoever is removed meanwhile leaves the others their places.
template <class Function>
void EntityManager::ForEachFromLast(Function function) const {
    // The test comes before the decrement, so an unsigned index ends cleanly: three entries are
    // visited as 2, 1, 0.
    for (std::size_t i = m_entityList.size(); i-- > 0;) {
        // The size is asked again each time, as the function may shorten the list by more than
        // one; indices past the new end are skipped, and so are empty places.
        if (i < m_entityList.size() && m_entityList[i])
            function(*m_entityList[i]);
    }
}

void EntityManager::SetAllEntityShowState(EEntityShowState state) {
    ForEachFromLast([&](BaseEntity& entity) { entity.Show(state); });
    HideAllHeadInfo();
}

void EntityManager::HideEntityExceptByEntityType(EEntityType type) {
    ForEachFromLast([&](BaseEntity& entity) {
        // Those of the given type are left as they are, not shown anew, and entities that are no
        // characters are not touched.
        if (dynamic_cast<CharacterEntity*>(&entity) && entity.entityType() != type)
            entity.Show(EEntityShowState::None);
    });
    HideAllHeadInfo();
}

void EntityManager::PartnerActionShowEnd() {
    ForEachFromLast([](BaseEntity& entity) {
        // Shows characters in full whatever state they had before; no earlier state is remembered.
        if (dynamic_cast<CharacterEntity*>(&entity))
            entity.Show(EEntityShowState::ShowFull);
    });
    HideAllHeadInfo();
}

void EntityManager::ShowUserCompanions(bool show) {
    ForEachFromLast([&](BaseEntity& entity) {
        if (entity.IsUserPet())
            entity.Show(show ? EEntityShowState::ShowFull : EEntityShowState::None);
    });
    if (userEntity())
        userEntity()->magicWeaponModule()->ChangeShowState(show);
}

// Only hides, from the distance itself onwards; whoever comes nearer later is not shown again by
// this.
void EntityManager::DisableEntityByDistance(float distance) {
    const UserEntity* const user = userEntity();
    if (!user)
        return;
    const engine::Vector3 centre = user->position();
    ForEach([&](BaseEntity& entity) {
        if (!entity.IsUser() && Utils::GetDistance(entity.position(), centre) >= distance)
            entity.Show(EEntityShowState::None);
    });
}

void EntityManager::ShowPlayerPet(bool state, const PlayerEntity& player) {
    // A player's pet cannot be shown against the general setting, but hiding it goes through in
    // either case.
    if (state && !m_showPet)
        return;
    ForEach<PetEntity>([&, owner = player.entityID()](PetEntity& pet) {
        if (pet.ownerID() == owner)
            pet.OnChangeShowState(!state);
    });
}

}
