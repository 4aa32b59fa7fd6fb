/*
 * Keeps a model's table of named bones and answers which transform stands for a given type. A
 * single type, chosen by a setting, is made on demand when the table has no bone for it.
 */
#include "client/characters/actors/CharacterBoneInfo.h"

namespace Ombrin {

using engine::Ref;
using engine::Transform;

namespace {

constexpr float HeadHeight = 2;

// In the order of EBoneType, because NameOf uses the type's value as the index: 0 gives "Default"
// and 22 gives "UI_HeadName".
const std::vector<std::string_view> BoneNames = {
    "Default",    "Tou",      "Xiong",       "LeftWeapon",   "RightWeapon", "LeftShou", "RightShou",   "LeftGebo",
    "RightGebo",  "LeftJian", "RightJian",   "LeftTui",      "RightTui",    "LeftJiao", "RightJiao",   "LeftHorn",
    "RightHorn",  "LeftYan",  "RightYan",    "Weiba",        "Fabao",       "UI_Hit",   "UI_HeadName", "UI_Hit_Maozi",
    "Drop_Point", "Back",     "LeftWeapon2", "RightWeapon2", "Custom1",     "Custom2",  "Custom3",     "Custom4",
    "Custom5",    "Custom6",  "Custom7",     "Custom8",      "Custom9",     "Custom10"};

}

void CharacterBoneInfo::NamedBone::Fields(engine::FieldList& fields) {
    fields.Add("type", &NamedBone::type, BoneNames);
    fields.Add("bone", &NamedBone::bone);
}

void CharacterBoneInfo::Fields(engine::FieldList& fields) {
    fields.Add("bones", &CharacterBoneInfo::m_CommonBoneTrans);
}

std::string_view CharacterBoneInfo::NameOf(EBoneType type) {
    const auto index = static_cast<std::size_t>(type);
    return index < BoneNames.size() ? BoneNames[index] : "";
}

Ref<Transform> CharacterBoneInfo::GetBoneTrans(EBoneType type) {
    // Entries whose bone is empty are passed over, so a later entry of the same type can still
    // answer.
    const auto found =
        std::ranges::find_if(m_CommonBoneTrans, [type](const NamedBone& one) { return one.type == type && one.bone; });
    if (found != m_CommonBoneTrans.end())
        return found->bone;
    if (s_AutoCreateBone1 < 0 || type != static_cast<EBoneType>(s_AutoCreateBone1.Get()))
        return {};
    engine::Transform& made = engine::Object::Create("AutoCreate_HeadName", &GetTransform())->GetTransform();
    made.SetLocalPlace({0, HeadHeight, 0}, engine::NoRotation);
    // Entered in the table, so that the next call finds this place and does not make a second one.
    m_CommonBoneTrans.push_back({type, made});
    return made;
}

}
