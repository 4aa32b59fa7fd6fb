/*
 * Plays one cutscene at a time, from the request to the clearing up. PlayCutscene shows the
 * loading panel and asks for the resource, OnCutsceneLoaded prepares it, and OnUpdate waits for
 * its dependent resources before ReallyPlayCutscene hides the world and starts the timeline. It
 * ends in OnCutsceneFinished, in PlayCutsceneFail or in Clear, which share ClearCutsceneData and
 * ClearCutsceneRes. A current id other than 0 means that the place is taken. The number in
 * m_request tells callbacks whether the cutscene they belong to is still the current one.
 */
#include "client/world/cutscenes/CinemaManager.h"

#include "client/config/CurrentScene.h"
#include "client/config/SettingMgr.h"
#include "client/config/XmlCfgManager.h"
#include "client/core/base/ClientDataManager.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/neighbours/PanelConst.h"
#include "client/core/neighbours/PanelServices.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/resources/partial/MiniClientResManager.h"
#include "client/resources/typed/CinemaResManager.h"
#include "client/world/base/EntitiesForWorld.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/scene/SceneMusic.h"
#include "client/world/scene/SceneRequests.h"
#include "client/world/ways/AIController.h"
#include "engine/frame/Clock.h"
#include "schema/codec/Records.h"

