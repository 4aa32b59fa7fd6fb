#include "client/entities/base/PlayerResCheck.h"

#include "client/characters/models/FashionShowExtend.h"
#include "client/characters/models/ShenbingAttachManager.h"
#include "client/resources/partial/MiniClientManager.h"
#include "client/resources/partial/MiniClientResManager.h"

namespace Ombrin {

using namespace Common;
using enum EActorElementType;

namespace {

bool IsOnDevice(const std::string& name, EBundleType kind, std::vector<std::string>& missing) {
    return MiniClientManager::GetInstance().CheckResAndNeedsByName(name, kind, missing);
}

// A model without this part has nothing to look for, so it counts as present and gets no default.
bool HasMesh(const CharacterResInfo& model, EActorElementType part, std::vector<std::string>& missing) {
    const ActorElementInfo* const element = model.GetActorElementInfo(part);
    return !element || IsOnDevice(element->m_MeshName, EBundleType::EBundle_CharacterMesh, missing);
}

void WearDefaults(CharacterData& data, std::int32_t occ, bool isHigh) {
    for (const PBProto::PBFashionShowData& fashion : MiniClientResManager::GetInstance().GetDefaultFashions()) {
        const EActorElementType part = FashionShowExtend::GetActorElementType(fashion);
        // CheckPlayerRes decides on the weapon by itself, so it stays as it is when just body or
        // hair is absent.
        if (part == EActorElement_Weapon)
            continue;
        data.m_CharacterResInfo->ChangeActorElementInfo(part, FashionShowExtend::GetMeshName(fashion, occ, isHigh));
        if (const std::int32_t effects = FashionShowExtend::GetAttachFxID(fashion, occ); effects > 0)
            data.m_AttachFxIDs.push_back(effects);
    }
}

}

void PlayerResCheck::CheckPlayerRes(CharacterData& data, Paths& missing, std::int32_t occ, std::int32_t weaponOccu,
                                    bool use_high) {
    CharacterResInfo& model = *data.m_CharacterResInfo;
    // Both are asked before the decision, so the hair is looked up even without a body.
    const bool hasBody = HasMesh(model, EActorElement_Body, missing);
    const bool hasHair = HasMesh(model, EActorElement_Hair, missing);
    if (!hasBody || !hasHair)
        WearDefaults(data, occ, use_high);
    if (HasMesh(model, EActorElement_Weapon, missing))
        return;
    const Config::CfgShenbing* const usual = MiniClientResManager::GetInstance().GetDefaultWeapon(weaponOccu);
    if (usual && !ShenbingAttachManager::IsWeaponAttachModel(usual->occu()))
        model.ChangeActorElementInfo(EActorElement_Weapon, ShenbingAttachManager::GetUnAttachPrefabName(usual, false));
}

const Config::CfgShenbing* PlayerResCheck::CheckAttachWeaponRes(bool isReplaceRes, const Config::CfgShenbing& weapon,
                                                                Paths& missing) {
    bool isThere = true;
    for (const bool isXp : {false, true}) {
        // `&=` doesn't stop at the first absent piece, so the pieces after it are looked up too.
        for (const WeaponShowData& piece : ShenbingAttachManager::GetWeaponData(&weapon, isXp))
            isThere &= IsOnDevice(piece.elementData.m_ActorElementPrefab, EBundleType::EBundle_ItemPrefab, missing);
    }
    const Config::CfgShenbing* const usual =
        isThere || !isReplaceRes ? nullptr : MiniClientResManager::GetInstance().GetDefaultWeapon(weapon.occu());
    // Not null: without a replacement the caller gets the address of its own `weapon`, which must
    // outlive the use of the pointer.
    return usual ? usual : &weapon;
}

}
