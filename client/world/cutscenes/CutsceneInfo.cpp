/*
 * Holds the parts of a cutscene together: it has the actor and effect groups make what they need,
 * tells when both are ready, and has them give everything back at the end. Either group may be
 * absent and then counts as loaded.
 */
#include "client/world/cutscenes/CutsceneInfo.h"

#include "client/characters/actors/ActorManager.h"
#include "client/core/base/OmbrinGame.h"
#include "client/resources/typed/UIResManager.h"

namespace Ombrin {

void CutsceneInfo::LoadDependRes() const {
    if (m_cutsceneActorGroup)
        m_cutsceneActorGroup->CreateAllActors();
    if (m_cutsceneFxGroup)
        m_cutsceneFxGroup->CreateAllFxs();
    for (const std::string& panel : m_preloadUI)
        Common::Resource::UIResManager::GetInstance().PreloadUIPrefab(panel);
}

// Panels asked for in LoadDependRes aren't waited for; only figures and effects count.
bool CutsceneInfo::isLoaded() const {
    return (!m_cutsceneActorGroup || m_cutsceneActorGroup->isLoaded()) &&
           (!m_cutsceneFxGroup || m_cutsceneFxGroup->isLoaded());
}

void CutsceneInfo::Clear() const {
    if (m_cutsceneActorGroup)
        m_cutsceneActorGroup->ClearAllActors();
    if (m_cutsceneFxGroup)
        m_cutsceneFxGroup->ClearAllFxs();
}

// Takes charge of the figure in both cases: the place keeps it, or it goes back to ActorManager
// here. The caller mustn't remove it again after a false.
bool CutsceneInfo::ReplaceActor(int index, const engine::Ref<Common::CharacterInstance>& character, int style,
                                int occu) const {
    if (m_cutsceneActorGroup && m_cutsceneActorGroup->ReplaceActor(index, character, style, occu))
        return true;
    Common::ActorManager::GetInstance().RemoveActorInstance(character);
    return false;
}

void CutsceneInfo::EachFrame() {
    if (m_cutsceneActorGroup)
        m_cutsceneActorGroup->OnUpdate();
}

void CutsceneInfo::Destroyed() {
    if (OmbrinGame::is_playing)
        Clear();
}

void CutsceneInfo::Fields(engine::FieldList& fields) {
    fields.Add("timeline", &CutsceneInfo::m_cutscene);
    fields.Add("actors", &CutsceneInfo::m_cutsceneActorGroup);
    fields.Add("effects", &CutsceneInfo::m_cutsceneFxGroup);
    fields.Add("preloadUI", &CutsceneInfo::m_preloadUI);
}

}