namespace Ombrin::Common {

using namespace PanelConst;
using engine::Bind;
using engine::Ref;
using Resource::CinemaResManager;

namespace {

void ShowPanel(const char* name, bool isShown) {
    PanelServices::Get().ShowUIPanel(name, isShown);
}

// The player does nothing by himself meanwhile.
void LetWatch(bool watches) {
    EntitiesForWorld::Get().SetWatchesCutscene(watches);
}

}

void CinemaManager::OnInit() {
    ClientEvent::ClientEventManager& events = ClientEvent::ClientEventManager::GetInstance();
    events.RegisterEvent(ClientEvent::CE_SceneLoadFinished,
                         Bind(this, [this](const ClientEvent::ClientEvent&) { OnLoadSceneFinished(); }));
    // His connection was lost meanwhile.
    events.RegisterEvent(ClientEvent::CE_User_Build_End, Bind(this, [this](const ClientEvent::ClientEvent&) {
                             // An id other than 0 covers loading as well as playing, so the mark
                             // is set again in both.
                             if (m_curCutsceneID != 0)
                                 LetWatch(true);
                         }));
}

const Config::CfgCutsceneInfo* CinemaManager::GetCfgCutsceneInfo(std::int32_t id) {
    const auto& cutscenes = Configuration<Config::CfgCinemaConfig>("cinema_config").cutscene();
    return FindFirst(cutscenes, &Config::CfgCutsceneInfo::id, id);
}

// True means that loading was asked for, not that anything plays yet. With false, none of the
// handlers is kept or called. A request during another cutscene is refused, not queued.
bool CinemaManager::PlayCutscene(std::int32_t id, OnCutsceneStaEventHandler cutsceneStart,
                                 OnCutsceneEventHandler cutsceneStaPlay, OnCutsceneEventHandler cutsceneFinished) {
    if (m_curCutsceneID != 0) {
        engine::LogWarning("当前已经在播放剧情：{0}", m_curCutsceneID);
        return false;
    }
    const Config::CfgCutsceneInfo* const cinema = GetCfgCutsceneInfo(id);
    if (!cinema) {
        engine::LogWarning("There is no cutscene {0}", id);
        return false;
    }
    if (!MiniClientResManager::GetInstance().CheckCutsceneRes(cinema->res(), false)) {
        // Reported as finished although nothing was shown.
        SceneRequests::FinishCinema(id);
        return false;
    }
    // The state is complete before the load is asked for, so even an answer that came at once
    // would find it.
    m_curCutsceneID = id;
    m_curCfgCutsceneInfo = cinema;
    onCutsceneStart = std::move(cutsceneStart);
    onCutsceneStaPlay = std::move(cutsceneStaPlay);
    onCutsceneFinished = std::move(cutsceneFinished);
    LetWatch(true);
    AIControllerManager::StopUserAndUserPetAI(Stop_NewRequest);
    ShowPanel(Panel_CinemaLoading, true);
    m_waitCloseCinemaLoadingFrame = 0;
    m_cutsceneStateType = ECutsceneStateType::ECutsceneState_Loading;
    // The callback remembers its own number. If request 7 is cleared while loading, the count goes
    // to 8 and the next cutscene is 9, so the late answer to 7 is dropped.
    const auto loaded = [this, request = ++m_request](const std::string&, const Ref<CutsceneRoot>& cutscene) {
        OnCutsceneLoaded(request, cutscene);
    };
    CinemaResManager::GetInstance().LoadCutsceneRes(cinema->res(), Bind(this, loaded));
    return true;
}

void CinemaManager::PreloadCutscene(std::int32_t id) {
    const Config::CfgCutsceneInfo* const cinema = GetCfgCutsceneInfo(id);
    if (cinema && MiniClientResManager::GetInstance().CheckCutsceneRes(cinema->res(), true))
        CinemaResManager::GetInstance().LoadCutsceneRes(cinema->res(), {});
}

void CinemaManager::OnCutsceneLoaded(std::uint32_t request, const Ref<CutsceneRoot>& loaded) {
    if (request != m_request)
        return;
    // A failed load and a resource without CutsceneInfo are treated alike.
    m_curCutsceneInfo = loaded ? loaded->GetComponent<CutsceneInfo>() : nullptr;
    if (!m_curCutsceneInfo) {
        PlayCutsceneFail();
        return;
    }
    m_curCutsceneInfo->isShown = true;
    if (const Ref<engine::Timeline>& timeline = m_curCutsceneInfo->cutscene())
        m_finished = timeline->finished.Subscribe(Bind(this, [this](engine::Timeline&) { OnCutsceneFinished(); }));
    // The handler is taken out before it is called and so runs once. It comes before
    // LoadDependRes, so that players it has put in place are there when the dependent resources
    // are loaded.
    std::exchange(onCutsceneStart, {})(*m_curCutsceneInfo);
    // The handler may have ended this cutscene, and then m_curCutsceneInfo may be empty.
    if (request != m_request)
        return;
    m_curCutsceneInfo->LoadDependRes();
    m_cutsceneStateType = ECutsceneStateType::ECutsceneState_Wait;
}

void CinemaManager::CloseLoading() {
    m_waitCloseCinemaLoadingFrame = 0;
    ShowPanel(Panel_CinemaLoading, false);
}

void CinemaManager::OnUpdate(float /*frameTime*/) {
    // Counts updates, with 0 for no countdown. ReallyPlayCutscene sets the number after this line
    // has run, so a 3 closes the panel in the third update after that.
    if (m_waitCloseCinemaLoadingFrame > 0 && --m_waitCloseCinemaLoadingFrame == 0)
        CloseLoading();
    // Asked in each update while waiting. A pause leaves the waiting state, so a paused cutscene
    // does not start from here.
    if (m_cutsceneStateType == ECutsceneStateType::ECutsceneState_Wait && m_curCutsceneInfo &&
        m_curCutsceneInfo->isLoaded())
        ReallyPlayCutscene();
}

void CinemaManager::ReallyPlayCutscene() {
    // ContinueCurCutscene comes here too, so a cutscene that is already playing must not be
    // started a second time.
    if (m_curCutsceneID == 0 || m_cutsceneStateType == ECutsceneStateType::ECutsceneState_Playing)
        return;
    if (!m_curCutsceneInfo) {
        PlayCutsceneFail();
        return;
    }
    // The loading panel may stay for some frames over the beginning; a setting of 0 or less closes
    // it at once.
    m_waitCloseCinemaLoadingFrame = SettingMgr::GetInstance().close_cinemaloading_frame();
    if (m_waitCloseCinemaLoadingFrame <= 0)
        CloseLoading();
    // Set before the world is hidden and the handler runs, so that a Clear from the handler knows
    // it has to show the world again.
    m_cutsceneStateType = ECutsceneStateType::ECutsceneState_Playing;
    ShowPanel(Panel_Cinema, true);
    ShowWorld(false);
    const std::uint32_t request = m_request;
    engine::Guarded(onCutsceneStaPlay.Name(), std::exchange(onCutsceneStaPlay, {}));
    // Whoever heard of it may have ended it.
    if (request != m_request)
        return;
    // ContinueCurCutscene takes an active object as the sign that the cutscene has begun, so this
    // waits for the handler.
    m_curCutsceneInfo->GetObject().SetActive(true);
    if (const Ref<engine::Timeline>& timeline = m_curCutsceneInfo->cutscene())
        timeline->Play();
    else
        OnCutsceneFinished();
}

// Asks the timeline itself, so this is false while the cutscene loads or waits, even though
// PlayCutscene would refuse another one.
bool CinemaManager::isPlaying() const {
    return m_curCutsceneInfo && m_curCutsceneInfo->cutscene() &&
           m_curCutsceneInfo->cutscene()->State() == engine::TimelineState::Playing;
}

void CinemaManager::PauseCurCutscene() {
    if (!m_curCutsceneInfo || !m_curCutsceneInfo->cutscene())
        return;
    // Before the start this also keeps OnUpdate from beginning; ContinueCurCutscene then does it.
    m_cutsceneStateType = ECutsceneStateType::ECutsceneState_Paused;
    m_curCutsceneInfo->cutscene()->Pause();
}

void CinemaManager::ContinueCurCutscene() {
    if (!m_curCutsceneInfo || !m_curCutsceneInfo->cutscene())
        return;
    // It was paused before it had begun.
    if (!m_curCutsceneInfo->GetObject().IsActive()) {
        ReallyPlayCutscene();
        return;
    }
    m_cutsceneStateType = ECutsceneStateType::ECutsceneState_Playing;
    m_curCutsceneInfo->cutscene()->Play();
}

void CinemaManager::SkipCutScene() {
    if (!m_curCutsceneInfo || !m_curCutsceneInfo->cutscene())
        return;
    engine::Timeline& timeline = *m_curCutsceneInfo->cutscene();
    const float next = m_curCfgCutsceneInfo->skip_time();
    // Jumps if the mark lies ahead and before the end, and stops otherwise. With a mark at 20 and
    // a length of 60, a skip at 5 goes to 20, and another one at 25 stops.
    if (next > timeline.RunningTime() && next < timeline.Duration())
        timeline.SetRunningTime(next);
    else
        timeline.Stop();
}

void CinemaManager::StopCurCutscene() {
    if (m_curCutsceneInfo && m_curCutsceneInfo->cutscene())
        m_curCutsceneInfo->cutscene()->Stop();
}

void CinemaManager::OnCutsceneFinished() {
    // The id has to be read before ClearCutsceneData sets it to 0.
    SceneRequests::FinishCinema(m_curCutsceneID);
    // Taken out now, which leaves the member free for a cutscene that the handler may start.
    const OnCutsceneEventHandler finished = std::exchange(onCutsceneFinished, {});
    const bool hasOtherMusic = m_curCutsceneInfo->changeSceneBgMusic;
    ClearCutsceneData();
    ShowWorld(true);
    // It may have been stopped before it began.
    CloseLoading();
    if (hasOtherMusic)
        SceneMusic::Play();
    ClearCutsceneRes();
    // Last, since another cutscene may begin with it.
    engine::Guarded(finished.Name(), finished);
}

// Both callers come here before the world is hidden, so there is nothing to show again. Whoever
// waits for the end still hears of it, but SceneRequests is not told.
void CinemaManager::PlayCutsceneFail() {
    const OnCutsceneEventHandler finished = std::exchange(onCutsceneFinished, {});
    ClearCutsceneData();
    CloseLoading();
    engine::Guarded(finished.Name(), finished);
}

void CinemaManager::Clear() {
    if (m_curCutsceneID == 0)
        return;
    // Read before ClearCutsceneData resets the state. The comparison depends on the order in which
    // the states are declared.
    const bool hasBegun = m_cutsceneStateType >= ECutsceneStateType::ECutsceneState_Playing;
    // A cleared cutscene drops its finish handler without calling it.
    onCutsceneFinished = {};
    ClearCutsceneData();
    if (hasBegun)
        ShowWorld(true);
    ClearCutsceneRes();
    CloseLoading();
}

void CinemaManager::ClearCutsceneData() {
    // Makes the callbacks of the old request out of date, including a load that is still on its
    // way.
    ++m_request;
    onCutsceneStart = {};
    onCutsceneStaPlay = {};
    m_curCfgCutsceneInfo = nullptr;
    m_cutsceneStateType = ECutsceneStateType::ECutsceneState_None;
    m_curCutsceneID = 0;
    // Undoes the mark that PlayCutscene set. The finish handler is not emptied here, since each
    // way of ending treats it differently.
    LetWatch(false);
}

void CinemaManager::ClearCutsceneRes() {
    m_finished = {};
    m_curPlayVoiceInfoList.clear();
    // The member is emptied first, so that requests arriving during the clearing find no cutscene
    // and do nothing.
    if (const Ref<CutsceneInfo> cutscene = std::exchange(m_curCutsceneInfo, {})) {
        cutscene->Clear();
        CinemaResManager::GetInstance().DestoryCutscene(std::string(cutscene->GetObject().Name()));
    }
    // Whatever speed the cutscene has left behind, the game goes on at the normal one.
    engine::Clock::SetTimeScale(1);
    for (const char* const panel : {Panel_Cinema, Panel_CinemaDialog, Panel_CinemaCaption, Panel_Aside})
        ShowPanel(panel, false);
}

void CinemaManager::ShowWorld(bool isShown) {
    CameraControl::Tell<&CameraControl::HideWorld>(EWorldHider::Cutscene, !isShown);
    EntitiesForWorld::Get().ShowShadows(isShown);
}

void CinemaManager::OnLoadSceneFinished() {
    const std::int32_t id = CurrentScene().client().cinema_id();
    ClientDataManager& played = ClientDataManager::GetInstance();
    // Marked as played when its loading begins, not at its end. A refused cutscene stays unmarked
    // and is tried again after the next scene load. An id of 0 stands for none.
    if (id != 0 && !played.IsCinemaPlayed(id) && PlayCutscene(id))
        played.SetCinemaData(id);
}

// What a cutscene asks for.

void CinemaManager::OnPlayBgMusicEvent(int id) {
    if (!m_curCutsceneInfo)
        return;
    // The mark makes OnCutsceneFinished start the scene's own music again.
    m_curCutsceneInfo->changeSceneBgMusic = true;
    SceneMusic::Change(id);
}

void CinemaManager::OnStopBgMusicEvent() {
    if (!m_curCutsceneInfo)
        return;
    m_curCutsceneInfo->changeSceneBgMusic = true;
    SceneMusic::Stop();
}

void CinemaManager::OnPlayAsideEvent(int aside_id) {
    if (!m_curCutsceneInfo)
        return;
    // The timeline stands still from here until ContinueCurCutscene is called.
    PauseCurCutscene();
    CallLuaMethodManager::PlayCutsceneAside(aside_id);
}

void CinemaManager::OnPlayDialogeEvent(int dialoge_id) {
    if (!m_curCutsceneInfo)
        return;
    PauseCurCutscene();
    CallLuaMethodManager::PlayCutsceneDialoge(dialoge_id);
}

void CinemaManager::OnPlayCaptionEvent(int caption_id, bool active) {
    // Showing goes through Lua, which gets the caption's id, while hiding needs no id and closes
    // the panel directly.
    if (m_curCutsceneInfo && active)
        CallLuaMethodManager::PlayCutsceneCaption(caption_id);
    else if (m_curCutsceneInfo)
        ShowPanel(Panel_CinemaCaption, false);
}

void CinemaManager::OnShowPanel(const std::string& panel_name, bool active, int param) {
    if (m_curCutsceneInfo)
        CallLuaMethodManager::ShowPanel(panel_name, active ? 1 : 0, param);
}

}
