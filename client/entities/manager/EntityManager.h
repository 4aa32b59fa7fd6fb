#pragma once

#include "client/core/base/BaseManager.h"
#include "client/core/base/ClientEventManager.h"
#include "client/entities/kinds/CharacterEntity.h"

namespace Ombrin {

class DropItemEntity;
class NPCEntity;
class PlayerEntity;
class UserEntity;
class UserPetEntity;

// Owns the entities that the client shows, in one list with the player first, and steps them.
//
// Any call may add or remove entities, also from within an entity's own step. So references and pointers that these
// functions give are good for the moment; who wants to remember an entity keeps its id, or a Ref to its life.
class EntityManager : public Singleton<EntityManager> {
public:
    // For an id that is known already, the entity that has it. None when the record is not enough for one.
    BaseEntity* AddEntity(std::int32_t entityId, EEntityType type, const PBProto::PBEntityData& record);
    // Falls from the creature's hands to its place.
    DropItemEntity* CreateDropItemEntity(const PBProto::PBEntityData& record, NPCEntity& dropper, int index);
    void RemoveEntity(std::int32_t entityId);
    void RemoveAllEntityNoUser();
    void RemoveAllEntity();
    void UpdateAllEntities(double time, float deltaTime);

    UserEntity* userEntity() const;
    std::int32_t userEntityID() const { return m_userEntityID; }
    UserPetEntity* userPetEntity() const;
    BaseEntity* GetEntity(std::int32_t entityId) const;
    template <class T>
    T* GetEntity(std::int32_t entityId) const {
        return dynamic_cast<T*>(GetEntity(entityId));
    }
    // Each entity in the order of the list, also those that come meanwhile. Walks on whatever the function does.
    template <class T = BaseEntity, class Function>
    void ForEach(Function&& function) const {
        for (std::size_t i = 0; i < m_entityList.size(); ++i) {
            if (T* const entity = dynamic_cast<T*>(m_entityList[i].get()))
                function(*entity);
        }
    }

    PlayerEntity* GetPlayerEntityByRoleID(std::int32_t roleId) const;
    // The nearest to the player.
    BaseEntity* GetEntityBySheetID(std::int32_t sheetId) const;
    std::vector<PlayerEntity*> GetNearbyPlayerEntities() const;
    // What the player may pick up, the nearest first.
    std::vector<DropItemEntity*> GetDropItemEntityList(engine::Vector3 pos, float radius, bool isFight) const;
    std::vector<std::int32_t> GetAliveEntitiesInRange(std::int32_t entityId, float radius, std::int32_t sheetId) const;
    std::vector<std::int32_t> GetAliveEntitiesInRange(engine::Vector3 pos, float radius) const;
    std::vector<std::int32_t> GetGatherEntityList(const std::vector<std::int32_t>& entityIds) const;
    std::vector<std::int32_t> UpdateUserEntityGatherNearby(float radius, float inradius) const;
    std::int32_t GetNeaybyNpcEntityID() const;
    float GetEntityDistance(std::int32_t sourceId, std::int32_t targetId) const;
    engine::Vector3 GetUserPosition() const;
    bool IsUserEntity(std::int32_t entityId) const;
    bool IsUserOrUserPet(std::int32_t entityId) const;
    bool IsUserTotem(std::int32_t entityId) const;
    bool IsShowDamageText(std::int32_t entityId) const;
    int GetShowDamageTextType(std::int32_t entityId) const;
    int GetRelationType(std::int32_t entityId) const;
    bool IsInBossRange(engine::Vector3 pos) const;

    void RefreshEntityPosition();
    void PauseAllEntityAnimation(bool pause);
    void DisableEntityByDistance(float distance);
    void GodWeaponSwitch(std::int32_t entityId, std::int32_t weaponId);

    // How many are shown as they are, and what of them. EntitySwitches.cpp has these.
    struct Shown {
        int realPlayers = 0, realPets = 0, allPlayers = 0, allPets = 0;
    };
    Shown& shown() { return m_shown; }
    int maxPlayerCount() const { return m_maxPlayerCount; }
    void SetMaxPlayerCount(int count);
    bool canShowPlayer() const { return m_shown.realPlayers < m_maxPlayerCount; }
    bool isOutMaxShowPlayer() const { return m_maxPlayerCount < m_shown.realPlayers; }
    bool canShowPet() const { return m_showPet; }
    void SetCanShowPet(bool show);
    bool canShowUserPet() const { return m_showUserPet; }
    void SetCanShowUserPet(bool show);
    bool showFabao() const { return m_showFabao; }
    void SetShowFabao(bool show);
    bool showUserFabao() const { return m_showUserFabao; }
    void SetShowUserFabao(bool show);
    bool disableFashion() const { return m_disableFashion; }
    void SetDisableFashion(bool disable);
    bool disable_userFashion() const { return m_disableUserFashion; }
    void SetDisableUserFashion(bool disable);
    int showRuntimeShadow() const { return m_runtimeShadow; }
    void SetShowRuntimeShadow(int level);
    bool mountCacheSwtich = false;
    bool fabaoCacheSwtich = false;

    void SetAllEntityShowState(EEntityShowState state);
    void HideEntityExceptByEntityType(EEntityType type);
    void PartnerActionShowEnd();
    void XPShowCloseUsePetAndMagic() { ShowUserCompanions(false); }
    void XPEndShowUsePetAndMagic() { ShowUserCompanions(true); }
    void ShowPlayerPet(bool state, const PlayerEntity& player);
    // Nobody throws one during a cutscene.
    bool showsShadows() const { return m_showsShadows; }
    void ChangeAllShadowShowState(bool active) { m_showsShadows = active; }

    // One drawing for all creatures of a sheet that are drawn in crowds.
    void RenderBatchEntity();

    void ReturnLogin() override;

protected:
    void OnInit() override;

private:
    BaseEntity* List(std::int32_t entityId, std::unique_ptr<BaseEntity> entity);
    // Ends its life, if it is still listed.
    void Drop(const BaseEntity* entity);
    void OnSceneLoaded(const Common::ClientEvent::ClientEvent&) { RefreshEntityPosition(); }
    template <class Wanted>
    BaseEntity* Nearest(Wanted isWanted) const;
    void ChangePlayerShowState();
    void ShowUserCompanions(bool show);
    void ChangePetShow(EEntityType type, bool show);
    template <class Function>
    void ForEachFromLast(Function function) const;

    // The first place is the player's, and empty while there is none.
    std::vector<std::unique_ptr<BaseEntity>> m_entityList;
    std::unordered_map<std::int32_t, BaseEntity*> m_entities;
    std::int32_t m_userEntityID = 0;

    Shown m_shown;
    int m_maxPlayerCount = 30;
    int m_runtimeShadow = 1;
    bool m_showsShadows = true;
    bool m_showPet = true, m_showUserPet = true;
    bool m_showFabao = true, m_showUserFabao = true;
    bool m_disableFashion = false, m_disableUserFashion = false;
};

template <class T = BaseEntity>
T* FindEntity(std::int32_t entityId) {
    return EntityManager::GetInstance().GetEntity<T>(entityId);
}
inline CharacterEntity* FindCharacter(std::int32_t entityId) {
    return FindEntity<CharacterEntity>(entityId);
}
// The player's own character, and his pet.
inline UserEntity* FindUser() {
    return EntityManager::GetInstance().userEntity();
}
inline UserPetEntity* FindUserPet() {
    return EntityManager::GetInstance().userPetEntity();
}

}
