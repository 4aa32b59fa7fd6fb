#pragma once

#include <deque>

#include "client/characters/effects/FxInstance.h"
#include "client/core/base/BaseManager.h"

namespace Ombrin {

// Effects in the world that tell the player of something, one after the other where that is wished.
class SceneFxManager : public engine::Mortal {
public:
    // Before the entity; where the player is for one that there isn't. With `needQueue` it waits for those that play.
    void PlaySceneFx(const std::string& fxStr, std::int32_t entityID, bool needQueue);
    void Update();

private:
    struct SceneFxData {
        std::string m_FxName;
        int m_audioID;
        engine::Vector3 m_pos;
    };

    // False when there is nothing to see.
    bool PlaySceneFxImmediately(const SceneFxData& data);
    void PlayQueueSceneFx();

    std::deque<SceneFxData> m_activeSceneFxList;
    // Those that load are there already.
    std::vector<engine::Ref<Common::FxInstance>> m_activeFxInstanceList;
};

// Counts how many blows the player lands in a row, and tells the scripts. It has the effects in the world, too.
class ScreenPromptManager : public Singleton<ScreenPromptManager> {
public:
    void PlaySceneFx(const std::string& fxStr, int entityID, bool needQueue) {
        m_sceneFxManager.PlaySceneFx(fxStr, entityID, needQueue);
    }
    void AddAttackCount(int num);
    int GetAttackCount() const { return m_attackCount; }
    void ClearAttackCount() { m_attackCount = 0; }

    void OnUpdate(float deltaTime) override;
    void OnReConnect() override { Clear(); }
    void Clear() override { ClearAttackCount(); }

protected:
    void OnInit() override;

private:
    int m_attackCount = 0, m_oldAttackCount = 0;
    // Seconds until a row of blows is over, and when the present one is.
    float m_attackResetTime = 3;
    double m_nextAttackResetTime = 0;
    SceneFxManager m_sceneFxManager;
};

}
