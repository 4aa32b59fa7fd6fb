#include "client/world/scene/SceneTalk.h"

#include "engine/frame/Clock.h"

namespace Ombrin {

void SceneTalkNode::OnStart() {
    m_LastPlayTime = engine::Clock::RealTime();
    m_ElphaseTime = m_LastPlayTime + m_PlayInterval;
}

bool SceneTalkNode::OnUpdate(float frameTime) {
    if (m_ElphaseTime > m_LastPlayTime) {
        m_ElphaseTime -= frameTime;
        return false;
    }
    OnStart();
    return true;
}

void SceneAIManager::LoadSceneAIData(const Common::Config::CfgSceneAI& data) {
    Clear();
    for (const Common::Config::CfgSceneTalk& talk : data.scene_talk())
        m_CurSceneAINodeList.emplace_back(talk.time_interval());
}

void SceneAIManager::OnUpdate(float frameTime) {
    for (SceneTalkNode& node : m_CurSceneAINodeList)
        node.OnUpdate(frameTime);
}

}
