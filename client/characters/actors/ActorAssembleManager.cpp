#include "client/characters/actors/ActorAssembleManager.h"

namespace Ombrin::Common::Resource {

void ActorAssembleManager::Add(ActorAssemble& assemble, bool priority) {
    if (priority || assemble.GetAssembleType() == EAssembleType::EAssemble_Character)
        m_ActorAssembleList.emplace_front(assemble);
    else
        m_ActorAssembleList.emplace_back(assemble);
}

void ActorAssembleManager::DoUpdate(float frameTime) {
    m_CheckAssembleTime += frameTime;
    if (m_CheckAssembleTime < s_check_assemble_interval)
        return;
    m_CheckAssembleTime = 0;
    std::erase(m_ActorAssembleList, nullptr);
    const auto ready = std::find_if(m_ActorAssembleList.begin(), m_ActorAssembleList.end(),
                                    [](const auto& assemble) { return assemble->isLoaded(); });
    if (ready == m_ActorAssembleList.end())
        return;
    const engine::Ref<ActorAssemble> assemble = *ready;
    m_ActorAssembleList.erase(ready);
    assemble->OnLoadResComplete();
}

}
