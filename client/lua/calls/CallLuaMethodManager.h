/*
 * Gives native code typed access to script functions that are found by name. The plain ones are
 * constant function objects, each a script name with a signature, that are called like functions.
 * The others are methods, because they unpack an answer, add a fallback, give default arguments or
 * ask a switch first. Events of ECallLuaMethodType go through OnCallLuaMethod, which drops them
 * until Register has opened their gate. The compiler checks a call against the signature here but
 * not against the script, so a change of name, order or type has to be made on both sides.
 */
#pragma once

#include "client/lua/calls/ScriptFunction.h"

namespace Ombrin {

// Calls that only concern scripts that asked for them.
enum ECallLuaMethodType {
    // The numbers matter beyond this enumeration: scripts register by them, and they index both
    // the flags and the names in CallLuaMethodManager.cpp. A new type goes just before ECLM_Count
    // and gets its name there at the same place. ECLM_None is never forwarded, even if its gate is
    // opened.
    ECLM_None,
    ECLM_OnJoystickMoveSta,
    ECLM_OnJoystickMoveEnd,
    ECLM_DoJoystickMoveEnd,
    ECLM_OnStopFindingPath,
    ECLM_UseSkillBySlot,
    // The one type whose script function gets the argument of OnCallLuaMethod.
    ECLM_MoveCallBack,
    // The length of the arrays and the first number that is refused, so it must stay last.
    ECLM_Count,
};

// How a cutscene shows the player in place of its own model.
struct CinemraReplaceInfo {
    // The three numbers stand in the order in which the script lists them; GetCinemraReplaceInfo
    // fills them by position.
    int m_Occu = 0;
    int m_ShenbingID = 0;
    int m_FashionID = 0;

    bool operator==(const CinemraReplaceInfo&) const = default;
};

// The scripts' module "CallMethodFromCS", and the only door to it: a row for each function, with its types. Without the
// scripts or the function a call does nothing and a question gets its type's default. So it is when the scripts raise
// something, which is logged: callers never see it.
class CallLuaMethodManager {
    // These names are private: other code can call the rows but cannot spell their types with
    // them. Text and Values are references, so a row's arguments are not copied on their way into
    // the call.
    template <class Signature>
    using Function = CallbackFunction<Signature>;
    using Ids = std::vector<std::int32_t>;
    using Text = const std::string&;
    using Values = const engine::ValueList&;

public:
    // The gate of the calls above: scripts open and close it by type. Types that are none are ignored.
    static void Register(int type, bool isWanted);
    // Can be called whether or not a script cares, as a closed gate returns before any script is
    // reached.
    static void OnCallLuaMethod(int type, const engine::Value& args = {});
    // A function that is known only by its name gets all arguments as one array.
    static void CallLuaMethodToLua(Text func_name, Values args) { Function<void(Values)>{func_name.c_str()}(args); }

    // Shows the player a message by its code.
    static void ParseMsgCode(int msgId, Values args = {}) { Function<void(int, Values)>{"ParseMsgCode"}(msgId, args); }
    // True for 0, success; the player sees any other code.
    static bool ParseReturnCode(int msgId, Values args = {});
    static void LostConnectionPrompt(bool check_update);
    // A signature cannot hold default arguments, so callers give all four and pass an empty list
    // for an event without data. ParseMsgCode, being a method, lets its list be left out.
    static constexpr Function<void(int eventId, bool isImmediately, float timeLock, Values)> PushClientEvent{
        "PushClientEvent"};

    // The start and the end.
    static constexpr Function<void(Text url)> OnAppropriateIconGotten{"OnAppropriateIconGotten"};
    // Tells the scripts rather than asking them, whatever the name suggests: the flag goes in and
    // nothing comes back.
    static constexpr Function<void(bool)> IsXjUser{"IsXjUser"};
    static constexpr Function<void(Text id, int minClient, int maxClient, int minResources, int maxResources)>
        SetServerLimit{"SetServerLimit"};
    // Two switches, as texts: optimized control of animations, and pools of entities.
    static constexpr Function<engine::ValueList()> GetGameModuleOptimize{"GetGameModuleOptimize"};
    static constexpr Function<void()> OnQuitGame{"OnQuitGame"};

