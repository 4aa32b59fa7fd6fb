/*
 * Changes what a being rides, wears and leads, keeps it in the record and tells the clients. A
 * passenger is tied to his driver by the driver field, a pet to its master by owner_id; neither
 * driver nor master knows of them, so they are found by going through the line. Pass has to be
 * called again and again, as it moves passengers along and fetches pets left behind.
 */
#include "devserver/game/Outfits.h"

#include <cmath>

#include "devserver/game/Growth.h"
#include "schema/protocol/fashion.pb.h"
#include "schema/protocol/fly.pb.h"
#include "schema/protocol/message_ids.pb.h"
#include "schema/protocol/property.pb.h"

using namespace PBProto;

namespace {

// In clients nobody moves without a speed.
void TellPace(const Being& player, std::int32_t whose, float pace) {
    // Speeds travel as whole thousandths: a pace of 9 is sent as 9000. Just this player is told,
    // though whose may be his pet.
    PBMsgSceneEntityPropertyUpdateNotify notice;
    notice.set_entity_id(whose);
    PBEntityPropInfo& number = *notice.add_prop_info();
    number.set_prop_type(EProperty_MoveSpeed);
    number.set_prop_value(std::lround(pace * 1000));
    Line::TellOne(player, MSGID_SCEEN_ENTITY_PROPERTY_UPDATE_NOTIFY, notice);
}

// The mount is passed in, since a passenger is shown on his driver's mount while his own mount_id
// stays 0. Driver and seat are read from the record, which must be up to date before.
void TellMount(const Line& line, const Being& player, std::int32_t mount) {
    PBMsgSceneEntityMountUpdateNotify notice;
    notice.set_entity_id(player.Id());
    notice.set_mount_id(mount);
    notice.set_driver_role_id(player.record.driver_role_id());
    notice.set_seat_id(player.record.seat_id());
    line.Tell(MSGID_SCEEN_ENTITY_MOUNT_UPDATE_NOTIFY, notice);
}

bool HasPassenger(Line& line, const Being& driver) {
    bool hasOne = false;
    line.ForEach([&](const Being& being) { hasOne |= being.driver == driver.Id(); });
    return hasOne;
}

// Without a driver he gets off.
void Sit(const Line& line, Being& player, const Being* driver) {
    constexpr int SecondSeat = 1;
    player.driver = driver ? driver->Id() : 0;
    player.record.set_driver_role_id(driver ? driver->record.role_main_data().role_id() : 0);
    player.record.set_seat_id(driver ? SecondSeat : 0);
    TellMount(line, player, driver ? driver->record.mount_id() : 0);
}

// Beside the driver.
void GetOff(Line& line, Being& player) {
    Sit(line, player, nullptr);
    line.Bring(player, line.FreePlace(player.Place(), player.Id()));
}

void Fetch(Line& line, Being& pet) {
    constexpr float Near = 6;
    constexpr double Patience = 2;
    const Being* const master = line.Find(pet.record.owner_id());
    // followed is the last time all was well: the pet near or on the move, or its master gone or
    // flying. If that was at 10, the pet is brought once the time is past 12.
    if (!master || master->record.fly_state() != EFlyState_Normal || pet.record.speed() > 0 ||
        Distance(pet.Place(), master->Place()) < Near)
        pet.followed = line.Now();
    else if (line.Now() - pet.followed > Patience)
        line.Bring(pet, line.FreePlace(master->Place(), pet.Id()));
}

void TellFlight(const Being& player) {
    PBMsgFlyInitNotify notice;
    notice.mutable_fly_data()->set_is_open(player.record.role_main_data().wing_id() != 0);
    Line::TellOne(player, MSGID_FLY_INIT_NOTIFY, notice);
}

}

// Getting off comes first, whatever mount is asked for, so nobody rides and sits behind another at
// once.
void Outfits::Ride(Line& line, Being& player, std::int32_t mount) {
    if (player.driver != 0)
        GetOff(line, player);
    // Asking for the mount he has sends no notice, so this may be called on each step. In flight
    // he can't mount, but 0 still gets him off.
    if (player.record.mount_id() == mount || (mount != 0 && player.record.fly_state() != EFlyState_Normal))
        return;
    player.record.set_mount_id(mount);
    player.record.mutable_role_main_data()->set_mount_id(mount);
    TellMount(line, player, mount);
}

void Outfits::RideAlong(Line& line, Being& player, std::int32_t id) {
    constexpr float Reach = 6;
    constexpr double LongestRide = 60;
    Being* const other = line.Find(id);
    if (!other || other->Kind() != BeingKind::Player || Distance(player.Place(), other->Place()) > Reach)
        return;
    // Who has the mount is the driver, whoever asked. The test below thereby turns down two
    // riders, two on foot and someone naming himself; and another client's player can't be pulled
    // up, just a visitor.
    const bool rides = player.record.mount_id() != 0;
    const bool isVisitor = !other->guest;
    Being &driver = rides ? player : *other, &passenger = rides ? *other : player;
    if (driver.record.mount_id() == 0 || passenger.record.mount_id() != 0 || passenger.driver != 0 ||
        HasPassenger(line, driver) || (rides && !isVisitor))
        return;
    Sit(line, passenger, &driver);
    // Pass reads this for visitors alone: taken along at 100, one gets off after 160. As the time
    // is then past, he leaves the line when he next reaches his goal.
    passenger.errand.leaves = line.Now() + LongestRide;
}

