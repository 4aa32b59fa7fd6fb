/*
 * Events and actions that a cutscene's timeline sets off. Music, texts and panels go to
 * CinemaManager, films to VideoMgr, clips and voices to an actor of the cutscene. Ids of 0 or less
 * and an empty panel name do nothing. Fog is changed directly in the environment, and a shared
 * list of the changes under way lets overlapping ones end in any order.
 */
#include "client/world/cutscenes/CutsceneItems.h"

#include "client/platform/media/ObjAudioSetting.h"
#include "client/platform/media/VideoMgr.h"
#include "client/world/cutscenes/CinemaManager.h"
#include "engine/timeline/Timeline.h"

namespace Ombrin {

using Common::CinemaManager;

void PlaySceneBgMusic::Fire() {
    if (music_id > 0)
        CinemaManager::GetInstance().OnPlayBgMusicEvent(music_id);
}

void PlaySceneBgMusic::Fields(engine::FieldList& fields) {
    TimelineEvent::Fields(fields);
    fields.Add("music", &PlaySceneBgMusic::music_id);
}

void StopSceneBgMusic::Fire() {
    CinemaManager::GetInstance().OnStopBgMusicEvent();
}

void TalkEvent::Fields(engine::FieldList& fields) {
    TimelineEvent::Fields(fields);
    fields.Add("text", &TalkEvent::m_id);
}

void PlayAsideEvent::Fire() {
    if (m_id > 0)
        CinemaManager::GetInstance().OnPlayAsideEvent(m_id);
}

void PlayDialogeEvent::Fire() {
    if (m_id > 0)
        CinemaManager::GetInstance().OnPlayDialogeEvent(m_id);
}

void PlayCaptionAction::Show(bool isShown) const {
    if (m_captionID > 0)
        CinemaManager::GetInstance().OnPlayCaptionEvent(m_captionID, isShown);
}

void PlayCaptionAction::Fields(engine::FieldList& fields) {
    TimelineAction::Fields(fields);
    fields.Add("text", &PlayCaptionAction::m_captionID);
}

void ShowPanelAction::Begin() {
    if (!m_panelName.empty())
        CinemaManager::GetInstance().OnShowPanel(m_panelName, m_active, m_param);
}

void ShowPanelAction::Fields(engine::FieldList& fields) {
    TimelineAction::Fields(fields);
    fields.Add("panel", &ShowPanelAction::m_panelName);
    fields.Add("opens", &ShowPanelAction::m_active);
    fields.Add("parameter", &ShowPanelAction::m_param);
}

void PlayVideoAction::Begin() {
    if (VideoMgr* const films = VideoMgr::instance())
        films->PlayVideo(VideoMgr::PackagedFilm(m_url), m_useUI);
}

void PlayVideoAction::End() {
    if (VideoMgr* const films = VideoMgr::instance())
        films->Stop();
}

void PlayVideoAction::Fields(engine::FieldList& fields) {
    TimelineAction::Fields(fields);
    fields.Add("film", &PlayVideoAction::m_url);
    fields.Add("canBeSkipped", &PlayVideoAction::m_useUI);
}

// Each change goes to the end of the list, so the list keeps the order of beginning, and
// `m_before` is the fog that the change ahead of it has set.
void ModifyFogAction::Begin() {
    m_before = std::exchange(engine::Environment::Now().fog, m_fog);
    s_changes.push_back(this);
}

// Say the fog is F0, A sets F1 and then B sets F2. If A ends first, B's `m_before` turns from F1
// into F0 and F2 stays in sight; B's end then brings F0 back. If B ends first, it is the last in
// the list, so the environment gets F1 again.
void ModifyFogAction::End() {
    // Null entries have to go first, because the entry after this one is dereferenced below.
    std::erase(s_changes, nullptr);
    const auto own = std::ranges::find(s_changes, engine::Ref(this));
    // Without a Begin since the last End there is nothing to give back.
    if (own == s_changes.end())
        return;
    // The one that began after this gives back what was before both.
    const auto next = s_changes.erase(own);
    (next == s_changes.end() ? engine::Environment::Now().fog : (*next)->m_before) = m_before;
}

void ModifyFogAction::Fields(engine::FieldList& fields) {
    TimelineAction::Fields(fields);
    fields.Add("fog", &ModifyFogAction::m_fog);
}

void PlayActorAnimatorAction::Begin() {
    if (m_cutsceneActor)
        m_cutsceneActor->PlayAnimation(m_animName, m_crossFadeTime, m_speed, m_restart, m_Layer);
}

void PlayActorAnimatorAction::End() {
    if (m_cutsceneActor)
        m_cutsceneActor->StopAnimation();
}

void PlayActorAnimatorAction::Fields(engine::FieldList& fields) {
    TimelineAction::Fields(fields);
    fields.Add("actor", &PlayActorAnimatorAction::m_cutsceneActor);
    fields.Add("layer", &PlayActorAnimatorAction::m_Layer);
    fields.Add("animation", &PlayActorAnimatorAction::m_animName);
    fields.Add("crossFade", &PlayActorAnimatorAction::m_crossFadeTime);
    fields.Add("speed", &PlayActorAnimatorAction::m_speed);
    fields.Add("restarts", &PlayActorAnimatorAction::m_restart);
}

void PlayVoiceAction::Begin() {
    if (!ObjAudioSetting::s_enableSound)
        return;
    m_audioSource = GetObject().GetOrAddComponent<engine::AudioSource>();
    // The start is left to At, since the clip is only asked for here and may arrive later.
    m_audioSource->playsOnCreation = false;
    if (m_cutsceneActor)
        m_cutsceneActor->PlayVoice(m_voiceName, m_audioSource);
}

// Tries again at each call while the source is silent, so a voice whose clip comes late begins
// late and isn't lost. Nothing starts unless the timeline is running.
void PlayVoiceAction::At(float /*seconds*/) {
    const engine::Ref<engine::Timeline> timeline = GetTimeline();
    const bool isRunning = timeline && timeline->State() == engine::TimelineState::Playing;
    if (ObjAudioSetting::s_enableSound && isRunning && m_audioSource && !m_audioSource->IsPlaying())
        m_audioSource->Play();
}

void PlayVoiceAction::Paused() {
    if (!ObjAudioSetting::s_enableSound || !m_audioSource)
        return;
    // Has to be read before Pause silences the source. Resumed needs it to wake only a voice that
    // was sounding, not one that had ended or not yet begun.
    wasPlaying = m_audioSource->IsPlaying();
    m_audioSource->Pause();
}

void PlayVoiceAction::Resumed() {
    if (ObjAudioSetting::s_enableSound && m_audioSource && wasPlaying)
        m_audioSource->Resume();
}

// Doesn't look at the sound setting, so a voice that began before sound was switched off is
// stopped as well.
void PlayVoiceAction::End() {
    if (m_audioSource)
        m_audioSource->Stop();
}

void PlayVoiceAction::Fields(engine::FieldList& fields) {
    TimelineAction::Fields(fields);
    fields.Add("actor", &PlayVoiceAction::m_cutsceneActor);
    fields.Add("voice", &PlayVoiceAction::m_voiceName);
}

}