    // The login.
    static constexpr Function<void()> LoginFail{"LoginFail"};
    static constexpr Function<void()> InitSelectPlayerPanel{"InitSelectPlayerPanel"};
    static constexpr Function<void()> OnSwitchLogout{"OnSwitchLogout"};
    static constexpr Function<void(std::uint32_t gameId)> SetGameID{"SetGameID"};
    // The flag is a number, and in Lua 0 counts as true. The script has to compare it with 1
    // instead of testing it as a condition.
    static constexpr Function<void(int isLoggedIn)> SetSDKLoginState{"SetSDKLoginState"};
    static constexpr Function<void(int seconds)> SetServerTime{"SetServerTime"};
    static constexpr Function<void(int level)> SetWorldLevel{"SetWorldLevel"};
    static constexpr Function<void(int isGameMaster)> OnShowGMBtn{"OnShowGMBtn"};
    // The zone comes first here, but SetCurGateWayId starts with the gateway. All of them are
    // ints, so the compiler does not notice a swap or a mix-up.
    static constexpr Function<void(int zoneId, int mainGameId)> SetCampRoom{"SetCampRoom"};
    static constexpr Function<void(int gatewayId, int mainGameId)> SetCurGateWayId{"SetCurGateWayId"};
    static constexpr Function<void(int zoneId)> SetCampRoomBgServerZoneId{"SetCampRoomBgServerZoneId"};
    // A real boolean, unlike the numeric flags of SetSDKLoginState and OnShowGMBtn, so the script
    // can test it directly.
    static constexpr Function<void(bool isBetweenServers)> KuaFuOpenState{"KuaFuOpenState"};
    // Encoded records.
    static constexpr Function<void(Text entity)> CreateUserEntity{"CreateUserEntity"};
    // A std::string becomes a Lua string with its length, so zero bytes inside the record survive.
    static constexpr Function<void(Text numbers)> OnUpdateUserNumerical{"OnUpdateUserNumerical"};

    // The platform. Flags are 1 or 0.
    static constexpr Function<void(int returnCode, Text bill, int chargeId)> ChargeReadySuc{"ChargeReadySuc"};
    static constexpr Function<void(int isBound, int isNew)> OnBindStateBack{"OnBindStateBack"};
    static constexpr Function<void()> OnCustomHeadUploaded{"OnCustomHeadUploaded"};
    static constexpr Function<void()> TakePhotoSuc{"TakePhotoSuc"};
    static constexpr Function<void()> BeginRecording{"BeginRecording"};
    // The file's id and the spoken words are both texts, so only their order, with the seconds
    // between them, tells them apart.
    static constexpr Function<void(int status, Text fileId, int seconds, Text said)> OnSpeechToText{"OnSpeechToText"};

    // Packages that are still missing. Flags are 1 or 0.
    static constexpr Function<void(int isMini)> OnMiniClientInit{"OnMiniClientInit"};
    static constexpr Function<void(int netState)> OnMiniClientNetStateChange{"OnMiniClientNetStateChange"};
    static constexpr Function<void()> OnMiniClientUpdateEnd{"OnMiniClientUpdateEnd"};
    static constexpr Function<void(int isRefusedResume)> MiniClientLocalSpaceNotEnough{"MiniClientLocalSpaceNotEnough"};
    // Names a panel, where ShowMiniClientSceneResTips gives a size at the end instead. The two
    // flags have the same order in both.
    static constexpr Function<void(Text panel, int isPaused, int isLocalNetwork)> ShowMiniClientUIResTips{
        "ShowMiniClientUIResTips"};
    static constexpr Function<void(int isPaused, int isLocalNetwork, std::uint32_t size)> ShowMiniClientSceneResTips{
        "ShowMiniClientSceneResTips"};
    static constexpr Function<void()> OnMiniSceneResDownloadFail{"OnMiniSceneResDownloadFail"};
    static constexpr Function<void(int reason)> LoadSceneFailed{"LoadSceneFailed"};
    // Without the scripts this is an empty text, so a caller has to be ready to show none.
    static constexpr Function<std::string()> GetMiniDownloadAllTip{"GetMiniDownloadAllTip"};
    static constexpr Function<std::string()> GetMiniDownloadSceneTip{"GetMiniDownloadSceneTip"};

    // The loading screen. Without the right to change its background it gets no name, and isShowTips stays as it is.
    static std::string GetLoadingBgTexPath(int sceneID, bool& isShowTips, Text preBgTexPath);
    // Empty both when changing the background is switched off and when the scripts give no name,
    // so a caller cannot tell the two apart.
    static std::string GetPreLoadingBgTexPath();
    static std::string GetLoadingBgTexPathByLevel(int level);
    // Does not depend on the background switch: the scripts are asked for a tip even where the
    // background may not change.
    static constexpr Function<std::string()> GetRandomLoadingTip{"GetRandomLoadingTip"};
    static constexpr Function<void()> ResetLoadingTips{"ResetLoadingTips"};