void Outfits::Pass(Line& line, Being& player) {
    if (player.Kind() == BeingKind::Pet)
        Fetch(line, player);
    if (player.driver == 0) {
        // Who falls, falls off his mount.
        if (player.record.mount_id() != 0 && !player.IsAlive())
            Ride(line, player, 0);
        return;
    }
    const Being* const driver = line.Find(player.driver);
    const bool isTired = !player.guest && line.Now() > player.errand.leaves;
    // The place is copied without a notice, as Sit has told the clients whom he sits behind. Once
    // one of these conditions fails, the ride ends.
    if (driver && driver->record.mount_id() != 0 && player.IsAlive() && !isTired)
        player.Place() = driver->Place();
    else
        GetOff(line, player);
}

void Outfits::Wear(Line& line, Being& player, std::int32_t wings) {
    player.record.mutable_role_main_data()->set_wing_id(wings);
    PBMsgSceneWingChangeNotify notice;
    notice.set_entity_id(player.Id());
    notice.set_wing_id(wings);
    line.Tell(MSGID_SCENE_WING_CHANGE_NOTIFY, notice);
    // Must follow set_wing_id, from which it tells whether flying is open.
    TellFlight(player);
}

void Outfits::Dress(Line& line, Being& player, std::int32_t clothes) {
    PBMsgFashionSwitchNotify notice;
    notice.set_entity_id(player.Id());
    notice.mutable_fashion_show()->add_show_data()->set_id(clothes);
    *player.record.mutable_fashion_view() = notice.fashion_show();
    line.Tell(MSGID_FASHION_SWITCH_NOTIFY, notice, player.Id());
}

void Outfits::Arm(Line& line, Being& player, std::int32_t weapon) {
    player.record.mutable_role_main_data()->set_shenbing_id(weapon);
    // No notice names a weapon: the others see him anew.
    PBMsgSceneEntityOutEyeshotNotify before;
    // Out has to go before in: the other way round the last they heard would be that he is gone.
    before.add_entity_id(player.Id());
    line.Tell(MSGID_SCENE_ENTITY_OUT_EYESHOT_NOTIFY, before, player.Id());
    PBMsgSceneEntityInEyeshotNotify now;
    *now.add_entity_list() = line.RecordOf(player);
    line.Tell(MSGID_SCENE_ENTITY_IN_EYESHOT_NOTIFY, now, player.Id());
}

void Outfits::Portray(Line& line, Being& player, std::int32_t portrait) {
    player.record.mutable_role_main_data()->set_portrait_id(portrait == 0 ? "" : std::to_string(portrait));
    PBMsgScenePlayerDataNotify notice;
    notice.set_entity_id(player.Id());
    *notice.mutable_main_data() = player.record.role_main_data();
    line.Tell(MSGID_SCENE_PLAYERDATA_NOTIFY, notice);
}

void Outfits::Hold(Line& line, Being& player, std::int32_t magicWeapon) {
    player.record.mutable_role_main_data()->set_fabao_id(magicWeapon);
    PBMsgSceneFabaoChangeNotify notice;
    notice.set_entity_id(player.Id());
    notice.set_fabao_id(magicWeapon);
    line.Tell(MSGID_SCENE_FABAO_CHANGE_NOTIFY, notice);
}

void Outfits::Lead(Line& line, Being& player, std::int32_t pet) {
    line.ForEach([&](const Being& being) {
        if (being.Kind() == BeingKind::Pet && being.record.owner_id() == player.Id())
            line.Remove(being.Id());
    });
    // Set before the return, so that 0 is kept as well and TellAll doesn't bring the old pet back.
    player.record.mutable_role_main_data()->set_pet_id(pet);
    if (pet == 0)
        return;
    Being companion;
    companion.record.set_entity_id(line.NewId());
    companion.record.set_entity_type(static_cast<std::uint32_t>(BeingKind::Pet));
    companion.record.set_owner_id(player.Id());
    companion.record.mutable_pet_main_data()->set_pet_sheet_id(pet);
    companion.record.mutable_pet_main_data()->set_owner_role_id(player.record.role_main_data().role_id());
    // A distance of -1 puts it a little behind him, against the way he faces.
    companion.Place() = MovedBy(player.Place(), player.record.angle(), -1);
    TellPace(player, line.Add(std::move(companion)).Id(), Growth::PetsPace);
}

void Outfits::TellAll(Line& line, Being& player) {
    TellPace(player, player.Id(), Growth::PlayersPace);
    TellFlight(player);
    Lead(line, player, player.record.role_main_data().pet_id());
}

void Outfits::Fly(Line& line, Being& player, int state) {
    // Just the step from the ground into flight counts: it takes him off his mount, keeps the
    // place he left, and has the notice sent to him too, as an except of 0 leaves out nobody.
    const bool takesOff = player.record.fly_state() == EFlyState_Normal && state == EFlyState_Fly;
    if (takesOff) {
        Ride(line, player, 0); // Deer stay on the ground.
        player.takeOff = player.Place();
    }
    player.record.set_fly_state(state);
    PBMsgFlyChangeStateNotify notice;
    notice.set_entity_id(player.Id());
    notice.set_fly_state(state);
    // He waits to be told that he may fly. All else he has done already.
    line.Tell(MSGID_FLY_CHANGE_STATE_NOTIFY, notice, takesOff ? 0 : player.Id());
}
