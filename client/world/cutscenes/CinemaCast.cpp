/*
 * Puts players into a cutscene and finds the clips and voices that fit them. PlayCinemaNotice
 * hands ReplacePlayers to PlayCutscene as its start handler, so the figures are exchanged once the
 * cutscene is loaded and before its dependent resources are. The clip and voice lookups go through
 * the configuration by style and fall back to the given name.
 */
#include "client/characters/models/PlayerInstanceUtils.h"
#include "client/config/SheetCfgManager.h"
#include "client/config/XmlCfgManager.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/world/base/EntitiesForWorld.h"
#include "client/world/cutscenes/CinemaManager.h"
#include "schema/codec/Records.h"
#include "schema/config/animation.pb.h"

// Players in the places of an author's figures: their models, their clips and their voices.
namespace Ombrin::Common {

using namespace Config;

// Goes from style to weapon to clip, and a miss at any level gives back the name that was asked
// for.
std::string CinemaManager::GetPlayerRealAnimRes(int style, int weapon_occu, const std::string& animName) const {
    const auto& roles = Configuration<CfgRoleAnimConfig>("role_anim_config").role_info();
    const auto* const role = FindFirst(roles, &CfgRoleAnimInfo::style, style);
    const auto* const weapon = role ? FindFirst(role->weapon_info(), &CfgWeaponAnimInfo::occu, weapon_occu) : nullptr;
    const auto* const clip = weapon ? FindFirst(weapon->animation(), &CfgAnimInfo::name, animName) : nullptr;
    return clip ? clip->res_name() : animName;
}

std::string CinemaManager::GetPlayerRealVoiceRes(int style, const std::string& voiceName) const {
    const auto& voices = Configuration<CfgCinemaVoiceConfig>("cinema_voice_config").voice_info();
    const auto* const role = FindFirst(voices, &CfgCinemaVoiceInfo::style, style);
    const auto* const voice = role ? FindFirst(role->voice(), &CfgVoiceInfo::name, voiceName) : nullptr;
    return voice ? voice->res_name() : voiceName;
}

void CinemaManager::PlayCinemaVoice(int style, const std::string& voiceName,
                                    const engine::Ref<engine::AudioSource>& source) {
    // The list owns the voice until ClearCutsceneRes empties it.
    if (source)
        m_curPlayVoiceInfoList.push_back(
            std::make_unique<CinemaVoiceInfo>(GetPlayerRealVoiceRes(style, voiceName), source));
}

void CinemaManager::PlayCinemaNotice(std::int32_t id, const std::string& param) {
    // The parameter is captured by value, because the handler runs after this call has returned.
    PlayCutscene(id, engine::Bind(this, [param](const CutsceneInfo& cutscene) { ReplacePlayers(cutscene, param); }));
}

void CinemaManager::ReplacePlayers(const CutsceneInfo& cutscene, const std::string& param) {
    const int count = cutscene.GetReplaceCount();
    int place = 0;
    for (const CinemraReplaceInfo& looks : CallLuaMethodManager::GetCinemraReplaceInfo(param)) {
        if (place == count)
            break;
        const auto model = PlayerInstanceUtils::CreateInstance(looks.m_ShenbingID, looks.m_Occu, looks.m_FashionID,
                                                               {.is_show_weapon = cutscene.IsShowWeapon(place)});
        const auto* const weapon = FindSheet<CfgShenbing>(looks.m_ShenbingID);
        cutscene.ReplaceActor(place++, model, looks.m_Occu, OMBRIN_PRESENT(weapon, client) ? weapon->occu() : 0);
    }
    const std::vector<std::int32_t> roles = CallLuaMethodManager::GetCinemaReplayRoleIDList(param, count);
    // The place goes on from the first list and is also the index into the roles. With three
    // places and one look given, the look fills place 0, and roles 1 and 2 fill the others; role 0
    // is passed over.
    for (; place < count && place < static_cast<int>(roles.size()); ++place) {
        const PlayerCopy copy =
            EntitiesForWorld::Get().CopyOfPlayer(roles[static_cast<std::size_t>(place)], cutscene.IsShowWeapon(place));
        // A role without a figure leaves the author's own in its place.
        if (copy.figure)
            cutscene.ReplaceActor(place, copy.figure, copy.occupation, copy.weaponOccupation);
    }
}

}