    // The settings that suit the device.
    static constexpr Function<void(int g_lvl, int p_max, int p_cur)> SystemSettingInitFixed{"SystemSettingInitFixed"};
    // Scripts receive these seven by position. A new one belongs at the end, since one in the
    // middle would shift all that follow. The last three are booleans, the rest numbers.
    static constexpr Function<void(int color_grading, float resolution_scale, int s_anti, int fx_level,
                                   bool enable_depth, bool enable_bloom, bool enable_motion)>
        SystemSettingInitGraphic{"SystemSettingInitGraphic"};
    static constexpr Function<void(int level)> SystemSettingInitBloomLimitByLevel{"SystemSettingInitBloomLimitByLevel"};
    // 0 also stands for no answer, so it should not be taken for a measured amount.
    static constexpr Function<double()> GetMemoryCount{"GetMemoryCount"};
    // Neither this nor RecoverSetting passes anything on, so what is lowered and what is restored
    // is up to the scripts.
    static constexpr Function<void()> SilentlyLower{"SilentlyLower"};
    static constexpr Function<void()> RecoverSetting{"RecoverSetting"};
    // Names of effects.
    static constexpr Function<engine::ValueList(int bloom, int color, int depth)> GetPostName{"GetPostName"};

    // What entities show above their heads, and what becomes of them.
    static constexpr Function<void(int sheetId, int entityId)> AddClientHeadInfo{"AddClientHeadInfo"};
    // The sheet's id comes before the entity's, as in AddClientHeadInfo. The rows that follow know
    // the entity by its own id alone.
    static constexpr Function<void(int sheetId, int entityId, bool isValid)> InitClientHeadInfo{"InitClientHeadInfo"};
    // The spelling is part of the name by which the script function is found. Correcting it only
    // here would make the call do nothing.
    static constexpr Function<void(int entityId)> DestoryClientHeadInfo{"DestoryClientHeadInfo"};
    static constexpr Function<void(int entityId, int flag)> ShieldClientEntityHeadInfo{"ShieldClientEntityHeadInfo"};
    static constexpr Function<void(int entityId)> AddEntityHeadInfo{"AddEntityHeadInfo"};
    static constexpr Function<void(int entityId)> RemoveEntityHeadInfo{"RemoveEntityHeadInfo"};
    static constexpr Function<void(int entityId)> RemoveEntity{"RemoveEntity"};
    static constexpr Function<void(int itemSheetId)> ItemFlyBag{"ItemFlyBag"};
    static constexpr Function<void(int entityId, int isDead)> UpdateEntityState{"UpdateEntityState"};
    // Passes only the target; whose target it is does not reach the scripts.
    static constexpr Function<void(int targetId)> UpdateEntityTargetID{"UpdateEntityTargetID"};
    // Hit points have 64 bits because they may outgrow an int: 3000000000 still arrives as a plain
    // number. Above 2^53 the script gets LuaJIT's int64_t instead.
    static constexpr Function<void(int entityId, std::int64_t hitPoints)> SetEntityCurHp{"SetEntityCurHp"};
    static constexpr Function<void(int entityId, std::int64_t hitPoints)> SetEntityMaxHp{"SetEntityMaxHp"};
    static constexpr Function<std::int64_t(int entityId)> GetEntityMaxHp{"GetEntityMaxHp"};
    // 0 may be the real value or mean that no script answered; the same goes for the other int
    // questions about entities.
    static constexpr Function<int(int entityId)> GetEntityCurAp{"GetEntityCurAp"};
    static constexpr Function<int(int entityId)> GetEntityMaxAp{"GetEntityMaxAp"};
    static constexpr Function<int(int entityId)> GetEntityFightMode{"GetEntityFightMode"};
    static constexpr Function<int(int entityId)> GetUserRelationType{"GetUserRelationType"};
    // Takes the place as three numbers, unlike CanAutoFly and CanAutoRide, which pass it as one
    // array.
    static constexpr Function<bool(float x, float y, float z)> IsInBossRange{"IsInBossRange"};
    static constexpr Function<void(int entityId, bool isClientNpc)> HandleTouchEntity{"HandleTouchEntity"};
    static constexpr Function<void(int entityId)> OnEntityTriggerEnter{"OnEntityTriggerEnter"};
    static constexpr Function<void(int entityId)> OnEntityTriggerExit{"OnEntityTriggerExit"};

