#include "client/world/cutscenes/CutsceneInfo.h"

#include "client/characters/actors/ActorManager.h"
#include "client/core/base/OmbrinGame.h"
#include "client/resources/typed/UIResManager.h"

namespace Ombrin {

void CutsceneInfo::LoadDependRes() const {
    if (m_CutsceneActorGroup)
        m_CutsceneActorGroup->CreateAllActors();
    if (m_CutsceneFxGroup)
        m_CutsceneFxGroup->CreateAllFxs();
    for (const std::string& panel : m_PreloadUI)
        Common::Resource::UIResManager::GetInstance().PreloadUIPrefab(panel);
}

bool CutsceneInfo::isLoaded() const {
    return (!m_CutsceneActorGroup || m_CutsceneActorGroup->isLoaded()) &&
           (!m_CutsceneFxGroup || m_CutsceneFxGroup->isLoaded());
}

void CutsceneInfo::Clear() const {
    if (m_CutsceneActorGroup)
        m_CutsceneActorGroup->ClearAllActors();
    if (m_CutsceneFxGroup)
        m_CutsceneFxGroup->ClearAllFxs();
}

bool CutsceneInfo::ReplaceActor(int index, const engine::Ref<Common::CharacterInstance>& character, int style,
                                int occu) const {
    if (m_CutsceneActorGroup && m_CutsceneActorGroup->ReplaceActor(index, character, style, occu))
        return true;
    Common::ActorManager::GetInstance().RemoveActorInstance(character);
    return false;
}

void CutsceneInfo::EachFrame() {
    if (m_CutsceneActorGroup)
        m_CutsceneActorGroup->OnUpdate();
}

void CutsceneInfo::Destroyed() {
    if (OmbrinGame::is_playing)
        Clear();
}

void CutsceneInfo::Fields(engine::FieldList& fields) {
    fields.Add("timeline", &CutsceneInfo::m_Cutscene);
    fields.Add("actors", &CutsceneInfo::m_CutsceneActorGroup);
    fields.Add("effects", &CutsceneInfo::m_CutsceneFxGroup);
    fields.Add("preloadUI", &CutsceneInfo::m_PreloadUI);
}

}
