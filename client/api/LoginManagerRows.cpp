/*
 * Builds the table through which scripts drive login, the choice and creation of roles, the way
 * into the game and the channel SDK. Many rows point straight at methods of LoginManager. The
 * helpers before the table adapt the others: they decode message bodies, turn missing values into
 * null or nil, parse text, or pass the call on to ServerManager, Account, CreateRoleManager or the
 * SDK. For those a script still passes the login manager first, which is why so many functions
 * take a Self they don't use.
 */
#include "client/api/LoginManagerRows.h"

#include "client/api/EntityLookup.h"
#include "client/characters/models/CreateRoleManager.h"
#include "client/core/base/OmbrinGame.h"
#include "client/core/base/OwnChannel.h"
#include "client/net/login/LoginManager.h"
#include "client/net/login/RoleRandomNameManager.h"
#include "client/platform/sdk/ZkSDKInterface.h"
#include "client/resources/startup/ClientVersion.h"
#include "client/resources/startup/ServerManager.h"
#include "client/ui/framework/widgets/buttons/PressWidgets.h"
#include "client/world/scene/RoleBackgrounds.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/runtime/Runtime.h"
#include "schema/codec/Codec.h"

namespace Ombrin {

namespace {

using Self = LoginManager&;

ZkSDKInterface& Sdk() {
    return ZkSDKInterface::Instance();
}
Common::CreateRoleManager& Roles() {
    return Common::CreateRoleManager::GetInstance();
}

// Scripts have messages as the bytes of their bodies, and nil for one that is missing.
using Body = std::optional<std::string_view>;

// Makes a script function from a handler that wants a decoded message. T comes from the handler's
// own signature, so a row names only the method. A nil body and one that can't be decoded both
// reach the handler as a null pointer, so handlers must expect null. The message lives only until
// the call returns, and a handler must not keep the pointer.
template <class T>
auto Decoded(void (LoginManager::*handle)(const T*)) {
    return [handle](Self login, const Body& body) {
        const std::optional<T> message = body ? Decode<T>(*body) : std::nullopt;
        (login.*handle)(message ? &*message : nullptr);
    };
}

// The answers to these come with their id.
template <class T>
auto DecodedWithId(void (LoginManager::*handle)(const T*)) {
    // Scripts pass the login manager, the id and the body here. The id is dropped and the rest
    // takes the same path as in Decoded. A row must use the form that fits its script call, or the
    // id would be taken for the body.
    return [take = Decoded(handle)](Self login, std::int32_t /*msgId*/, const Body& body) { take(login, body); };
}

void StartLogin(Self login, const PlayerAccountInfo* account) {
    // Scripts may pass nil for the account. StartLogin takes a reference, so nil has to stop here.
    if (account)
        login.StartLogin(*account);
}

void SelectServer(Self, const std::string& id, const std::string& name, const std::string& openTime) {
    ServerManager& servers = ServerManager::instance();
    // The id comes as text, and text that isn't a number counts as 0: "17" selects server 17,
    // "abc" selects 0. The active server is set last from the same parsed number, when id, name
    // and opening time are already in place.
    servers.serverId = engine::ParseInteger32(id).value_or(0);
    servers.serverName = name;
    servers.serverOpenTime = openTime;
    servers.set_activeServerID(servers.serverId);
}

std::optional<PBProto::PBAccRole4Login> GetRole(Self login, int index) {
    const PBProto::PBAccRole4Login* const role = login.GetPBAccRole4Login(index);
    // Scripts get a copy of the role, not a pointer into the data of the login manager, so theirs
    // stays valid whatever happens to the original. An index without a role gives nil.
    return role ? std::optional(*role) : std::nullopt;
}

void RequestRoleList(Self, const std::string& userId) {
    // The account's origin isn't passed by the script; it is read from the client's own channel at
    // the time of the request.
    ServerManager::instance().SendURLGetRoleList(userId, OwnChannel().account_from());
}

void ShowQuestionnaire(Self login, const std::string& url, const std::string& formId) {
    // The form needs the role's id, so without a user in the game no questionnaire is shown.
    const UserEntity* const user = FindUser();
    if (!user)
        return;
    // The SDK takes one JSON text, so the values are gathered as members first and then dumped.
    // The serverId sent is the active gateway's id, not the serverId that SelectServer stores.
    const engine::Json::Members form{{"roleId", user->roleID()},
                                     {"serverId", ServerManager::instance().activeGatewayID()},
                                     {"uid", login.m_UserAccount},
                                     {"formId", formId},
                                     {"url", url}};
    Sdk().showQuestionnaire(engine::Json(form).Dump());
}

void ShowSQPush(Self, int type, const std::string& url) {
    Sdk().showSQPush(engine::Json(engine::Json::Members{{"type", type}, {"url", url}}).Dump());
}

void CreatePlayerInstance(int occupation, int gender, int style) {
    // The background goes by occupation alone and is switched before the character is created; the
    // character itself also depends on gender and style.
    CreateBgObj::SwitchBgType(occupation);
    Roles().CreateChuangjueInstance(occupation, gender, style);
}

void LoginKT(Self) {
    // This only writes to the log. The channel's user is missing until a login has filled it, so
    // it is tested before its id is read.
    if (const auto& user = Account::Get().channelUser)
        engine::LogInfo("KT result.userID  ==== {0}", user->userID);
    else
        engine::LogInfo("KT result.userID  ==== Null  ");
}

void ClearCloseFlag(Self) {
    engine::LogInfo("ClearCloseFlag ++ ");
    // The counter of quit attempts starts again from zero.
    OmbrinGame::m_quitCnt = 0;
}

void SdkInfoUpData(Self login, std::int32_t type, std::int32_t level, std::int32_t yuanbao, std::int32_t charge,
                   std::int32_t vip, const std::string& name) {
    // Gathers six loose arguments into the one record that SDKInfoUpData takes. They are matched
    // by position, and five are plain integers, so a swapped pair would compile without complaint.
    login.SDKInfoUpData({type, level, yuanbao, charge, vip, name});
}

}

// Some names stand here for more than one thing. OnLoginSuc has two rows, the method of
// LoginManager and a form that takes JSON text for the SDK. SDKRequestLogin and
// Lua_SDKRequestLogin are one method under two names. m_ShengbingQuickChange and m_RightFlag are
// read through the login manager by scripts but belong to SkillDragEvent. GetAccountPrefs and its
// like are bound by pointer, so a changed signature in LoginManager changes what scripts must
// pass.
LuaRows LoginManagerRows() {
    // The braces at the end of a few rows hold values for arguments that scripts leave out: two
    // empty texts for ReportLoginException, nil for OnReConnectServer, which ignores its argument
    // anyway. Among the properties, isDebug has a getter and a setter, while AccId, userAccount,
    // roleInfoList and roleCount have a getter alone and are computed when read. Parameters with a
    // commented-out name are accepted so that existing script calls still fit, and then ignored.
    return {
        // Scripts can't make a second one.
        {"New", [] { return &LoginManager::GetInstance(); }},
        {"__tostring", &LoginManager::Describe},

        // Login.
        {"LoginEntrance", &LoginManager::LoginEntrance},
        {"StartLogin", &StartLogin},
        {"RequestLogin", &LoginManager::RequestLogin},
        {"SDKRequestLogin", &LoginManager::SDKRequestLogin},
        {"Lua_SDKRequestLogin", &LoginManager::SDKRequestLogin},
        {"SDKLoginFinished", &LoginManager::SDKLoginFinished},
        {"SetLoginIP", &LoginManager::SetLoginIP},
        {"SelectServer", &SelectServer},
        {"OnLoginDataResponse", DecodedWithId(&LoginManager::OnLoginDataResponse)},
        {"OpenServerTime", &LoginManager::OpenServerTime},
        {"ReportLoginException", &LoginManager::ReportLoginException, {"", ""}},
        {"GetAccountPrefs", &LoginManager::GetAccountPrefs},
        {"GetClientVersionStr", [](Self) { return ClientVersion::clientVersionStr(); }},
        {"GetResVersionStr", [](Self) { return ClientVersion::resVersionStr(); }},

        // Roles.
        {"GetPBAccRole4Login", &GetRole},
        {"GetRoleInfoStr", &LoginManager::GetRoleInfoStr},
        {"GetRoleLoginLevelByIndex", &LoginManager::GetRoleLoginLevelByIndex},
        {"GetRoleNameLength", [](Self, std::string_view name) { return LoginManager::GetRoleNameLength(name); }},
        {"GetRandomName", [](Self) { return RoleRandomNameManager::GetInstance().GetRandomName(); }},
        {"OnSelectRole", &LoginManager::OnSelectRole},
        {"OnDeleteRole", &LoginManager::OnDeleteRole},
        {"OnCancelDeleteRole", &LoginManager::OnCancelDeleteRole},
        {"OnRemoveRoleResponse", Decoded(&LoginManager::OnRemoveRoleResponse)},
        {"OnRecoverRoleResponse", Decoded(&LoginManager::OnRecoverRoleResponse)},
        {"OnCreateRole", &LoginManager::OnCreateRole},
        {"OnCancelCreateRole", &LoginManager::OnCancelCreateRole},
        {"OnNewRoleResponse", DecodedWithId(&LoginManager::OnNewRoleResponse)},
        {"JoinGame", &LoginManager::JoinGame},
        {"CreatePlayerInstance", &CreatePlayerInstance},
        {"SetCreateRoleActive", [](LuaSwitch active) { Roles().SetRoleActive(active); }},
        {"ShowCreateRoleAnim", [](int animation) { Roles().ShowAnim(animation); }},
        {"ClearCreateRoleSimpleAniFsm", [](int /*animation*/) { Roles().ClearSimpleAniFsm(); }},

        // The game, and the way back.
        {"RequestJoinGame", &LoginManager::RequestJoinGame},
        {"OnAddInGameResponse", DecodedWithId(&LoginManager::OnAddInGameResponse)},
        {"RequestEnterGameScene", &LoginManager::RequestEnterGameScene},
        {"OnEnterGameSceneResponse", DecodedWithId(&LoginManager::OnEnterGameSceneResponse)},
        {"DoReloginGame", &LoginManager::DoReloginGame},
        {"Return2Login", &LoginManager::Return2Login},
        {"OnLogout", &LoginManager::OnLogout},
        {"OnSceneServerDisconnected", &LoginManager::OnSceneServerDisconnected},
        {"OnReConnectServer", [](Self login, const engine::Value&) { login.OnReConnectServer(); }, {nullptr}},
        {"OnSwitchServerNotify", Decoded(&LoginManager::OnSwitchServerNotify)},
        {"OnEnterGameSceneNotify", &LoginManager::OnEnterGameSceneNotify},

        // The channel SDK.
        {"LoginSDKEntrance", &LoginManager::LoginSDKEntrance},
        {"SDKStartLogin", &LoginManager::SDKStartLogin},
        {"Lua_SDKStartLogin", &LoginManager::Lua_SDKStartLogin},
        {"OnLoginSuc", &LoginManager::OnLoginSuc},
        {"OnLoginSuc", [](Self, const std::string& json) { Sdk().TakeLoginSuc(json); }},
        {"OnSwitchLogout", &LoginManager::OnSwitchLogout},
        {"Lua_SDKLogout", &LoginManager::Lua_SDKLogout},
        {"Lua_SDKSwitchAccount", [](Self) { Sdk().SwitchAccount(); }},
        {"GetLoginRequestresult", [](Self) { return Account::Get().channelUser; }},
        {"SetOpLoginState", [](Self login, bool isActive) { login.m_IsActiveLogin = isActive; }},
        {"LoginKT", &LoginKT},
        {"SendURLRoleList", &RequestRoleList},
        {"UpdateRoleLevel", &LoginManager::UpdateRoleLevel},
        {"SDKInfoUpData", &SdkInfoUpData},
        {"AgeAppropriate", [](Self) { Sdk().ageAppropriate(); }},
        {"ShowUAgreement", [](Self) { Sdk().showUAgreement(); }},
        {"ShowPrivate", [](Self) { Sdk().showPrivace(); }},
        {"ShowQuestionnaire", &ShowQuestionnaire},
        {"ShowSQPush", &ShowSQPush},
        {"GetPid", [](Self) { return Sdk().getPID(); }},
        {"GetGid", [](Self) { return Sdk().getGID(); }},

        // The rest of the client.
        {"NoticeRequest", [](Self) { ServerManager::instance().NoticeRequest(); }},
        {"StartLoadNoticeConf",
         [](Self, const LuaFunction& take) { take.Notify(ServerManager::instance().GetNoticeListInfoBytes()); }},
        {"OnQuitGame", [](Self) { engine::Runtime::Quit(); }},
        {"ClearCloseFlag", &ClearCloseFlag},
        // These belong to other editions of the client.
        {"ShowGameWindow", [](Self) {}},
        {"FlashTaskWindow", [](Self) {}},
        {"TopGameWindow", [](Self, const engine::Value& /*opType*/, const engine::Value& /*back*/) {}},
        {"SetQiutFlag", [](Self, const engine::Value& /*flag*/) {}},
        {"MidNightSDKLogin", [](Self) {}},
        {"SendLogin2144", [](Self, const engine::Value& /*token*/) {}},

        {"m_LogoResName", &LoginManager::m_LogoResName},
        {"m_LogoBgResName", &LoginManager::m_LogoBgResName},
        {"m_IsActiveLogin", &LoginManager::m_IsActiveLogin},
        {"m_ShengbingQuickChange", &SkillDragEvent::m_ShengbingQuickChange},
        {"m_RightFlag", &SkillDragEvent::m_RightFlag},
        {"m_CurLevel", &LoginManager::m_CurLevel},
        {"isDebug", LuaProperty([](Self) { return Account::Get().isDebug; },
                                [](Self, std::int32_t isDebug) { Account::Get().isDebug = isDebug; })},
        {"m_RoleName", &LoginManager::m_RoleName},
        {"m_RoleGender", &LoginManager::m_RoleGender},
        {"m_RoleOccupID", &LoginManager::m_RoleOccupID},
        {"m_RoleStyle", &LoginManager::m_RoleStyle},
        {"m_RoleFaceID", &LoginManager::m_RoleFaceID},
        {"disConnectRetCode", &LoginManager::m_DisConnectRetCode},
        {"AccId", LuaProperty([](Self) { return Account::Get().id; })},
        {"userAccount", LuaProperty([](Self login) { return login.m_UserAccount; })},
        {"roleInfoList", LuaProperty(&LoginManager::roleInfoList)},
        {"roleCount", LuaProperty(&LoginManager::roleCount)},
    };
}

}
