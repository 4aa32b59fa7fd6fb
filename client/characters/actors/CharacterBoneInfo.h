#pragma once

#include "client/characters/base/ActorTypes.h"
#include "engine/base/Setting.h"
#include "engine/object/Object.h"

namespace Ombrin {

// Which bone of a model is its head, which holds its weapon, and so on.
class CharacterBoneInfo final : public engine::Component {
public:
    // The place that is made, above the model's feet, when the model lacks it. With 0 and less, models without a table
    // get none.
    static inline engine::Setting<int> s_AutoCreateBone1{static_cast<int>(EBoneType::UI_HeadName)};

    static std::string_view NameOf(EBoneType type);

    // Absent when the model lacks it.
    engine::Ref<engine::Transform> GetBoneTrans(EBoneType type);

    struct NamedBone {
        EBoneType type = EBoneType::Default;
        engine::Ref<engine::Transform> bone;
        static void Fields(engine::FieldList& fields);
    };
    std::vector<NamedBone> m_CommonBoneTrans;

    static void Fields(engine::FieldList& fields);
};

}
