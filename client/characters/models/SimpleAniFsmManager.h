#pragma once

#include "client/characters/actors/CharacterInstance.h"
#include "client/characters/actors/SimpleAnimation.h"
#include "client/characters/caches/RecordingReader.h"
#include "schema/config/state_machine.pb.h"

namespace Ombrin::Common {

// Goes from one configured state to the next: each has an animation, and lasts for some rounds of it or some seconds.
class SimpleAniFsmManager final : public SimpleAnimation {
public:
    SimpleAniFsmManager(const Config::CfgSimpleAniFsm& states, CharacterInstance& figure, std::string recording);
    ~SimpleAniFsmManager() override;
    void OnUpdate() override;

private:
    using State = Config::CfgSimpleAniState;

    // Without such a state it stops where it is.
    void PlayAni(const std::string& state);
    bool PlaysRecording() const { return m_state->is_dongbu() && !m_recording.empty(); }
    // Once it is read.
    void PlayRecording();
    bool IsOver() const;
    void PlayEffects();
    void RemoveEffects();

    const Config::CfgSimpleAniFsm& m_states;
    const engine::Ref<CharacterInstance> m_figure;
    const std::string m_recording;
    const State* m_state = nullptr;
    // None for a state that lasts as long as its animation.
    std::optional<double> m_endTime;
    bool m_isNew = false;
    std::unique_ptr<Resource::RecordingReader> m_reader;
    std::vector<std::int32_t> m_effects;
};

class SimpleAnimationsBySheet final : public SimpleAnimations {
public:
    std::unique_ptr<SimpleAnimation> Start(CharacterInstance& figure, std::int32_t id,
                                           const std::string& recording) override;
};

}
