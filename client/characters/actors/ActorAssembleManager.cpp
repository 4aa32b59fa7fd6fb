/*
 * Queues models and, at most once per interval, has the first fully loaded one in the queue put
 * together.
 */
#include "client/characters/actors/ActorAssembleManager.h"

namespace Ombrin::Common::Resource {

void ActorAssembleManager::Add(ActorAssemble& assemble, bool priority) {
    if (priority || assemble.GetAssembleType() == EAssembleType::EAssemble_Character)
        m_actorAssembleList.emplace_front(assemble);
    else
        m_actorAssembleList.emplace_back(assemble);
}

void ActorAssembleManager::DoUpdate(float frameTime) {
    m_checkAssembleTime += frameTime;
    if (m_checkAssembleTime < s_check_assemble_interval)
        return;
    m_checkAssembleTime = 0;
    std::erase(m_actorAssembleList, nullptr);
    const auto ready =
        std::ranges::find_if(m_actorAssembleList, [](const auto& assemble) { return assemble->isLoaded(); });
    if (ready == m_actorAssembleList.end())
        return;
    // Held and taken out before the call, because erase invalidates the iterator and the callback
    // may itself change the queue.
    const engine::Ref<ActorAssemble> assemble = *ready;
    m_actorAssembleList.erase(ready);
    assemble->OnLoadResComplete();
}

}
