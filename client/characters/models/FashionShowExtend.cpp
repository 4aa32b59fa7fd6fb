/*
 * Finds out how a piece of fashion looks on a role. The id leads to its sheet row, the occupation
 * picks the model entry there, and the model's row names the mesh and materials. When a link is
 * absent, the methods give a neutral answer instead of failing: null, an empty text, 0 or the last
 * enum value. GetDefaultFashions builds the list that CreateRoleManager uses when it is given
 * none.
 */
#include "client/characters/models/FashionShowExtend.h"

#include "client/characters/graphics/DevicesLevel.h"
#include "client/config/PlayerConfigManager.h"
#include "client/config/SheetCfgManager.h"
#include "schema/codec/Records.h"

namespace Ombrin::Common {

using namespace Config;

EFashionPosType FashionShowExtend::GetFashionViewPos(const Worn& fashion) {
    const CfgFashionBaseInfo* const info = OMBRIN_PRESENT(FindSheet<CfgFashionSheet>(fashion.id()), base_info);
    // The number from the sheet is cast unchecked, so callers must expect values that the enum
    // does not name.
    return info ? static_cast<EFashionPosType>(info->fashion_pos()) : EFashionPosType::EFashionPos_Max;
}

EActorElementType FashionShowExtend::GetActorElementType(const Worn& fashion) {
    // There is no default on purpose of numbers outside the enum: they leave the switch and end up
    // as EActorElement_Count, like EFashionPos_Max.
    switch (GetFashionViewPos(fashion)) {
    case EFashionPosType::EFashionPos_Weapon:
        return EActorElementType::EActorElement_Weapon;
    case EFashionPosType::EFashionPos_Dress:
        return EActorElementType::EActorElement_Body;
    case EFashionPosType::EFashionPos_Max:
        break;
    }
    return EActorElementType::EActorElement_Count;
}

const CfgFashionModelInfo* FashionShowExtend::GetConfFashionModuelInfo(std::int32_t fashionId, std::int32_t occ) {
    const CfgFashionClientInfo* const info = OMBRIN_PRESENT(FindSheet<CfgFashionSheet>(fashionId), client_info);
    // If an occupation is entered twice, the first entry counts.
    return info ? FindFirst(info->model_info(), &CfgFashionModelInfo::occupation, occ) : nullptr;
}

const CfgModelSheet* FashionShowExtend::GetModelInfo(std::int32_t fashionId, std::int32_t occ) {
    const CfgFashionModelInfo* const info = GetConfFashionModuelInfo(fashionId, occ);
    // Without an entry number 0 is looked up, so the model sheet has to leave 0 free for this to
    // mean none.
    return FindSheet<CfgModelSheet>(info ? info->model_id() : 0);
}

std::string FashionShowExtend::GetMeshName(const Worn& fashion, std::int32_t occ, bool use_high) {
    const CfgModelSheet* const model = GetModelInfo(fashion.id(), occ);
    if (!model)
        return {};
    // The mesh in full needs both the caller's wish and a level below Di; at Di itself it is
    // already mesh_mid.
    return use_high && DevicesLevel::level() < EDeviceLevel::Di ? model->mesh() : model->mesh_mid();
}

std::string FashionShowExtend::GetMatName(const Worn& fashion, std::int32_t occ, int mat_type) {
    const CfgModelSheet* const model = GetModelInfo(fashion.id(), occ);
    const CfgModelMatSheet* const material =
        model ? FindFirst(model->mat_infos(), &CfgModelMatSheet::type, mat_type) : nullptr;
    return material ? material->mat_name() : std::string();
}

std::int32_t FashionShowExtend::GetAttachFxID(const Worn& fashion, std::int32_t occ) {
    const CfgFashionModelInfo* const info = GetConfFashionModuelInfo(fashion.id(), occ);
    return info ? info->attach_fx_id() : 0;
}

std::optional<PBProto::PBFashionShowData> FashionShowExtend::GetPbFashionView(std::int32_t fashionId) {
    // Only base_info is asked for, so a fashion that passes may still have no model for an
    // occupation.
    if (!OMBRIN_PRESENT(FindSheet<CfgFashionSheet>(fashionId), base_info))
        return {};
    Worn worn;
    worn.set_id(fashionId);
    return worn;
}

Fashions FashionShowExtend::GetDefaultFashions() {
    Fashions fashions;
    if (const CfgFashionInfos* const born = PlayerConfigManager::GetInstance().cfgBornFashions()) {
        for (const CfgFashionInfo& fashion : born->fashion()) {
            // Ids without base_info are left out: of three entries with one unknown, two remain.
            // The list can also be empty.
            if (auto worn = GetPbFashionView(fashion.id()))
                *fashions.Add() = std::move(*worn);
        }
    }
    return fashions;
}

}
