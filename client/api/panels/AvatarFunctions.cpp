/*
 * Binds script names to the calls that put figures into a panel's avatar picture, add things
 * beside them and set how they move. Nearly all the work is handed on to the avatar; what is done
 * here is reading occupations, switching the avatar's object on and guarding against figures that
 * are not there. A script shows a figure first, because the animation rows act on the instances
 * the avatar holds at that moment and skip those that are absent. Rows with a loaded argument pass
 * it on to the avatar with the request.
 */
#include "client/api/panels/PanelFunctions.h"
#include "client/config/PlayerConfigManager.h"
#include "client/ui/game/avatars/OmbrinUIAvatar.h"
#include "engine/base/Text.h"
#include "schema/protocol/common.pb.h"

// Figures in the pictures of a panel.
namespace Ombrin {

namespace {

using Avatar = OmbrinUIAvatar;
using Loaded = Avatar::OnLoadActorComplete;

// By its name or its number. Anything else is the calling script's error.
std::int32_t OccupationOf(const std::string& text) {
    // Names are tried first. A text such as "3" can't be the name of an enum value, so it falls
    // through to the number and gives 3. The number is not checked against the enum, while a text
    // that is neither throws.
    PBProto::EOccupationType occupation;
    if (PBProto::EOccupationType_Parse(text, &occupation))
        return occupation;
    const auto number = engine::ParseInteger32(text);
    if (!number)
        throw std::invalid_argument(text + " is no occupation");
    return *number;
}

void SwitchOn(Avatar& avatar) {
    // Some of the Show rows call this before they ask for a figure; the others leave the object's
    // active state as it is.
    if (!avatar.GetObject().IsActive())
        avatar.GetObject().SetActive(true);
}

constexpr auto ShowPlayerAvatar = [](Avatar& avatar, int weapon, int dress, int godWeapon,
                                     const std::string& occupation, int style) {
    // Read before anything is changed, so that a bad occupation throws while the avatar is still
    // untouched.
    const std::int32_t occ = OccupationOf(occupation);
    SwitchOn(avatar);
    avatar.ShowPlayerAvatar(weapon, dress, godWeapon, occ);
    // The default animation depends on the style and the god weapon. It is played only if the
    // instance exists right after the call above; nothing here tries again later.
    if (avatar.actorInstance())
        avatar.actorInstance()->PlayAnimation(
            Common::PlayerConfigManager::GetInstance().GetPlayerUISceneDefaultAnim(style, godWeapon));
};

// Moves one of the figures by a table of animations; 0 is none.
void Animate(const ModelPlace::Figure& figure, int animations) {
    // Numbers below 0 are ignored just like 0, and so is a figure that is absent, so callers
    // needn't check either.
    if (figure && animations > 0)
        figure->InitSimpleAniFsm(animations);
}

}

PanelRows AvatarFunctions() {
    return {
        // Players.
        {"ShowUserAvatar",
         OfPanel([](Avatar& avatar, Loaded loaded) {
             SwitchOn(avatar);
             avatar.ShowAvatarByUser(loaded);
         }),
         {nullptr}},
        {"ShowFashionAvatar", OfPanel([](Avatar& avatar, int weapon, int dress, int avatarId, int godWeapon) {
             SwitchOn(avatar);
             // Scripts give the god weapon last, but the avatar takes it first: a script's 1, 2,
             // 3, 4 arrives as 4, 1, 2, 3.
             avatar.ShowFashionAvatar(godWeapon, weapon, dress, avatarId);
         })},
        {"ShowPlayerAvatar", OfPanel(ShowPlayerAvatar)},
        {"ShowPlayerAvatarEx", OfPanel([](Avatar& avatar, const std::string& occupation, int godWeapon, int fashion,
                                          int wings, Loaded loaded) {
             // The occupation is resolved while the arguments are built, so a bad one throws
             // before the avatar is called. The object is not switched on here.
             avatar.ShowPlayerAvatarEx(OccupationOf(occupation), godWeapon, fashion, wings, loaded);
         })},
        {"ShowPlayerMountAvatar",
         OfPanel([](Avatar& avatar, int occ, int godWeapon, int fashion, int mount, Loaded loaded) {
             // The occupation comes as a plain number here, so names are not accepted as they are
             // in ShowPlayerAvatarEx.
             avatar.ShowPlayerMountAvatar(occ, godWeapon, fashion, mount, loaded);
         })},
        {"ShowUserAvatarWithWeaponId",
         OfPanel([](Avatar& avatar, int weapon) { avatar.ShowUserAvatarWithWeaponId(weapon); })},
        {"ShowShenbingAvatarEx", OfPanel([](Avatar& avatar, int weapon, int occ, Loaded loaded) {
             avatar.ShowShenbingAvatarEx(weapon, occ, loaded);
         })},
        {"ShowGodWeaponAvatarById", OfPanel([](Avatar&, int, int) {})},

        // Creatures, and what belongs to players.
        {"ShowAvatarByNpcId",
         OfPanel([](Avatar& avatar, int npc, LuaSwitch hasEffects, Loaded loaded) {
             SwitchOn(avatar);
             // The second argument is a bool here, whereas ShowFxAvatar gives the method of the
             // same name an integer. Keep both conversions explicit, as the type tells the two
             // calls apart.
             avatar.ShowAvatarByNpcID(npc, bool(hasEffects), loaded);
         }),
         {nullptr}},
        {"ShowFxAvatar", OfPanel([](Avatar& avatar, int npc, int effects) {
             SwitchOn(avatar);
             avatar.ShowAvatarByNpcID(npc, std::int32_t(effects));
         })},
        {"ShowWingAvatar", OfPanel([](Avatar& avatar, int wings) {
             SwitchOn(avatar);
             // The same avatar call as in the ShowWingAvatarEx row, but without a callback and
             // with the object switched on first.
             avatar.ShowWingAvatarEx(wings);
         })},
        {"ShowMagicWeaponAvatar", OfPanel([](Avatar& avatar, int id) { avatar.ShowFabaoAvatarEx(id); })},
        {"ShowMountAvatar", OfPanel([](Avatar& avatar, int id) { avatar.ShowAvatarByMountID(id); })},
        {"ShowPetAvatar", OfPanel([](Avatar& avatar, int id) { avatar.ShowPetAvatarEx(id); })},
        {"ShowMountAvatarEx",
         OfPanel([](Avatar& avatar, int id, Loaded loaded) { avatar.ShowMountAvatarEx(id, loaded); })},
        {"ShowPetAvatarEx", OfPanel([](Avatar& avatar, int id, Loaded loaded) { avatar.ShowPetAvatarEx(id, loaded); })},
        {"ShowFabaoAvatarEx",
         OfPanel([](Avatar& avatar, int id, Loaded loaded) { avatar.ShowFabaoAvatarEx(id, loaded); })},
        {"ShowWingAvatarEx",
         OfPanel([](Avatar& avatar, int id, Loaded loaded) { avatar.ShowWingAvatarEx(id, loaded); })},

        // Beside the figure.
        {"AddFabaoAvatar", OfPanel([](Avatar& avatar, int id, Loaded loaded) { avatar.AddFabaoAvatar(id, loaded); })},
        {"AddWingAvatar", OfPanel([](Avatar& avatar, int id, Loaded loaded) { avatar.AddWingAvatar(id, loaded); })},
        {"RemoveAvatarExtraInstance", OfPanel([](Avatar& avatar) { avatar.RemoveExtraInstance(); })},
        {"AddAvatarAfxID", OfPanel([](Avatar& avatar, int effects) { avatar.AddAfxID(effects); })},

        // How it is seen, and what it does.
        {"SetAvatarProperty", OfPanel([](Avatar& avatar, int id) { avatar.SetAvatarProperty(id); })},
        {"SetCameraType", OfPanel([](Avatar& avatar, const std::string& type) { avatar.SetCameraType(type); })},
        {"SetAvatarRotate", OfPanel([](Avatar& avatar, bool canRotate) { avatar.SetRotate(canRotate); })},
        {"SetAvatarAniFsm", OfPanel([](Avatar& avatar, int animations, int ofWings) {
             // The two numbers work independently: with 12 and 0 the figure gets table 12 and the
             // wings go on as they were.
             Animate(avatar.actorInstance(), animations);
             Animate(avatar.Wings(), ofWings);
         })},
        {"SetMountAvatarAniFsm", OfPanel([](Avatar& avatar, int animations) { Animate(avatar.Mount(), animations); })},
        {"SetFabaoAvatarAniFsm",
         OfPanel([](Avatar& avatar, int animations) { Animate(avatar.MagicWeapon(), animations); })},
        {"ShowAvatarAin", OfPanel([](Avatar& avatar, int animations) { Animate(avatar.actorInstance(), animations); })},
        {"ClearSimpleAniFsm", OfPanel([](Avatar& avatar) {
             // The instance may be absent, for instance when nothing has been shown yet; there is
             // nothing to clear then.
             if (avatar.actorInstance())
                 avatar.actorInstance()->ClearSimpleAniFsm();
         })},
        {"ShowAvatarDongbuAnim", OfPanel([](Avatar& avatar, int animations, const std::string& recording) {
             // Animate can't serve here because the recording must go along, so its two checks are
             // repeated.
             if (avatar.actorInstance() && animations > 0)
                 avatar.actorInstance()->InitDongbuSimpleAniFsm(animations, recording);
         })},
    };
}

}
