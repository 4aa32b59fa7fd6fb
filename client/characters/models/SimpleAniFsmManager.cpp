/*
 * Plays a figure through a chain of animation states, each with its sounds, effects and weapon
 * visibility. The constructor starts the first state, and OnUpdate has to be called regularly to
 * notice the end of one and enter the next. A state plays either a named animation or the
 * recording, which may have to be loaded first. Effects last until the next state or the
 * destructor.
 */
#include "client/characters/models/SimpleAniFsmManager.h"

#include "client/characters/effects/AttachedFxManager.h"
#include "client/characters/models/PlayerWeaponData.h"
#include "client/config/SheetCfgManager.h"
#include "client/platform/media/SoundManager.h"
#include "engine/frame/Clock.h"
#include "schema/codec/Records.h"

namespace Ombrin::Common {

using namespace Config;

SimpleAniFsmManager::SimpleAniFsmManager(const CfgSimpleAniFsm& states, CharacterInstance& figure,
                                         std::string recording)
    : m_states(states), m_figure(figure), m_recording(std::move(recording)) {
    if (!states.state_list().empty())
        PlayAni(states.start_ani().empty() ? states.state_list(0).ani_name() : states.start_ani());
}

SimpleAniFsmManager::~SimpleAniFsmManager() {
    RemoveEffects();
}

void SimpleAniFsmManager::PlayAni(const std::string& state) {
    // An empty or unknown name stops the chain: OnUpdate does nothing from then on, and the last
    // state's effects stay until the destructor.
    m_state = state.empty() ? nullptr : FindFirst(m_states.state_list(), &State::ani_name, state);
    if (!m_state)
        return;
    m_endTime.reset();
    // Without a loop count time decides: a duration of 2 begun at 10 is over once the clock is
    // past 12, and loading a recording counts towards it.
    if (m_state->loop_count() <= 0)
        m_endTime = engine::Clock::Time() + m_state->duration();
    m_isNew = true;
    // Drops a recording that the former state was still waiting for.
    m_reader = nullptr;
    if (PlaysRecording())
        PlayRecording();
    else
        m_figure->PlayAnimation(m_state->ani_name(), {.crossFadeTime = static_cast<float>(m_state->crossfade())});
    for (const std::int32_t sound : m_state->audio_list())
        SoundManager::GetInstance().PlaySound(sound);
    RemoveEffects();
    PlayEffects();
    if (m_figure->mPlayerWeaponData)
        m_figure->mPlayerWeaponData->SetWeaponActive(m_figure, !m_state->disable_weapon());
}

void SimpleAniFsmManager::PlayRecording() {
    // A recording already in use plays at once. Otherwise a reader is made, and OnUpdate comes
    // back here until it is done.
    const bool isInUse = Resource::ActorAnimResManager::GetInstance().UserCount(m_recording) > 0;
    if (!m_reader && !isInUse)
        m_reader = std::make_unique<Resource::RecordingReader>(m_recording);
    if (m_reader && !m_reader->IsDone())
        return;
    m_figure->PlayDongbuAnimation(m_recording);
    m_reader = nullptr;
}

void SimpleAniFsmManager::PlayEffects() {
    for (const std::int32_t effect : m_state->effect_list())
        m_effects.push_back(AttachedFxManager::GetInstance().AddFxByEffectID4Actor(
            effect, m_figure, {EFxType::EFx_Static, m_figure->GetObject().Layer()}));
}

void SimpleAniFsmManager::RemoveEffects() {
    for (const std::int32_t effect : std::exchange(m_effects, {}))
        AttachedFxManager::GetInstance().RemoveActorFxByRuntimeID(effect);
}

void SimpleAniFsmManager::OnUpdate() {
    if (!m_state || !m_figure || !m_figure->actorObj())
        return;
    if (m_reader)
        PlayRecording();
    const bool isOver = IsOver();
    // Cleared after the question but before PlayAni, which sets it again. So a state without an
    // end time is never judged over in its first update by its animation not playing yet.
    m_isNew = false;
    if (isOver)
        PlayAni(m_state->next_state());
}

bool SimpleAniFsmManager::IsOver() const {
    if (m_endTime)
        return engine::Clock::Time() > *m_endTime;
    return !m_isNew && !m_reader &&
           !m_figure->IsAnimationPlaying(PlaysRecording() ? m_recording : m_state->ani_name(), m_state->loop_count());
}

std::unique_ptr<SimpleAnimation> SimpleAnimationsBySheet::Start(CharacterInstance& figure, std::int32_t id,
                                                                const std::string& recording) {
    const auto* const states = FindSheet<CfgSimpleAniFsm>(id);
    return states ? std::make_unique<SimpleAniFsmManager>(*states, figure, recording) : nullptr;
}

}
