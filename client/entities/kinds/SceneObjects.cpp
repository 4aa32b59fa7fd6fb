/*
 * Builds scene things that react when something enters or leaves their trigger, and reports both
 * to Lua by entity id. TriggerEntity::BuildEntity runs the shared steps and asks the subclass for
 * the layer and the trigger's shape; BuildEntityEnd then starts the static effect that the
 * subclass names. An operable thing may also die on entry, and a flag keeps that to once until
 * Clear.
 */
#include "client/entities/kinds/SceneObjects.h"

#include "client/core/utilities/LayerUtils.h"
#include "client/core/utilities/Utils.h"
#include "client/entities/kinds/CreatureBody.h"
#include "client/entities/manager/EntityVisibilityManager.h"
#include "client/entities/modules/MoveModule.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "schema/config/creature.pb.h"

namespace Ombrin {

using Common::Config::CfgCreatureArtSheet;

namespace {

void SetBox(Common::ActorInstance& body, const CfgCreatureArtSheet& art) {
    body.SetBoxCollider(Utils::Str2Vec3(art.control_info().center()), Utils::Str2Vec3(art.control_info().size()));
}

}

bool TriggerEntity::BuildEntity() {
    CharacterEntity::BuildEntity();
    const CfgCreatureArtSheet* const art = cfgCreatureArtSheet();
    if (!art)
        return false;
    // Has to come before the body is requested, since isUseFake() is one of the arguments of that
    // request.
    SetUseFake(EntityVisibilityManager::IsUseFake(*this));
    const auto body = Common::ActorManager::GetInstance().GetSimpleCharacterInstance(
        CreatureBody::ModelOf(*art), engine::AnimatorCulling::StopUnseen, isUseFake());
    entityDisplay().BindInstance(body);
    if (!body)
        return false;
    SetTrigger(*body, *art);
    ShowBodyAs(*body, bodyLayer(*art), art->scale());
    body->onTriggerEnter.Add(engine::Bind<&TriggerEntity::OnTriggerEnter>(this));
    body->onTriggerExit.Add(engine::Bind<&TriggerEntity::OnTriggerExit>(this));
    return true;
}

bool TriggerEntity::BuildEntityEnd() {
    m_moveModule->OnStand();
    // Without client info the thing still stands, but no static effect starts and the result is
    // false.
    if (!cfgCreatureSheet() || !cfgCreatureSheet()->has_client_info())
        return false;
    PlayStaticFx(staticFxType());
    return true;
}

void TriggerEntity::OnTriggerEnter() {
    CallLuaMethodManager::OnEntityTriggerEnter(entityID());
}

void TriggerEntity::OnTriggerExit() {
    CallLuaMethodManager::OnEntityTriggerExit(entityID());
}

int OperationEntity::layerMask() const {
    return LayerUtils::NpcLayer;
}

int OperationEntity::bodyLayer(const CfgCreatureArtSheet& art) const {
    // A negative layer means that the art chooses none: -1 gives OperationNpcLayer, while 0 is
    // kept as layer 0.
    return art.layer() < 0 ? int(LayerUtils::OperationNpcLayer) : art.layer();
}

bool OperationEntity::BuildEntity() {
    if (!TriggerEntity::BuildEntity())
        return false;
    SetFlyStatus(static_cast<EFlyStateType>(pbEntityData()->fly_state()), {.markServer = false});
    return true;
}

void OperationEntity::SetTrigger(Common::ActorInstance& body, const CfgCreatureArtSheet& art) {
    // Only a type above 0 gets a box of its own; for 0 or less the controller's bound is switched
    // off.
    if (art.control_info().type() > 0)
        SetBox(body, art);
    else
        body.DisableControllerBound();
}

void OperationEntity::OnTriggerEnter() {
    // Taken before the scripts run, so that the test after the call can tell whether this entity
    // still exists before its members are read.
    const engine::Ref<BaseEntity> life = this;
    TriggerEntity::OnTriggerEnter();
    // The scripts may have taken it away.
    if (!life || !cfgCreatureSheet() || !cfgCreatureSheet()->client_info().trigger_dead())
        return;
    RemoveStaticFx();
    OnDeath(true);
}

void OperationEntity::OnDeath(bool showDeadImmediately) {
    // The flag is set before the base call, so a second call does nothing, even one made from
    // within the first.
    if (!std::exchange(m_dead, true))
        TriggerEntity::OnDeath(showDeadImmediately);
}

void OperationEntity::Clear() {
    TriggerEntity::Clear();
    // Lets the same object die again in its next life.
    m_dead = false;
}

int TeleportEntity::layerMask() const {
    return LayerUtils::TeleportLayer;
}

void TeleportEntity::SetTrigger(Common::ActorInstance& body, const CfgCreatureArtSheet& art) {
    if (art.has_control_info())
        SetBox(body, art);
}

}
