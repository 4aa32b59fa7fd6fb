/*
 * Holds panel names as compile-time constants, so that code names a panel by an identifier the
 * compiler checks instead of repeating its text. They convert to the std::string that
 * PanelServices::ShowUIPanel and PreloadPanel take. The compiler cannot check the texts
 * themselves, so one changed here has to be changed in the panel configuration too.
 */
#pragma once

// The panels that native code opens, by their names in the panel configuration.
namespace Ombrin::PanelConst {

inline constexpr const char* Panel_Login = "LoginPanel";
// Here and in the next constant the text says "Player" where the identifier says "Role", so search
// for both.
inline constexpr const char* Panel_CreateRole = "CreatePlayerPanel";
inline constexpr const char* Panel_SelectRole = "SelectPlayerPanel";
inline constexpr const char* Panel_Connecting = "ConnectingPanel";
inline constexpr const char* Panel_MainWindow = "MainWindowPanel";
inline constexpr const char* Panel_MainInterface = "MainInterfacePanel";
inline constexpr const char* Panel_GMPanel = "GMPanel";
inline constexpr const char* Panel_HeadName = "HeadNamePanel";
inline constexpr const char* Panel_ScreenFx = "ScreenFxPanel";
inline constexpr const char* Panel_Head = "HeadPanel";
inline constexpr const char* Panel_Bubble = "BubblePanel";
inline constexpr const char* Panel_OperationActivity = "OperationActivityPanel";
inline constexpr const char* Panel_CinemaLoading = "CinemaLoadingPanel";
inline constexpr const char* Panel_Cinema = "CinemaPanel";
inline constexpr const char* Panel_CinemaDialog = "CinemaDialogPanel";
inline constexpr const char* Panel_CinemaCaption = "CinemaCaptionPanel";
inline constexpr const char* Panel_Aside = "AsidePanel";
inline constexpr const char* Panel_Guide = "GuidePanel";
inline constexpr const char* Panel_Video = "VideoPanel";
inline constexpr const char* Panel_MsgCode = "MsgCodePanel";
inline constexpr const char* Panel_ScreenEffect = "ScreenEffectPanel";
inline constexpr const char* Panel_PowerSaving = "PowerSavingPanel";
// Has no Panel_ in front, so a search for that prefix misses it.
inline constexpr const char* WaitChangeScene = "WaitChangeScenePanel";
inline constexpr const char* Panel_PPTStart = "PPTStartPanel";

}
