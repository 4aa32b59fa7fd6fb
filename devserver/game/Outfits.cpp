#include "devserver/game/Outfits.h"

#include "schema/protocol/fly.pb.h"
#include "schema/protocol/message_ids.pb.h"

using namespace PBProto;

void Outfits::Ride(Line& line, Being& player, std::int32_t mount) {
    if (player.record.mount_id() == mount)
        return;
    player.record.set_mount_id(mount);
    player.record.mutable_role_main_data()->set_mount_id(mount);
    PBMsgSceneEntityMountUpdateNotify notice;
    notice.set_entity_id(player.Id());
    notice.set_mount_id(mount);
    line.Tell(MSGID_SCEEN_ENTITY_MOUNT_UPDATE_NOTIFY, notice);
}

void Outfits::Wear(Line& line, Being& player, std::int32_t wings) {
    player.record.mutable_role_main_data()->set_wing_id(wings);
    PBMsgSceneWingChangeNotify notice;
    notice.set_entity_id(player.Id());
    notice.set_wing_id(wings);
    line.Tell(MSGID_SCENE_WING_CHANGE_NOTIFY, notice);
}

void Outfits::Lead(Line& line, Being& player, std::int32_t pet) {
    line.ForEach([&](const Being& being) {
        if (being.Kind() == BeingKind::Pet && being.record.owner_id() == player.Id())
            line.Remove(being.Id());
    });
    player.record.mutable_role_main_data()->set_pet_id(pet);
    if (pet == 0)
        return;
    Being companion;
    companion.record.set_entity_id(line.NewId());
    companion.record.set_entity_type(static_cast<std::uint32_t>(BeingKind::Pet));
    companion.record.set_owner_id(player.Id());
    companion.record.mutable_pet_main_data()->set_pet_sheet_id(pet);
    companion.record.mutable_pet_main_data()->set_owner_role_id(player.record.role_main_data().role_id());
    companion.Place() = MovedBy(player.Place(), player.record.angle(), -1);
    line.Add(std::move(companion));
}

void Outfits::Fly(Line& line, Being& player, int state) {
    player.record.set_fly_state(state);
    PBMsgFlyChangeStateNotify notice;
    notice.set_entity_id(player.Id());
    notice.set_fly_state(state);
    line.Tell(MSGID_FLY_CHANGE_STATE_NOTIFY, notice, player.Id());
}
