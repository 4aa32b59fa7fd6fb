/*
 * Counts down the interval of each talk in the current scene and starts it again when it has run
 * out. Loading replaces all nodes, and the manager ignores what their updates return.
 */
#include "client/world/scene/SceneTalk.h"

#include "engine/frame/Clock.h"

namespace Ombrin {

void SceneTalkNode::OnStart() {
    m_lastPlayTime = engine::Clock::RealTime();
    // With an interval of 5 begun at 100 this is 105; ten frames of 0.5 bring it to 100, and the
    // eleventh begins the next cycle.
    m_elphaseTime = m_lastPlayTime + m_playInterval;
}

bool SceneTalkNode::OnUpdate(float frameTime) {
    if (m_elphaseTime > m_lastPlayTime) {
        m_elphaseTime -= frameTime;
        return false;
    }
    OnStart();
    return true;
}

void SceneAIManager::LoadSceneAIData(const Common::Config::CfgSceneAI& data) {
    Clear();
    for (const Common::Config::CfgSceneTalk& talk : data.scene_talk())
        m_curSceneAINodeList.emplace_back(talk.time_interval());
}

void SceneAIManager::OnUpdate(float frameTime) {
    for (SceneTalkNode& node : m_curSceneAINodeList)
        node.OnUpdate(frameTime);
}

}
