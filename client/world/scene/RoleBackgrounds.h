#pragma once

#include "engine/base/Setting.h"
#include "engine/object/Object.h"

// What stands behind the role on the screens where roles are made and chosen. Somebody may ask for one before its scene
// is there.
namespace Ombrin {

// For the class of a new role.
class CreateBgObj : public engine::Component {
public:
    static void SwitchBgType(int occ);

    void Started() override;
    static void Fields(engine::FieldList& fields);

private:
    void BgChange(int occ) const;
    engine::Ref<engine::Object> GetOccBg(int occ) const;

    static inline engine::Setting<int> s_Occ{1};
    static inline engine::Ref<CreateBgObj> s_Inst;

    // For classes without their own.
    engine::Ref<engine::Object> m_defaultBg;
    // Those that have one, and theirs in the same order.
    std::vector<int> m_occTypes;
    std::vector<engine::Ref<engine::Object>> m_occBgObjs;
};

// For the role that is chosen, by its class from 0 on.
class SelectBgObj : public engine::Component {
public:
    static void SelectBg(int index);

    void Created() override;
    static void Fields(engine::FieldList& fields) { fields.Add("backgrounds", &SelectBgObj::m_objs); }

private:
    // A number that has none changes nothing.
    void SelectBgByIndex(int index) const;

    static inline engine::Setting<int> s_Index{0};
    static inline engine::Ref<SelectBgObj> s_Inst;

    std::vector<engine::Ref<engine::Object>> m_objs;
};

}
