#pragma once

#include "client/core/base/BaseManager.h"
#include "client/world/cutscenes/CinemaVoiceInfo.h"
#include "client/world/cutscenes/CutsceneInfo.h"
#include "schema/config/cinema.pb.h"

namespace Ombrin::Common {

// Plays cutscenes, one at a time: from the request, over the loading of all that appears in it, to the end, which gives
// the player his world back and tells the server.
class CinemaManager : public Singleton<CinemaManager> {
public:
    // The loaded cutscene, before anybody appears in it; and the moments when it begins and has ended. The last one
    // also comes when it can't be loaded.
    using OnCutsceneStaEventHandler = engine::Delegate<void(const CutsceneInfo&)>;
    using OnCutsceneEventHandler = engine::Delegate<void()>;

    // False when another one is current, when there is no such cutscene, or its packages are missing: nobody is called
    // then.
    bool PlayCutscene(std::int32_t id, OnCutsceneStaEventHandler cutsceneStart = {},
                      OnCutsceneEventHandler cutsceneStaPlay = {}, OnCutsceneEventHandler cutsceneFinished = {});
    // With players in it whom the scripts know by `param`.
    void PlayCinemaNotice(std::int32_t id, const std::string& param);
    // So that it can begin at once later.
    void PreloadCutscene(std::int32_t id);

    // These do nothing without a cutscene.
    void ReallyPlayCutscene();
    void PauseCurCutscene();
    void ContinueCurCutscene();
    // To where its author lets it go on, or to its end.
    void SkipCutScene();
    void StopCurCutscene();
    bool EnableSkipCurCutscene() const { return !m_curCfgCutsceneInfo || m_curCfgCutsceneInfo->enable_skip(); }
    bool isPlaying() const;

    // What a player of this class, with such a weapon, has in the place of an author's clip or voice.
    std::string GetPlayerRealAnimRes(int style, int weapon_occu, const std::string& animName) const;
    std::string GetPlayerRealVoiceRes(int style, const std::string& voiceName) const;
    void PlayCinemaVoice(int style, const std::string& voiceName, const engine::Ref<engine::AudioSource>& source);

    // What a cutscene asks for while it plays.
    void OnPlayBgMusicEvent(int id);
    void OnStopBgMusicEvent();
    void OnPlayAsideEvent(int aside_id);
    void OnPlayDialogeEvent(int dialoge_id);
    void OnPlayCaptionEvent(int caption_id, bool active);
    void OnShowPanel(const std::string& panel_name, bool active, int param);

    void OnUpdate(float frameTime) override;
    // Whatever plays is over, and nobody is told.
    void Clear() override;

protected:
    void OnInit() override;

private:
    enum class ECutsceneStateType {
        ECutsceneState_None,
        ECutsceneState_Loading,
        ECutsceneState_Wait,
        ECutsceneState_Playing,
        ECutsceneState_Paused,
    };

    static const Config::CfgCutsceneInfo* GetCfgCutsceneInfo(std::int32_t id);
    void OnCutsceneLoaded(std::uint32_t request, const engine::Ref<CutsceneRoot>& loaded);
    static void ReplacePlayers(const CutsceneInfo& cutscene, const std::string& param);
    void OnCutsceneFinished();
    void PlayCutsceneFail();
    void OnLoadSceneFinished();
    void CloseLoading();

    void ClearCutsceneData();
    void ClearCutsceneRes();
    // The game camera and the shadows.
    static void ShowWorld(bool isShown);

    OnCutsceneStaEventHandler onCutsceneStart;
    OnCutsceneEventHandler onCutsceneStaPlay, onCutsceneFinished;
    std::int32_t m_curCutsceneID = 0;
    // Grows with each request: what loads for an earlier one comes too late.
    std::uint32_t m_request = 0;
    int m_waitCloseCinemaLoadingFrame = 0;
    const Config::CfgCutsceneInfo* m_curCfgCutsceneInfo = nullptr;
    engine::Ref<CutsceneInfo> m_curCutsceneInfo;
    engine::Subscription m_finished;
    ECutsceneStateType m_cutsceneStateType = ECutsceneStateType::ECutsceneState_None;
    std::vector<std::unique_ptr<CinemaVoiceInfo>> m_curPlayVoiceInfoList;
};

}
