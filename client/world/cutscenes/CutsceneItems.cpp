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
    if (m_CaptionID > 0)
        CinemaManager::GetInstance().OnPlayCaptionEvent(m_CaptionID, isShown);
}

void PlayCaptionAction::Fields(engine::FieldList& fields) {
    TimelineAction::Fields(fields);
    fields.Add("text", &PlayCaptionAction::m_CaptionID);
}

void ShowPanelAction::Begin() {
    if (!m_PanelName.empty())
        CinemaManager::GetInstance().OnShowPanel(m_PanelName, m_Active, m_Param);
}

void ShowPanelAction::Fields(engine::FieldList& fields) {
    TimelineAction::Fields(fields);
    fields.Add("panel", &ShowPanelAction::m_PanelName);
    fields.Add("opens", &ShowPanelAction::m_Active);
    fields.Add("parameter", &ShowPanelAction::m_Param);
}

void PlayVideoAction::Begin() {
    if (VideoMgr* const films = VideoMgr::instance())
        films->PlayVideo(VideoMgr::PackagedFilm(m_Url), m_UseUI);
}

void PlayVideoAction::End() {
    if (VideoMgr* const films = VideoMgr::instance())
        films->Stop();
}

void PlayVideoAction::Fields(engine::FieldList& fields) {
    TimelineAction::Fields(fields);
    fields.Add("film", &PlayVideoAction::m_Url);
    fields.Add("canBeSkipped", &PlayVideoAction::m_UseUI);
}

void ModifyFogAction::Begin() {
    m_before = std::exchange(engine::Environment::Now().fog, m_fog);
    s_changes.push_back(this);
}

void ModifyFogAction::End() {
    std::erase(s_changes, nullptr);
    const auto own = std::find(s_changes.begin(), s_changes.end(), engine::Ref(this));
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
    if (m_CutsceneActor)
        m_CutsceneActor->PlayAnimation(m_AnimName, m_CrossFadeTime, m_Speed, m_Restart, m_Layer);
}

void PlayActorAnimatorAction::End() {
    if (m_CutsceneActor)
        m_CutsceneActor->StopAnimation();
}

void PlayActorAnimatorAction::Fields(engine::FieldList& fields) {
    TimelineAction::Fields(fields);
    fields.Add("actor", &PlayActorAnimatorAction::m_CutsceneActor);
    fields.Add("layer", &PlayActorAnimatorAction::m_Layer);
    fields.Add("animation", &PlayActorAnimatorAction::m_AnimName);
    fields.Add("crossFade", &PlayActorAnimatorAction::m_CrossFadeTime);
    fields.Add("speed", &PlayActorAnimatorAction::m_Speed);
    fields.Add("restarts", &PlayActorAnimatorAction::m_Restart);
}

void PlayVoiceAction::Begin() {
    if (!ObjAudioSetting::s_enableSound)
        return;
    m_AudioSource = GetObject().GetOrAddComponent<engine::AudioSource>();
    m_AudioSource->playsOnCreation = false;
    if (m_CutsceneActor)
        m_CutsceneActor->PlayVoice(m_VoiceName, m_AudioSource);
}

void PlayVoiceAction::At(float /*seconds*/) {
    const engine::Ref<engine::Timeline> timeline = GetTimeline();
    const bool isRunning = timeline && timeline->State() == engine::TimelineState::Playing;
    if (ObjAudioSetting::s_enableSound && isRunning && m_AudioSource && !m_AudioSource->IsPlaying())
        m_AudioSource->Play();
}

void PlayVoiceAction::Paused() {
    if (!ObjAudioSetting::s_enableSound || !m_AudioSource)
        return;
    wasPlaying = m_AudioSource->IsPlaying();
    m_AudioSource->Pause();
}

void PlayVoiceAction::Resumed() {
    if (ObjAudioSetting::s_enableSound && m_AudioSource && wasPlaying)
        m_AudioSource->Resume();
}

void PlayVoiceAction::End() {
    if (m_AudioSource)
        m_AudioSource->Stop();
}

void PlayVoiceAction::Fields(engine::FieldList& fields) {
    TimelineAction::Fields(fields);
    fields.Add("actor", &PlayVoiceAction::m_CutsceneActor);
    fields.Add("voice", &PlayVoiceAction::m_VoiceName);
}

}