    // NPCs, tasks and talk.
    static bool IsTriggerStatusOpen(Text trigger_id) {
        // Exactly 1 means open. Any other number gives false, and so does the default of 0 when no
        // script answers.
        return Function<int(Text)>{"IsTriggerStatusOpen"}(trigger_id) == 1;
    }
    // Compares with 1 like IsTriggerStatusOpen, whereas IsFunctionNPC accepts every number but 0.
    static bool HasNpcFunction(int sheetID) { return Function<int(int)>{"HasNpcFunction"}(sheetID) == 1; }
    // Writes funcId in either case: on false it is 0, and what the caller had there is lost.
    static bool IsFunctionNPC(int sheetID, int& funcId);
    static constexpr Function<void(int npcSheetID, int funcID)> OpenNPCFunc{"OpenNPCFunc"};
    static constexpr Function<void(int npcSheetID, int funcID)> OpenClientNPC{"OpenClientNPC"};
    // Wants the id of the entity, while OpenNPCFunc and OpenClientNPC want that of the NPC's
    // sheet. Both are ints, so a mix-up compiles.
    static constexpr Function<void(int entityID, int funcID)> OpenNPC{"OpenNPC"};
    static constexpr Function<void(int npcSheetID, int taskID)> StopDialogAction{"StopDialogAction"};
    static constexpr Function<void()> CloseUICheckTaskAutoTrack{"CloseUICheckTaskAutoTrack"};
    static constexpr Function<void()> StopTaskAutoTrack{"StopTaskAutoTrack"};
    static constexpr Function<void()> PauseTaskAutoTrack{"PauseTaskAutoTrack"};
    static constexpr Function<void(bool force)> RecoverTaskAutoTrack{"RecoverTaskAutoTrack"};
    static constexpr Function<void()> StopUserFollow{"StopUserFollow"};
    // Reaches the same script function as ShowTalkAlone below, with two numbers in the same order.
    // A change to that function concerns both rows.
    static constexpr Function<void(int id, int id2)> CreateBubbleAlone{"ShowTalkAlone"};
    static constexpr Function<void(int entity_id, int bubble_id)> ShowTalkAlone{"ShowTalkAlone"};
    static constexpr Function<void(int id)> CreateBubbleTalk{"CreateBubbleTalk"};
    // The script knows this as "ShowAside", so a search of the scripts for the C++ name finds
    // nothing.
    static constexpr Function<void(int id)> PlayAside{"ShowAside"};

    // The interface.
    static void OnClickTextEvent(Text paramStr, engine::Vector3 screenPosition);
    static constexpr Function<void(Text name, int active, int param)> ShowPanel{"ShowPanel"};
    // The list becomes an array object counted from 0. An empty list arrives as an array of Length
    // 0, not as nil.
    static constexpr Function<void(Text panel, const std::vector<std::string>& closed)> AddUIPanelToBackspace{
        "AddUIPanelToBackspace"};
    static constexpr Function<void(Text panel)> CloseWindowToBackspace{"CloseWindowToBackspace"};
    static constexpr Function<void()> OpenClickSelectPanel{"OpenClickSelectPanel"};
    static constexpr Function<void(int ruleId)> OpenRule{"OpenRule"};
    static constexpr Function<void()> CurContextPlayEnd{"CurContextPlayEnd"};
    static constexpr Function<void()> OnClickGuide{"OnClickGuide"};
    static constexpr Function<void()> OnHideGuide{"OnHideGuide"};
    static constexpr Function<void()> ResetEffectPosition{"ResetEffectPosition"};
    // The whole list goes over as one array: {7, 9} arrives with 7 at [0], 9 at [1] and a Length
    // of 2.
    static constexpr Function<void(const Ids& effects)> UserBuffEffectChange{"UserBuffEffectChange"};

    // The bar of skills.
    static constexpr Function<void()> ShowHudSkill{"ShowHudSkill"};
    static constexpr Function<void(int skillId)> OnEnterSkill{"OnEnterSkill"};
    static constexpr Function<void(int skillId)> OnLongPressSkill{"OnLongPressSkill"};
    static constexpr Function<void()> OnExitSkill{"OnExitSkill"};
    static constexpr Function<void()> SwitchOccu{"SwitchOccu"};
    // 0 without a skill.
    static constexpr Function<void(int skillId)> TryUseMarrySkill{"TryUseMarrySkill"};
    static constexpr Function<void(int)> QuitChangeGodWeapon{"QuitChangeGodWeapon"};

