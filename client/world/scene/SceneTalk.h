#pragma once

#include "client/core/base/BaseManager.h"
#include "schema/config/scene.pb.h"

namespace Ombrin {

// What a scene says at intervals. Only the rhythm is kept: nothing shows a talk yet.
class SceneTalkNode {
public:
    explicit SceneTalkNode(float interval) : m_playInterval(interval) { OnStart(); }

    // Once a frame. True when a new cycle begins.
    bool OnUpdate(float frameTime);

private:
    void OnStart();

    float m_playInterval;
    // On the real clock: when the cycle began, and when it is due, which comes nearer with each frame.
    double m_lastPlayTime = 0, m_elphaseTime = 0;
};

// The talk of the current scene.
class SceneAIManager : public Singleton<SceneAIManager> {
public:
    void LoadSceneAIData(const Common::Config::CfgSceneAI& data);

    void OnUpdate(float frameTime) override;
    void Clear() override { m_curSceneAINodeList.clear(); }

private:
    std::vector<SceneTalkNode> m_curSceneAINodeList;
};

}
