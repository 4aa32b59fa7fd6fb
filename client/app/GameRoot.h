#pragma once

#include "client/core/base/OmbrinGame.h"
#include "engine/life/Delegate.h"

namespace Ombrin {

// Takes the client from its first frame to the login state, one step after the other, and steps the game from then on.
//
//     Started             the loading panel shows, the channel SDK starts
//     OnSDKInitialized    the start-up configuration looks for the channel
//     StartGame           the films play, where there are any
//     InitStart3          the launch state; the configuration looks for the servers
//     LoadUpdateConfEnd   the update controller brings everything up to date
//     OnUpdateEnd         GameInitController makes the services and managers
//     InitEnd             the main loop runs; the scripts start and learn the start-up values; the first panels open
//     EnterLogin          the login state; the settings reach those who go by them
class GameRoot final : public OmbrinGame {
public:
    // After the network, so that the game sees a frame's messages in that frame.
    static constexpr int Order = 1;

    void Started() override;
    // The main loop, in its fixed order, once everything is initialised.
    void EachFrame() override;
    void FocusChanged(bool hasFocus) override;
    void Quitting() override;

    void StartGame() override;
    void SetChannelUrl2Lua(const std::string& channel_path) override;
    void OnUpdateEnd() override;
    void OnQuitGame() override;
    void AndroidCheckServiceRuning() override;
    void SetAvatarLightStatus(bool show) override;
    void SetBackGroundFrameRate() override;

private:
    engine::Task OnSDKInitialized();
    void InitStart2();
    void InitStart3();
    void LoadUpdateConfEnd(int errCode);
    void InitEnd();
    // In stages, with a pause before each when the channel wants a log of them.
    engine::Task InitAsync();
    void StartScripts();
    void LoadScripts();
    void TellStartValues();
    void EnterLogin();
    void GoBack();
    // Goes on when the packaged film ends; at once when there is none.
    void PlayFilm(const std::string& film, bool useInterface, engine::Delegate<void()> next);

    bool m_inited = false;
    // The servers are known.
    bool m_srvInfoInited = false;
};

}