    // The player. Level and VIP level are those of the player's entity while the scripts know none.
    static int GetUserLevel();
    static int GetUserVipLevel();
    // Expects true or false. A script that answers 1, as suits HasNpcFunction, gives the wrong
    // kind of value here.
    static constexpr Function<bool()> IsMountOpen{"IsMountOpen"};
    static constexpr Function<bool()> IsUserGather{"IsUserGather"};
    // The script's name differs from the one used here; the text in quotes is what decides.
    static constexpr Function<bool()> IsSelfRovazeriServer{"IsRovazeriServerEx"};
    // The default is 0, so a caller that moves something at this speed has to think of the case
    // without an answer.
    static constexpr Function<float()> GetPetSpeed{"GetPetSpeed"};
    static constexpr Function<int()> GetPetJie{"GetPetJie"};
    static constexpr Function<int()> GetYuanBao{"GetYuanBao"};
    static constexpr Function<int()> GetCurrServerOpenTime{"GetCurrServerOpenTime"};
    static constexpr Function<int()> GetUserZhuanShengLv{"GetUserZhuanShengLv"};
    static constexpr Function<int()> GetUserBangPaiTitle{"GetUserBangPaiTitle"};
    static constexpr Function<int()> GetTeamID{"GetTeamID"};
    static constexpr Function<int()> GetUserActiveOccu{"GetUserActiveOccu"};
    static constexpr Function<int()> GetUserPower{"GetUserPower"};
    static constexpr Function<int(int charge_id)> GetChargePrice{"GetChargePrice"};
    // Has 64 bits, as an int would cut a large id. Beyond 2^53 the script must hold it as LuaJIT's
    // int64_t to keep it exact.
    static constexpr Function<std::int64_t()> GetUserBangPaiID{"GetUserBangPaiID"};
    static constexpr Function<std::string()> GetUserBangPaiName{"GetUserBangPaiName"};
    // Nil from the script reads as an empty list, so finding nothing and giving nothing look the
    // same.
    static constexpr Function<Ids(float radius)> GetCanGatherList{"GetCanGatherList"};
    static constexpr Function<void(int npcEntityId)> SetAutoGatherStatus{"SetAutoGatherStatus"};
    static constexpr Function<void()> PlayLevelUpEffect{"PlayLevelUpEffect"};

    // How the player gets about. Places are {x, y, z}.
    static constexpr Function<void()> OnUserRideMount{"OnUserRideMount"};
    static constexpr Function<void()> OnUserRestMount{"OnUserRestMount"};
    static constexpr Function<void()> OnMountJoystickClick{"OnMountJoystickClick"};
    static constexpr Function<bool()> CheckCanFly{"CheckCanFly"};
    // The vector needs its three numbers in order, so {10, 0, 5} reaches the script with x at [0],
    // y at [1] and z at [2]. The type does not enforce the length.
    static constexpr Function<bool(const std::vector<float>& target)> CanAutoFly{"CanAutoFly"};
    static constexpr Function<bool(const std::vector<float>& target)> CanAutoRide{"CanAutoRide"};

    // Cutscenes.
    static constexpr Function<int()> GetXinShouCinema{"GetXinShouCinema"};
    static constexpr Function<void(int id)> PlayCutsceneAside{"PlayCutsceneAside"};
    static constexpr Function<void(int id)> PlayCutsceneDialoge{"PlayCutsceneDialoge"};
    static constexpr Function<void(int id)> PlayCutsceneCaption{"PlayCutsceneCaption"};
    // The count is only passed on. Nothing here holds the script to it, so callers go by the size
    // of the list they get.
    static constexpr Function<Ids(Text key, int count)> GetCinemaReplayRoleIDList{"GetCinemaReplayRoleIDList"};
    // Not a plain row because the script answers with one flat list, three numbers to an info.
    // Empty if there is no whole, readable group.
    static std::vector<CinemraReplaceInfo> GetCinemraReplaceInfo(Text key);
    // The state machine of a role's animations, and the costume that goes with it; 0 for none.
    static int GetDongbuSimpleAniFsm(int occu, int shenbing_id, int gender_id, int wing_id, Text model_id,
                                     int& fashionID);
};

}
