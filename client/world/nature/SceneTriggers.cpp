/*
 * Scene components that react to colliders entering their volume, and one that talks on a timer.
 * SceneTrigger switches an object, an animation or a camera place, and may undo it on leaving.
 * AnimationTrigger plays random resting clips until a visitor sets off a reaction, then returns to
 * rest. GrassAnimation bends its own material for a while and gives the shared one back.
 * SceneTalkAI needs no visitor: a task started with the component rolls for a talk after each
 * wait.
 */
#include "client/world/nature/SceneTriggers.h"

#include "client/world/camera/CameraControl.h"
#include "engine/animation/AnimatorController.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/frame/Clock.h"
#include "engine/physics/Collider.h"

namespace Ombrin {

using engine::Ref;

void SceneTrigger::TriggerEntered(engine::Collider& other) {
    if (other.GetObject().Layer() != m_Layer)
        return;
    // A trigger of type "none" has no case here, nor on leaving, and does nothing.
    switch (m_triggerType) {
    case ETriggerType::Activate:
    case ETriggerType::Deactivate:
        if (m_target)
            m_target->SetActive(m_triggerType == ETriggerType::Activate);
        break;
    case ETriggerType::Animate:
        if (m_animation)
            m_animation->Play();
        break;
    case ETriggerType::Animator:
        if (m_animator)
            m_animator->Play(engine::AnimatorController::Hash(m_sendParam));
        break;
    case ETriggerType::Camera:
        CameraControl::Tell<&CameraControl::EnterPlace>(m_sendParam);
        break;
    }
}

// Undoes what entering did, unless isExecuteExit is off; then the effect stays. Visitors are not
// counted: with two inside, the first to leave already undoes it.
void SceneTrigger::TriggerLeft(engine::Collider& other) {
    if (!isExecuteExit || other.GetObject().Layer() != m_Layer)
        return;
    switch (m_triggerType) {
    case ETriggerType::Activate:
    case ETriggerType::Deactivate:
        if (m_target)
            m_target->SetActive(m_triggerType == ETriggerType::Deactivate);
        break;
    case ETriggerType::Animate:
        if (m_animation)
            m_animation->Stop();
        break;
    case ETriggerType::Animator:
        if (m_animator)
            m_animator->Stop();
        break;
    case ETriggerType::Camera:
        CameraControl::Tell<&CameraControl::LeavePlace>();
        break;
    }
}

void SceneTrigger::Fields(engine::FieldList& fields) {
    // The names follow the values of ETriggerType. These begin at 1, so "none" takes the place of
    // 0.
    fields.Add("type", &SceneTrigger::m_triggerType,
               {"none", "activate", "deactivate", "animate", "animator", "camera"});
    fields.Add("layer", &SceneTrigger::m_Layer);
    fields.Add("endsOnExit", &SceneTrigger::isExecuteExit);
    fields.Add("target", &SceneTrigger::m_target);
    fields.Add("animator", &SceneTrigger::m_animator);
    fields.Add("animation", &SceneTrigger::m_animation);
    fields.Add("state", &SceneTrigger::m_sendParam);
}

void AnimationTrigger::Started() {
    m_animation = GetComponent<engine::ClipPlayer>();
    if (m_animation)
        Rest();
}

void AnimationTrigger::Rest() {
    // The last name is kept out of the draw: of five names only the first four are used for
    // resting. EachFrame checks for an empty list itself, so that this error is not logged again
    // and again.
    if (randomDefaultAniNames.empty())
        engine::LogError("配置错误，没有配置默认动画");
    else
        Play(randomDefaultAniNames, randomDefaultAniNames.size() - 1, "配置错误，默认动画配置为空  ");
}

// Draws one of the first `count` names. The list must not be empty, which both callers check. A
// count of 0, as Rest passes for a list of one, is raised to 1, so that the single name is played.
void AnimationTrigger::Play(const std::vector<std::string>& names, std::size_t count, std::string_view emptyName) {
    const int index = engine::Random::Range(0, static_cast<int>(std::max<std::size_t>(count, 1)));
    const std::string& name = names[static_cast<std::size_t>(index)];
    if (name.empty())
        engine::LogError("{0}第n个动画  randomIdx  {1}", emptyName, index);
    else
        m_animation->Play(name);
}

// Also ends a reaction: once its first round is over, the animal goes back to a resting clip.
void AnimationTrigger::EachFrame() {
    // Its clips may loop: once round is enough.
    if (m_animation && !m_animation->IsInFirstRound() && !randomDefaultAniNames.empty())
        Rest();
}

void AnimationTrigger::TriggerEntered(engine::Collider& other) {
    // A missing clip player is reported before the layer is looked at, so any collider that enters
    // brings up this message.
    if (!m_animation)
        engine::LogError("童鞋，这只仙鹤没有动画组件（Animation）！！！");
    else if (!layerMask.Has(other.GetObject().Layer()))
        return;
    else if (randomAniNames.empty())
        engine::LogError("配置错误，没有配置进入盒子触发的动画");
    else
        Play(randomAniNames, randomAniNames.size(), "配置错误，进入盒子触发的动画配置为空  ");
}

void AnimationTrigger::Fields(engine::FieldList& fields) {
    fields.Add("layers", &AnimationTrigger::layerMask);
    fields.Add("reactions", &AnimationTrigger::randomAniNames);
    fields.Add("rests", &AnimationTrigger::randomDefaultAniNames);
}

void GrassAnimation::Started() {
    m_renderer = GetComponent<engine::Renderer>();
    m_shared = m_renderer ? m_renderer->MainMaterial() : Ref<engine::Material>();
    // Without a material m_shared stays empty, and TriggerEntered then leaves the grass alone.
    if (!m_shared)
        return;
    m_rest = m_shared->Get<float>("_Wight");
    // Patches share their material: once is enough.
    const int queue = m_shared->GetShader() ? m_shared->GetShader()->DefaultQueue() : m_shared->GetQueue();
    // The offset is added to the shader's default, not to what an earlier patch has set. With a
    // default of 2000 and an offset of 5, a second patch sets 2005 again, not 2010.
    m_shared->SetQueue(queue + renderq);
}

void GrassAnimation::TriggerEntered(engine::Collider&) {
    if (!m_shared)
        return;
    // Two bends at once would both write the strength, and the older would put the shared material
    // back while the newer still runs. The new bend begins at m_rest, wherever the old one was.
    m_bending.Stop();
    m_bending = StartTask(Bend(engine::Random::Range(minstrength, maxstrength)));
}

engine::Task GrassAnimation::Bend(float strength) {
    // Bends a material of this patch alone, so that others with the same shared one stay still.
    const Ref<engine::Material> own = m_renderer->OwnMaterial();
    const struct { float from, to, seconds; } ways[] = {{m_rest, strength, starttime}, {strength, m_rest, endtime}};
    for (const auto& way : ways) {
        // The wait is in the loop's last part, so the first change comes at once and each further
        // one a frame later. From 0 to 10 in 0.2 seconds, the value is 2.5 after 0.05. A way of 0
        // seconds is skipped and never divides by zero.
        for (float time = 0; time < way.seconds; co_await engine::NextFrame()) {
            time += engine::Clock::FrameTime();
            own->Set("_Wight", engine::Lerp(way.from, way.to, time / way.seconds));
        }
    }
    // Only a bend that runs to its end gets here; one that is stopped leaves the patch its own
    // material for the next.
    m_renderer->SetMainMaterial(m_shared);
}

void GrassAnimation::Fields(engine::FieldList& fields) {
    fields.Add("queueOffset", &GrassAnimation::renderq);
    fields.Add("weakest", &GrassAnimation::minstrength);
    fields.Add("strongest", &GrassAnimation::maxstrength);
    fields.Add("secondsDown", &GrassAnimation::starttime);
    fields.Add("secondsUp", &GrassAnimation::endtime);
}

engine::Task SceneTalkAI::Talk() {
    constexpr double FirstWait = 5;
    // The first chance comes after 5 seconds whatever the interval is. After that the interval is
    // read anew each round.
    for (double wait = FirstWait;; wait = m_actionFrequency) {
        // The lower limit keeps an interval of 0 or less from making this endless loop spin
        // without a pause.
        co_await engine::Seconds(std::max(wait, 0.01));
        // A weight of 0 needs its own check, as a random value of exactly 0 would pass the
        // comparison.
        if (!talkList.empty() && m_weight > 0 && engine::Random::Value() <= m_weight)
            ActionTalkHandler(engine::Random::OneOf(talkList), m_targetTran);
    }
}

void SceneTalkAI::Fields(engine::FieldList& fields) {
    fields.Add("target", &SceneTalkAI::m_targetTran);
    fields.Add("talks", &SceneTalkAI::talkList);
    fields.Add("interval", &SceneTalkAI::m_actionFrequency);
    fields.Add("chance", &SceneTalkAI::m_weight);
}

}
