/*
 * Runs a dropped item from its appearance to its removal. CreateDrop shows it, either lying at its
 * place or flying there from its current position, and CreateFinish then makes it visible and
 * starts the wait for automatic picking. Each update first asks the server for the item if the
 * player's distance calls for it, then advances the flight under way. StartPick begins the flight
 * to the picker, and PickFinish removes the entity. All this state is held in m_item, which
 * BuildEntity must fill first and Clear resets.
 */
#include "client/entities/drops/DropItemEntity.h"

#include "client/characters/actors/ActorManager.h"
#include "client/config/SheetCfgManager.h"
#include "client/core/utilities/CommonUtilities.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/core/utilities/ObjectCommonUtils.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/drops/PropsMsgHandler.h"
#include "client/entities/kinds/NPCEntity.h"
#include "client/entities/kinds/UserEntity.h"
#include "client/entities/manager/EntityManager.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/platform/media/SoundManager.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Timers.h"
#include "schema/config/dropped_item.pb.h"
#include "schema/config/item.pb.h"

namespace Ombrin {

using namespace Common::Config;
using engine::Clock;
using engine::Timers;
using engine::Vector3;

namespace {

// Text that is no 32-bit integer counts as 0, which the landing sound takes as none.
std::int32_t Number(const std::string& text) {
    return engine::ParseInteger32(text).value_or(0);
}

}

int DropItemEntity::layerMask() const {
    return LayerUtils::NpcLayer;
}

// Fails when the item has no sheet, as nearly everything later reads from it.
bool DropItemEntity::BuildEntity() {
    const PBProto::PBItemEntity& record = pbEntityData()->item_entity();
    m_item.sheet = Common::FindSheet<CfgItemSheet>(record.item_info().tpl_id());
    m_item.canPickFar = !record.see_by_all();
    m_item.lootRight = record.loot_right();
    return m_item.sheet != nullptr;
}

void DropItemEntity::SetPosition(Vector3 pos) {
    BaseEntity::SetPosition(pos);
    if (entityDisplay().isReady())
        entityDisplay().ActorInstance()->GetTransform().SetPosition(pos);
}

void DropItemEntity::CreateDrop(Vector3 popPosition, NPCEntity* dropper, int index) {
    m_item.place = popPosition;
    m_item.dropper = engine::Ref<BaseEntity>(dropper);
    const CfgItemEntityConfig* const config = PropsMsgHandler::ItemEntityConfig();
    if (!config || !m_item.sheet)
        return;
    if (!dropper) {
        Appear();
        LieOnGround();
        // Without a model nothing says that it is loaded.
        if (m_item.sheet->item_client().drop_mesh().empty())
            CreateFinish();
        return;
    }
    // Items drop in waves. With 3 for each wave, index 7 gives wave 2 and waits twice
    // drop_each_time; a count of 0 or less puts all into wave 0, which also avoids dividing by 0.
    const int wave = config->drop_each_num() > 0 ? index / config->drop_each_num() : 0;
    const auto drop = [this](float) {
        Appear();
        PlayDropPerformance();
    };
    if (wave == 0)
        drop(0);
    else
        Timers::After(config->drop_each_time() * static_cast<float>(wave), engine::Bind(this, drop));
}

void DropItemEntity::LieOnGround() {
    // An item in flight is left alone, as Fly sets its position on each update.
    if (m_item.drop || m_item.pickup)
        return;
    // Only ever raises the item: over ground at 3.5, a height of 2 becomes 3.5 while 5 stays.
    m_item.place.y = std::max(m_item.place.y, Utils::ComputePosHeight(m_item.place));
    SetPosition(m_item.place);
}

void DropItemEntity::Appear() {
    CallLuaMethodManager::AddEntityHeadInfo(entityID());
    const std::string& model = m_item.sheet->item_client().drop_mesh();
    const engine::Ref<Common::ActorInstance> actor = Common::ActorManager::GetInstance().GetItemInstance(model);
    if (!actor)
        return;
    actor->m_EntityID = entityID();
    actor->GetObject().SetName(engine::Format("{0}", entityID()));
    entityDisplay().BindInstance(actor);
    // The direction has no height part, so the item is turned but not tilted.
    SetRotation(engine::LookRotation({ExtensionMethods::Random01(), 0, ExtensionMethods::Random01()}));
    actor->SetRotation(rotation());
    actor->GetTransform().SetPosition(m_item.place);
    const auto loaded = [this](bool) {
        const auto& holder = entityDisplay().ActorInstance();
        ObjectCommonUtils::SetObjLayer(engine::Ref<engine::Object>(holder->GetObject()), layerMask(), true);
        // During a drop the landing in Fly calls CreateFinish instead; doing it here would show
        // the model in mid-air.
        if (!m_item.drop)
            CreateFinish();
    };
    actor->AddLoadedCallback(engine::Bind(this, loaded));
}

void DropItemEntity::PlayDropPerformance() {
    const CfgItemEntityConfig& config = *PropsMsgHandler::ItemEntityConfig();
    if (!entityDisplay().isReady())
        return;
    // A scale of 0 hides the model, so only the attached effect is seen flying. CreateFinish sets
    // it back to 1.
    SetLocalScale(Vector3(0));
    AddAttachFx(config.pick_afx_id());
    const float height = engine::Random::Range(config.drop_height_min(), config.drop_height_max());
    m_item.drop.emplace(position(), m_item.place, config.drop_gravity(), height);
    // Fly subtracts this from the time passed to OnUpdate, so both must come from the same clock.
    m_item.flightStart = Clock::Time();
}

void DropItemEntity::CreateFinish() {
    if (!entityDisplay().isReady())
        return;
    SetLocalScale(Vector3(1));
    RemoveAllAttachFx();
    AddAttachFx(Number(m_item.sheet->item_client().drop_fx()));
    CheckUserPick();
}

// Automatic picking is allowed only after pick_wait_time, and the right to the item is tested
// again then. An item that isn't the player's gets no timer; ChangePicker can still allow it
// later.
void DropItemEntity::CheckUserPick() {
    const CfgItemEntityConfig* const config = PropsMsgHandler::ItemEntityConfig();
    m_item.canAutoPick = m_item.canAutoPick && FindUser();
    // It may pass to somebody else meanwhile.
    if (config && FindUser() && IsForUser())
        Timers::After(config->pick_wait_time(),
                      engine::Bind(this, [this](float) { m_item.canAutoPick = IsForUser(); }));
}

// True for an item free to everybody even when there is no player, so AskForIt tests for him
// separately.
bool DropItemEntity::IsForUser() const {
    return m_item.lootRight == 0 || (FindUser() && m_item.lootRight == FindUser()->roleID());
}

void DropItemEntity::OnUpdate(double time, float deltaTime) {
    BaseEntity::OnUpdate(time, deltaTime);
    AskForIt();
    Fly(time);
}

// Between the two distances nothing is asked. With 3 and 10, a distance of 2 asks, 5 doesn't, and
// 12 does only if canPickFar is set.
bool DropItemEntity::IsAskedFor(float distance, const CfgItemEntityConfig& config, bool canPickFar) {
    return distance <= static_cast<float>(config.pick_distance_client()) ||
           (canPickFar && distance >= config.pick_auto_distance());
}

// After a refusal not before the player has been elsewhere.
void DropItemEntity::AskForIt() {
    const CfgItemEntityConfig* const config = PropsMsgHandler::ItemEntityConfig();
    const UserEntity* const user = FindUser();
    const bool isOpen = m_item.pick == Pick::Free || m_item.pick == Pick::Refused;
    if (!m_item.canAutoPick || !isOpen || !config || !user)
        return;
    const Vector3 way = user->position() - position();
    const bool isAskedFor = IsAskedFor(Utils::fastApproxDeltaDistance(way.x, way.z), *config, m_item.canPickFar);
    if (!isAskedFor) {
        m_item.pick = Pick::Free;
    } else if (m_item.pick == Pick::Free) {
        // Marked before sending, so that the following updates don't repeat the request. It stays
        // until the request is refused or the item is taken.
        m_item.pick = Pick::Asked;
        PropsMsgHandler::SendScenePickItemRequest(entityID());
    }
}

void DropItemEntity::OnPickRefused() {
    // An answer that comes when the item is already taken must not open it again.
    if (m_item.pick == Pick::Asked)
        m_item.pick = Pick::Refused;
}

void DropItemEntity::Fly(double time) {
    const float seconds = static_cast<float>(time - m_item.flightStart);
    if (m_item.drop) {
        if (const std::optional<Vector3> next = m_item.drop->At(seconds)) {
            SetPosition(*next);
            return;
        }
        // Ended here so that the landing happens once. The last step sets the exact place,
        // whatever point the flight reached before.
        m_item.drop.reset();
        SetPosition(m_item.place);
        CreateFinish();
        if (const std::int32_t sound = Number(m_item.sheet->item_client().drop_audio()); sound > 0)
            SoundManager::GetInstance().PlaySound(sound, false);
    } else if (m_item.pickup) {
        const engine::Ref<BaseEntity>& picker = m_item.picker;
        // The picker's present position is passed each time, so the item follows him as he moves.
        // If he is gone, the pick finishes at once.
        const auto next = picker ? m_item.pickup->Next(position(), picker->position(), seconds) : std::nullopt;
        if (next)
            SetPosition(*next);
        else
            PickFinish();
    }
}

// Taken keeps AskForIt from sending anything more. When the flight can't be shown, the item is
// removed immediately.
void DropItemEntity::StartPick(PlayerEntity* picker) {
    m_item.pick = Pick::Taken;
    if (!picker || !PlayPickPerformance(*picker))
        PickFinish();
}

bool DropItemEntity::PlayPickPerformance(const PlayerEntity& picker) {
    const CfgItemEntityConfig* const config = PropsMsgHandler::ItemEntityConfig();
    if (!config || !m_item.sheet || !entityDisplay().isReady())
        return false;
    if (const std::int32_t sound = m_item.sheet->item_client().pick_sound_id(); sound > 0)
        SoundManager::GetInstance().PlaySound(sound, picker.IsUser());
    SetLocalScale(Vector3(0));
    RemoveAllAttachFx();
    AddAttachFx(config->pick_afx_id());
    CallLuaMethodManager::RemoveEntityHeadInfo(entityID());
    // Fly looks at the drop first, so one still under way must end or the pickup would never
    // advance. The new flight starts from wherever the item is.
    m_item.drop.reset();
    m_item.pickup.emplace(position(), picker.position(), config->pick_speed());
    m_item.picker = engine::Ref<BaseEntity>(const_cast<PlayerEntity&>(picker));
    m_item.flightStart = Clock::Time();
    return true;
}

// Removing the entity comes last, and the callers touch nothing of it afterwards. Items of the
// Numerical family, and those without a sheet, skip the flight into the bag.
void DropItemEntity::PickFinish() {
    constexpr int Numerical = 2;
    const std::int32_t id = entityID();
    m_item.pickup.reset();
    if (m_item.sheet && m_item.sheet->item_basics().item_family() != Numerical)
        CallLuaMethodManager::ItemFlyBag(m_item.sheet->id());
    CallLuaMethodManager::RemoveEntity(id);
    EntityManager::GetInstance().RemoveEntity(id);
}

void DropItemEntity::ChangePicker(std::int32_t pickerID) {
    m_item.lootRight = pickerID;
    // Takes effect at once, without the wait in CheckUserPick.
    m_item.canAutoPick = IsForUser();
}

// An item that was asked for or refused doesn't count, nor one the player has already been sent
// to.
bool DropItemEntity::IsUserCanPick() const {
    return IsForUser() && m_item.pick == Pick::Free && !m_item.isWalkedTo;
}

bool DropItemEntity::IsPickupInFight() const {
    return !m_item.sheet || !m_item.sheet->has_item_basics() || !m_item.sheet->item_basics().pickup_infight();
}

void DropItemEntity::TryMove2PickUp() {
    AIController* const controller = FindUser() ? FindUser()->aiController() : nullptr;
    if (!controller)
        return;
    const CfgItemEntityConfig* const config = PropsMsgHandler::ItemEntityConfig();
    constexpr float UsualRange = 0.1f;
    constexpr double CountsAfter = 1;
    // A place of zero is taken as not set, and the item's own position is used.
    const Vector3 place = engine::AreEqual(m_item.place, Vector3(0)) ? position() : m_item.place;
    controller->DoMoveAction({{}, {}, place}, {.offset = config ? config->pick_arrive_dis() : UsualRange});
    // Set by time, not by arrival, so an item he fails to reach isn't chosen again either.
    Timers::After(CountsAfter, engine::Bind(this, [this](float) { m_item.isWalkedTo = true; }));
}

void DropItemEntity::Clear() {
    // The dropper must be reached before the reset below, which lets go of the reference to it.
    if (m_item.dropper)
        m_item.dropper->RemoveAllAttachFx();
    m_item = {};
    entityDisplay().Dispose();
    BaseEntity::Clear();
}

}
