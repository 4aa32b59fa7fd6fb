#pragma once

#include "client/core/neighbours/LoadingServices.h"
#include "client/lua/binding/LuaCalls.h"

namespace Ombrin {

// Calls that only concern scripts that asked for them.
enum ECallLuaMethodType {
    ECLM_None,
    ECLM_OnJoystickMoveSta,
    ECLM_OnJoystickMoveEnd,
    ECLM_DoJoystickMoveEnd,
    ECLM_OnStopFindingPath,
    ECLM_UseSkillBySlot,
    ECLM_MoveCallBack,
    ECLM_Count,
};

// How a cutscene shows the player in place of its own model.
struct CinemraReplaceInfo {
    int m_Occu = 0;
    int m_ShenbingID = 0;
    int m_FashionID = 0;

    bool operator==(const CinemraReplaceInfo&) const = default;
};

// The functions of the scripts' module "CallMethodFromCS", with their types. Without the scripts or the function a call
// does nothing and a question gets its type's default; what a script raises comes out as a LuaError.
class CallLuaMethodManager {
    using Ids = std::vector<std::int32_t>;
    using Text = const std::string&;

public:
    // The gate of the calls above: scripts open and close it by type. Types that are none are ignored.
    static void Register(int type, bool isWanted);
    static void OnCallLuaMethod(int type, const engine::Value& args = {});
    // A function that is known only by its name gets all arguments as one array.
    static void CallLuaMethodToLua(Text func_name, const engine::ValueList& args) { Tell(func_name.c_str(), args); }

    // Shows the player a message by its code.
    static void ParseMsgCode(int msgId, const engine::ValueList& args = {}) { Tell("ParseMsgCode", msgId, args); }
    // True for 0, success; the player sees any other code.
    static bool ParseReturnCode(int msgId, const engine::ValueList& args = {});
    static void LostConnectionPrompt(bool check_update);

    // The loading screen. Without the right to change its background it gets no name, and isShowTips stays as it is.
    static std::string GetLoadingBgTexPath(int sceneID, bool& isShowTips, Text preBgTexPath);
    static std::string GetPreLoadingBgTexPath() { return Background("GetPreLoadingBgTexPath"); }
    static std::string GetLoadingBgTexPathByLevel(int level) { return Background("GetLoadingBgTexPathByLevel", level); }
    static std::string GetRandomLoadingTip() { return Ask<std::string>("GetRandomLoadingTip"); }
    static void ResetLoadingTips() { Tell("ResetLoadingTips"); }
    static std::string GetMiniDownloadAllTip() { return Ask<std::string>("GetMiniDownloadAllTip"); }
    static std::string GetMiniDownloadSceneTip() { return Ask<std::string>("GetMiniDownloadSceneTip"); }

    // The settings that suit the device.
    static void SystemSettingInitFixed(int g_lvl, int p_max, int p_cur) {
        Tell("SystemSettingInitFixed", g_lvl, p_max, p_cur);
    }
    static void SystemSettingInitGraphic(int color_grading, float resolution_scale, int s_anti, int fx_level,
                                         bool enable_depth, bool enable_bloom, bool enable_motion) {
        Tell("SystemSettingInitGraphic", color_grading, resolution_scale, s_anti, fx_level, enable_depth, enable_bloom,
             enable_motion);
    }
    static void SystemSettingInitBloomLimitByLevel(int level) { Tell("SystemSettingInitBloomLimitByLevel", level); }
    static double GetMemoryCount() { return Ask<double>("GetMemoryCount"); }

