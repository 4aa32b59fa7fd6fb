/*
 * Makes, lists, steps and removes entities. m_entityList owns them and keeps index 0 for the
 * player, while m_entities finds them by id without owning them; List and Drop change the two
 * together. AddEntity and CreateDropItemEntity get an entity from the EntityPoolManager, list it,
 * then fill it from its record, and Drop gives it back to the pool. Listeners and the entities'
 * own code may remove entities on the way, so a Ref is kept across such calls where the entity is
 * needed afterwards.
 */
#include "client/entities/manager/EntityManager.h"

#include "client/characters/graphics/LodGroupExpend.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/drops/DropItemEntity.h"
#include "client/entities/kinds/NPCEntity.h"
#include "client/entities/kinds/PetEntity.h"
#include "client/entities/kinds/PlayerCopies.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityPoolManager.h"
#include "client/entities/manager/EntityVisibilityManager.h"
#include "client/entities/manager/UserPetManager.h"
#include "client/entities/modules/MoveModule.h"

namespace Ombrin {

using Common::ClientEvent::ClientEventManager;
using engine::Vector3;

void EntityManager::OnInit() {
    m_entityList.emplace_back();
    ClientEventManager::GetInstance().RegisterEvent(Common::ClientEvent::CE_SceneLoadFinished,
                                                    engine::Bind<&EntityManager::OnSceneLoaded>(this));
    LodGroupExpend::s_GetUser = engine::Bind<&EntityManager::GetUserPosition>(this);
}

void EntityManager::ReturnLogin() {
    AIControllerManager::StopUserAndUserPetAI(Stop_NewRequest);
}

UserEntity* EntityManager::userEntity() const {
    // The first place may be empty, or hold somebody else after RemoveAllEntity; the cast gives
    // null for both.
    return m_entityList.empty() ? nullptr : dynamic_cast<UserEntity*>(m_entityList.front().get());
}

UserPetEntity* EntityManager::userPetEntity() const {
    return GetEntity<UserPetEntity>(UserPetManager::GetInstance().m_UserPetEntityID);
}

BaseEntity* EntityManager::GetEntity(std::int32_t entityId) const {
    const auto entity = entityId == 0 ? m_entities.end() : m_entities.find(entityId);
    return entity == m_entities.end() ? nullptr : entity->second;
}

BaseEntity* EntityManager::List(std::int32_t entityId, std::unique_ptr<BaseEntity> entity) {
    BaseEntity* const listed = entity.get();
    if (listed->IsUser()) {
        m_userEntityID = entityId;
        if (m_entityList.empty())
            m_entityList.emplace_back();
        // Whoever came first after everybody had gone has had the player's place.
        if (std::unique_ptr<BaseEntity> first = std::exchange(m_entityList.front(), std::move(entity)))
            m_entityList.push_back(std::move(first));
    } else {
        m_entityList.push_back(std::move(entity));
    }
    // The newest entity takes over the id, even if an older one still has it; Drop hands the id
    // back.
    m_entities[entityId] = listed;
    return listed;
}

namespace {

// The player's own pet is a kind of its own.
EEntityType KindOf(const PBProto::PBEntityData& record, EEntityType type, const UserEntity* user) {
    // Without a player there is nobody to compare the owner with, so a pet that comes before him
    // stays a plain Pet.
    const bool isOwn = type == EEntityType::Pet && user && record.has_pet_main_data() &&
                       record.pet_main_data().owner_role_id() == user->roleID();
    return isOwn ? EEntityType::UserPet : type;
}

}

BaseEntity* EntityManager::AddEntity(std::int32_t entityId, EEntityType type, const PBProto::PBEntityData& record) {
    const bool isUser = type == EEntityType::User;
    if (BaseEntity* const known = GetEntity(record.entity_id())) {
        // A record of another kind under the player's id is neither answered with him nor removes
        // him: a second entity is listed beside him with the same id. For the player's own record
        // the known entity goes, and he is made anew.
        if (!isUser && known != userEntity())
            return known;
        if (isUser)
            RemoveEntity(record.entity_id());
    }
    if (isUser && userEntity())
        RemoveEntity(userEntity()->entityID());

    PBProto::PBEntityData data = record;
    type = KindOf(record, type, userEntity());
    data.set_entity_type(static_cast<std::uint32_t>(type));
    std::unique_ptr<BaseEntity> made =
        EntityPoolManager::GetInstance().CreateEntity(type, static_cast<std::int32_t>(data.sheet_id()));
    if (!made)
        return nullptr;
    // Listed before CreateEntity runs, so lookups by id already find it then; a failure therefore
    // has to take it out again.
    BaseEntity* const entity = List(entityId, std::move(made));
    // Becomes empty when the entity's life ends, which the calls below may bring about. The bare
    // pointer would not show it.
    const engine::Ref<BaseEntity> life = entity;
    if (!entity->CreateEntity(std::move(data))) {
        Drop(entity);
        return nullptr;
    }
    if (life && entity->IsDropItem())
        static_cast<DropItemEntity*>(entity)->CreateDrop(entity->position());
    // Whose record is new may look different from now on.
    if (auto* const player = dynamic_cast<PlayerEntity*>(life.Get()); player && player->IsPlayer())
        ClientEventManager::Raise(Common::ClientEvent::CE_Entity_InVersion, {player->roleID()});
    if (!life)
        return nullptr;
    ClientEventManager::RaiseLater(Common::ClientEvent::CE_Entity_AddEntity, {entityId});
    return entity;
}

DropItemEntity* EntityManager::CreateDropItemEntity(const PBProto::PBEntityData& record, NPCEntity& dropper,
                                                    int index) {
    if (!dropper.entityDisplay().isReady())
        return nullptr;
    const std::int32_t id = record.entity_id();
    if (GetEntity<DropItemEntity>(id))
        RemoveEntity(id);
    std::unique_ptr<BaseEntity> made = EntityPoolManager::GetInstance().CreateEntity(
        static_cast<EEntityType>(record.entity_type()), static_cast<std::int32_t>(record.sheet_id()));
    if (!dynamic_cast<DropItemEntity*>(made.get()))
        return nullptr;
    auto* const item = static_cast<DropItemEntity*>(List(id, std::move(made)));

    Vector3 landing(record.pos().x(), record.pos().y(), record.pos().z());
    if (!dropper.isFlying())
        landing.y = Utils::ComputePosHeight(landing);
    // It begins in the hands of who drops it.
    PBProto::PBEntityData data = record;
    const Vector3 hands = dropper.entityDisplay().dropBonePos();
    data.mutable_pos()->set_x(hands.x);
    data.mutable_pos()->set_y(hands.y);
    data.mutable_pos()->set_z(hands.z);
    // The record is asked, not data, which got a position when the hands were written into it. The
    // item is listed by now, so both failures go through Drop.
    if (!record.has_pos() || !item->CreateEntity(std::move(data))) {
        Drop(item);
        return nullptr;
    }
    item->CreateDrop(landing, &dropper, index);
    ClientEventManager::RaiseLater(Common::ClientEvent::CE_Entity_AddEntity, {id});
    return item;
}

void EntityManager::Drop(const BaseEntity* entity) {
    const auto place = std::ranges::find_if(m_entityList, [&](const auto& listed) { return listed.get() == entity; });
    // A null entity would match an empty first place in the search, so it is turned away as well.
    if (!entity || place == m_entityList.end())
        return;
    std::unique_ptr<BaseEntity> dropped = std::move(*place);
    // Index 0 is emptied here and not erased, or the next entity would slide into the player's
    // place.
    if (place != m_entityList.begin())
        m_entityList.erase(place);
    else
        m_userEntityID = 0;
    const auto named = m_entities.find(entity->entityID());
    // Say the player and a later entity both have id 5, and m_entities names the later one. When
    // that one goes, the search finds the player and 5 names him. When the player goes first, the
    // entry does not point to him and stays.
    if (named != m_entities.end() && named->second == entity) {
        // Two may share an id, which names the other one now.
        const auto other = std::ranges::find_if(
            m_entityList, [&](const auto& listed) { return listed && listed->entityID() == entity->entityID(); });
        if (other == m_entityList.end())
            m_entities.erase(named);
        else
            named->second = other->get();
    }
    EntityPoolManager::GetInstance().CacheEntity(std::move(dropped));
}

void EntityManager::RemoveEntity(std::int32_t entityId) {
    // Searched from the end, so of two with one id the one listed later goes first.
    const auto last = std::find_if(m_entityList.rbegin(), m_entityList.rend(),
                                   [&](const auto& entity) { return entity && entity->entityID() == entityId; });
    if (last == m_entityList.rend())
        return;
    ClientEventManager::RaiseLater(Common::ClientEvent::CE_Entity_RemoveEntity, {entityId});
    Drop(last->get());
}

namespace {

// A copy of the player on the stage of a panel, which lets it go by itself.
bool IsOnStage(const BaseEntity* entity) {
    return dynamic_cast<const ShownPlayerEntity*>(entity) != nullptr;
}

}

void EntityManager::RemoveAllEntityNoUser() {
    // With three listed, i is 2, then 1, and the player at 0 is left. Going backwards, erasing an
    // entry shifts only those already visited.
    for (std::size_t i = m_entityList.size(); i-- > 1;) {
        // Whoever hears of one may remove others.
        if (i >= m_entityList.size() || IsOnStage(m_entityList[i].get()))
            continue;
        // A listener may remove this very entity. Then the Ref is empty, and Drop does nothing
        // with null.
        const engine::Ref<BaseEntity> last = m_entityList[i].get();
        ClientEventManager::Raise(Common::ClientEvent::CE_Entity_RemoveEntity, {last->entityID()});
        Drop(last.Get());
    }
}

// The first place goes too, so whoever is listed next, a copy from a stage or a new entity, stands
// at index 0 until a player takes it.
void EntityManager::RemoveAllEntity() {
    std::vector<std::unique_ptr<BaseEntity>> staying;
    while (!m_entityList.empty()) {
        std::unique_ptr<BaseEntity> last = std::move(m_entityList.back());
        m_entityList.pop_back();
        if (IsOnStage(last.get()))
            staying.push_back(std::move(last));
        else
            EntityPoolManager::GetInstance().CacheEntity(std::move(last));
    }
    m_userEntityID = 0;
    m_entities.clear();
    for (std::unique_ptr<BaseEntity>& copy : staying) {
        // Read before the call: the order in which arguments are evaluated is open, and the
        // pointer might be moved away first.
        const std::int32_t id = copy->entityID();
        List(id, std::move(copy));
    }
    ClientEventManager::Raise(Common::ClientEvent::CE_Entity_RemoveAllEntity);
}

void EntityManager::UpdateAllEntities(double time, float deltaTime) {
    EntityVisibilityManager::UpdateEntityInfo();
    // ForEach goes by index up to the current size, so an entity that is added during a step still
    // gets its own step in this round.
    ForEach([&](BaseEntity& entity) { entity.OnUpdate(time, deltaTime); });
    EntityVisibilityManager::UpdateEntityVisible();
}

void EntityManager::RefreshEntityPosition() {
    ForEach<CharacterEntity>([](CharacterEntity& entity) { entity.moveModule().UpdateHeight(); });
    ForEach<DropItemEntity>([](DropItemEntity& item) { item.LieOnGround(); });
}

void EntityManager::PauseAllEntityAnimation(bool pause) {
    ForEach<CharacterEntity>([&](CharacterEntity& entity) {
        if (&entity != m_entityList.front().get())
            entity.PauseAnimation(pause);
    });
}

void EntityManager::GodWeaponSwitch(std::int32_t entityId, std::int32_t weaponId) {
    if (UserEntity* const user = userEntity(); user && IsUserEntity(entityId)) {
        // For the player, the same weapon again ends here and raises no event. Other players are
        // given the weapon without that check, and without the event.
        if (user->GodWeaponId() == weaponId)
            return;
        user->ChangeWeapon(weaponId);
        user->UserWeaponChange();
        ClientEventManager::Raise(Common::ClientEvent::CE_RefreshSkillPuGong);
    } else if (PlayerEntity* const player = GetEntity<PlayerEntity>(entityId)) {
        player->ChangeWeapon(weaponId);
    }
}

}
