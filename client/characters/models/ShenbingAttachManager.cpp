/*
 * Decides from the configuration whether a weapon hangs on bones as separate models or belongs to
 * the body's mesh. GetAttachInfo finds the entry for a weapon's occupation, and the other
 * questions build on it. Without an entry a weapon counts as built in, has no pieces and is shown
 * on the user.
 */
#include "client/characters/models/ShenbingAttachManager.h"

#include "client/config/XmlCfgManager.h"
#include "schema/codec/Records.h"

namespace Ombrin::Common {

using namespace Config;

namespace {

using Names = google::protobuf::RepeatedPtrField<std::string>;

const Names& ModelsOf(const CfgShenbing* weapon, bool isXp) {
    const CfgShenbingClient* const client = OMBRIN_PRESENT(weapon, client);
    // Static, so that the reference returned for a weapon without a client part stays valid.
    static const Names none;
    return !client ? none : isXp ? client->xp_prefab() : client->prefab();
}

}

const CfgShenbingAttachInfo* ShenbingAttachManager::GetAttachInfo(std::int32_t occu) {
    const auto& kinds = Configuration<CfgShenbingAttachConfig>("shenbing_attach").attach();
    return FindFirst(kinds, &CfgShenbingAttachInfo::occu, occu);
}

bool ShenbingAttachManager::IsWeaponAttachModel(std::int32_t occu) {
    const CfgShenbingAttachInfo* const info = GetAttachInfo(occu);
    return info && info->is_attach();
}

std::int32_t ShenbingAttachManager::GetPlayerOccByWeapon(std::int32_t user_occ, std::int32_t weapon_occ) {
    const CfgShenbingAttachInfo* const info = GetAttachInfo(weapon_occ);
    return info && info->ui_use_default() ? info->default_occ() : user_occ;
}

std::string ShenbingAttachManager::GetUnAttachPrefabName(const CfgShenbing* weapon, bool is_xp) {
    const Names& models = ModelsOf(weapon, is_xp);
    return models.empty() ? std::string() : models[0];
}

std::vector<WeaponShowData> ShenbingAttachManager::GetWeaponData(const CfgShenbing* weapon, bool isXp) {
    const CfgShenbingAttachInfo* const info = weapon ? GetAttachInfo(weapon->occu()) : nullptr;
    if (!info || !info->is_attach())
        return {};
    const auto& bones = isXp ? info->xp() : info->normal();
    const Names& models = ModelsOf(weapon, isXp);
    std::vector<WeaponShowData> pieces;
    // Bones and models are paired by index and the shorter list decides: with 2 bones and 1 model
    // there is 1 piece, on the first bone.
    for (int i = 0; i < std::min(bones.size(), models.size()); ++i)
        pieces.push_back({{models[i]}, bones[i].stickbone(), bones[i].anchors()});
    return pieces;
}

}