    // NPCs, tasks and talk.
    static bool IsTriggerStatusOpen(Text trigger_id) { return Ask<int>("IsTriggerStatusOpen", trigger_id) == 1; }
    static bool HasNpcFunction(int sheetID) { return Ask<int>("HasNpcFunction", sheetID) == 1; }
    static bool IsFunctionNPC(int sheetID, int& funcId);
    static void OpenNPCFunc(int npcSheetID, int funcID) { Tell("OpenNPCFunc", npcSheetID, funcID); }
    static void OpenClientNPC(int npcSheetID, int funcID) { Tell("OpenClientNPC", npcSheetID, funcID); }
    static void OpenNPC(int entityID, int funcID) { Tell("OpenNPC", entityID, funcID); }
    static void StopDialogAction(int npcSheetID, int taskID) { Tell("StopDialogAction", npcSheetID, taskID); }
    static void CloseUICheckTaskAutoTrack() { Tell("CloseUICheckTaskAutoTrack"); }
    static void StopTaskAutoTrack() { Tell("StopTaskAutoTrack"); }
    static void PauseTaskAutoTrack() { Tell("PauseTaskAutoTrack"); }
    static void RecoverTaskAutoTrack(bool force) { Tell("RecoverTaskAutoTrack", force); }
    static void StopUserFollow() { Tell("StopUserFollow"); }
    static void CreateBubbleAlone(int id, int id2) { Tell("ShowTalkAlone", id, id2); }
    static void ShowTalkAlone(int entity_id, int bubble_id) { Tell("ShowTalkAlone", entity_id, bubble_id); }
    static void CreateBubbleTalk(int id) { Tell("CreateBubbleTalk", id); }
    static void PlayAside(int id) { Tell("ShowAside", id); }
    static void PlayCutsceneAside(int id) { Tell("PlayCutsceneAside", id); }
    static void PlayCutsceneDialoge(int id) { Tell("PlayCutsceneDialoge", id); }
    static void PlayCutsceneCaption(int id) { Tell("PlayCutsceneCaption", id); }

    // The interface.
    static void OnClickTextEvent(Text paramStr, engine::Vector3 screenPosition) {
        Tell("OnClickTextEvent", paramStr, screenPosition.x, screenPosition.y, screenPosition.z);
    }
    static void ShowPanel(Text name, int active, int param) { Tell("ShowPanel", name, active, param); }
    static void OpenClickSelectPanel() { Tell("OpenClickSelectPanel"); }
    static void ShowHudSkill() { Tell("ShowHudSkill"); }
    static void OnClickGuide() { Tell("OnClickGuide"); }
    static void OnHideGuide() { Tell("OnHideGuide"); }
    static void ResetEffectPosition() { Tell("ResetEffectPosition"); }
    static void UserBuffEffectChange(const Ids& effects) { Tell("UserBuffEffectChange", effects); }

    // The player. Level and VIP level are those of the player's entity while the scripts know none.
    static int GetUserLevel();
    static int GetUserVipLevel();
    static bool IsMountOpen() { return Ask<bool>("IsMountOpen"); }
    static bool IsUserGather() { return Ask<bool>("IsUserGather"); }
    static bool IsSelfRovazeriServer() { return Ask<bool>("IsRovazeriServerEx"); }
    static float GetPetSpeed() { return Ask<float>("GetPetSpeed"); }
    static int GetPetJie() { return Ask<int>("GetPetJie"); }
    static int GetYuanBao() { return Ask<int>("GetYuanBao"); }
    static int GetCurrServerOpenTime() { return Ask<int>("GetCurrServerOpenTime"); }
    static int GetUserZhuanShengLv() { return Ask<int>("GetUserZhuanShengLv"); }
    static int GetUserBangPaiTitle() { return Ask<int>("GetUserBangPaiTitle"); }
    static int GetTeamID() { return Ask<int>("GetTeamID"); }
    static int GetUserActiveOccu() { return Ask<int>("GetUserActiveOccu"); }
    static int GetUserPower() { return Ask<int>("GetUserPower"); }
    static int GetChargePrice(int charge_id) { return Ask<int>("GetChargePrice", charge_id); }
    static std::int64_t GetUserBangPaiID() { return Ask<std::int64_t>("GetUserBangPaiID"); }
    static std::string GetUserBangPaiName() { return Ask<std::string>("GetUserBangPaiName"); }
    static Ids GetCanGatherList(float radius) { return Ask<Ids>("GetCanGatherList", radius); }

    // Cutscenes.
    static Ids GetCinemaReplayRoleIDList(Text key, int count) {
        return Ask<Ids>("GetCinemaReplayRoleIDList", key, count);
    }
    static std::vector<CinemraReplaceInfo> GetCinemraReplaceInfo(Text key);
    // The state machine of a role's animations, and the costume that goes with it; 0 for none.
    static int GetDongbuSimpleAniFsm(int occu, int shenbing_id, int gender_id, int wing_id, Text model_id,
                                     int& fashionID);

private:
    static constexpr const char* Module = "CallMethodFromCS";

    template <class... Args>
    static void Tell(const char* function, const Args&... args) {
        Voltis::Util::Call(Module, function, args...);
    }
    template <class R, class... Args>
    static R Ask(const char* function, const Args&... args) {
        return Voltis::Util::Invoke<R>(Module, function, args...);
    }
    template <class... Args>
    static std::string Background(const char* function, const Args&... args) {
        return LoadingServices::s_EnableChangeBg ? Ask<std::string>(function, args...) : std::string();
    }
};

}
