#pragma once

#include "engine/object/Object.h"

namespace Ombrin::Common {

// Which parts of an effect show at which effect level.
class FxSetting : public engine::Component {
public:
    struct FxResSet {
        // One bit a level.
        int fxlevel = 0;
        engine::Ref<engine::Object> gameobject;

        bool IsPlay(int level) const { return (static_cast<unsigned>(fxlevel) >> (level & 31) & 1) != 0; }
        static void Fields(engine::FieldList& fields) {
            fields.Add("fxlevel", &FxResSet::fxlevel);
            fields.Add("gameobject", &FxResSet::gameobject);
        }
    };
    std::vector<FxResSet> m_FxResSetList;

    void ApplyFx(int level) {
        for (const FxResSet& part : m_FxResSetList) {
            if (part.gameobject)
                part.gameobject->SetActive(part.IsPlay(level));
        }
    }
    void ActiveAll() {
        for (const FxResSet& part : m_FxResSetList) {
            if (part.gameobject)
                part.gameobject->SetActive(true);
        }
    }
    static void Fields(engine::FieldList& fields) { fields.Add("parts", &FxSetting::m_FxResSetList); }
};

}
