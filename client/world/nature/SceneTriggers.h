#pragma once

#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/render/Renderer.h"

// Volumes of a scene that answer to who comes in.
namespace Ombrin {

// Does something while the player, or whoever is on its layer, stands in it.
class SceneTrigger : public engine::Component {
public:
    enum class ETriggerType { Activate = 1, Deactivate, Animate, Animator, Camera };

    void TriggerEntered(engine::Collider& other) override;
    void TriggerLeft(engine::Collider& other) override;
    static void Fields(engine::FieldList& fields);

private:
    ETriggerType m_triggerType = ETriggerType::Activate;
    int m_Layer = 29;
    // Undoes it when he leaves.
    bool isExecuteExit = true;
    engine::Ref<engine::Object> m_target;
    engine::Ref<engine::Animator> m_animator;
    engine::Ref<engine::ClipPlayer> m_animation;
    // A state of the animator, or of the game camera.
    std::string m_sendParam;
};

// An animal that rests in its own ways, and starts when somebody comes.
class AnimationTrigger : public engine::Component {
public:
    void Started() override;
    void EachFrame() override;
    void TriggerEntered(engine::Collider& other) override;
    static void Fields(engine::FieldList& fields);

private:
    void Rest();
    void Play(const std::vector<std::string>& names, std::size_t count, std::string_view emptyName);

    engine::LayerMask layerMask;
    engine::Ref<engine::ClipPlayer> m_animation;
    std::vector<std::string> randomAniNames{"normal_rest_4"};
    // The last one is its reaction.
    std::vector<std::string> randomDefaultAniNames{"normal_breath", "normal_rest_1", "normal_rest_2", "normal_rest_3",
                                                   "normal_rest_4"};
};

// Grass that bends when something touches it, and rises again.
class GrassAnimation : public engine::Component {
public:
    void Started() override;
    void TriggerEntered(engine::Collider& other) override;
    static void Fields(engine::FieldList& fields);

private:
    engine::Task Bend(float strength);

    int renderq = 0;
    float minstrength = 5, maxstrength = 15;
    // Seconds down, and up again.
    float starttime = 0.2f, endtime = 3;
    float m_rest = 0;
    engine::Ref<engine::Renderer> m_renderer;
    engine::Ref<engine::Material> m_shared;
    engine::TaskHandle m_bending;
};

// Says something now and then.
class SceneTalkAI : public engine::Component {
public:
    // A talk, and above whom it is shown.
    static inline engine::Delegate<void(std::int32_t, const engine::Ref<engine::Transform>&)> ActionTalkHandler;

    void Started() override { StartTask(Talk()); }
    static void Fields(engine::FieldList& fields);

private:
    engine::Task Talk();

    engine::Ref<engine::Transform> m_targetTran;
    std::vector<std::int32_t> talkList;
    // Seconds between two chances, and how likely each is.
    float m_actionFrequency = 10, m_weight = 0.5f;
};

}
