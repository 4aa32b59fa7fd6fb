#pragma once

#include "client/resources/typed/CutsceneRoot.h"
#include "client/world/cutscenes/CutsceneActors.h"
#include "client/world/cutscenes/CutsceneFx.h"
#include "engine/timeline/Timeline.h"

namespace Ombrin {

// What one cutscene consists of. Players see it through CinemaManager.
class CutsceneInfo final : public CutsceneRoot {
public:
    // It plays another music than its scene has, which comes back at the end.
    bool changeSceneBgMusic = false;

    // Absent in a cutscene that is nothing but its figures.
    const engine::Ref<engine::Timeline>& cutscene() const { return m_cutscene; }

    // Who appears, and panels that it will show.
    void LoadDependRes() const;
    bool isLoaded() const;
    void Clear() const;

    // Places that players may take.
    int GetReplaceCount() const { return m_cutsceneActorGroup ? m_cutsceneActorGroup->GetReplaceCount() : 0; }
    bool IsShowWeapon(int index) const { return m_cutsceneActorGroup && m_cutsceneActorGroup->IsShowWeapon(index); }
    // A figure without a place is removed.
    bool ReplaceActor(int index, const engine::Ref<Common::CharacterInstance>& character, int style, int occu) const;

    void EachFrame() override;
    void Destroyed() override;
    static void Fields(engine::FieldList& fields);

private:
    engine::Ref<engine::Timeline> m_cutscene;
    engine::Ref<Common::CutsceneActorGroup> m_cutsceneActorGroup;
    engine::Ref<Common::CutsceneFxGroup> m_cutsceneFxGroup;
    std::vector<std::string> m_preloadUI;
};

}
