#pragma once

#include "client/characters/effects/FxInstance.h"

namespace Ombrin::Common {

// A place in a cutscene for an effect, which begins each time when the object is switched on. One that can't be had
// counts as loaded.
class CutsceneFx : public engine::Component {
public:
    bool isLoaded() const { return !m_fxInstance || m_fxInstance->isLoaded(); }
    // False when there is no such effect.
    bool CreateFx();
    void ClearFx();

    void Enabled() override;
    void Destroyed() override;
    static void Fields(engine::FieldList& fields) { fields.Add("fx", &CutsceneFx::m_fxResName); }

private:
    std::string m_fxResName;
    engine::Ref<FxInstance> m_fxInstance;
};

class CutsceneFxGroup : public engine::Component {
public:
    bool isLoaded() const;
    void CreateAllFxs() const;
    void ClearAllFxs() const;
    static void Fields(engine::FieldList& fields) { fields.Add("effects", &CutsceneFxGroup::m_cutsceneFxs); }

private:
    std::vector<engine::Ref<CutsceneFx>> m_cutsceneFxs;
};

}
