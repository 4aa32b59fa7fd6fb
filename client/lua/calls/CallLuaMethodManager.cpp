/*
 * Carries out those calls to the scripts that need more than a name and a signature. Joystick,
 * path and skill events pass a gate that scripts open by type. Questions with several answers come
 * back as one flat list, which is taken apart here by position. Where the scripts have no answer,
 * a method falls back on a default or on the facts of the player's entity.
 */
#include "client/lua/calls/CallLuaMethodManager.h"

#include "client/core/neighbours/EntityServices.h"
#include "client/core/neighbours/LoadingServices.h"
#include "client/core/neighbours/NetworkServices.h"
#include "engine/base/Service.h"
#include "engine/base/Text.h"

namespace Ombrin {

namespace {

// One flag for each ECallLuaMethodType, all closed at first, so no gated call reaches the scripts
// before Register opens it. Register and OnCallLuaMethod share it through the service.
struct Gate {
    std::array<bool, ECLM_Count> m_CurRegisterCallLuaMethod{};
};

// Indexed by ECallLuaMethodType, so the order must follow the enumeration. A new type needs its
// name at the same place, or its slot holds a null pointer.
constexpr const char* GatedFunctions[ECLM_Count] = {
    nullptr,          "OnJoystickMoveSta", "OnJoystickMoveEnd", "DoJoystickMoveEnd", "OnStopFindingPath",
    "UseSkillBySlot", "MoveCallBack"};

// Goes by the entry's text, so a script may answer with digits in a string. A missing entry and
// one that is no integer both give nothing.
std::optional<int> IntegerAt(const engine::ValueList& values, std::size_t index) {
    return index < values.size() ? engine::ParseInteger32(values[index].Text()) : std::nullopt;
}

}

void CallLuaMethodManager::Register(int type, bool isWanted) {
    if (type >= 0 && type < ECLM_Count)
        engine::Service<Gate>::Get().m_CurRegisterCallLuaMethod[static_cast<std::size_t>(type)] = isWanted;
}

void CallLuaMethodManager::OnCallLuaMethod(int type, const engine::Value& args) {
    // The range is tested before the flag is read, since the type is a plain int and serves as the
    // index.
    if (type <= ECLM_None || type >= ECLM_Count ||
        !engine::Service<Gate>::Get().m_CurRegisterCallLuaMethod[static_cast<std::size_t>(type)])
        return;
    // Only this type hands its argument on; for the others args is dropped.
    if (type == ECLM_MoveCallBack)
        Function<void(const engine::Value&)>{GatedFunctions[type]}(args);
    else
        Function<void()>{GatedFunctions[type]}();
}

bool CallLuaMethodManager::ParseReturnCode(int msgId, Values args) {
    // The message is shown before the caller learns of the failure, so callers need not show it
    // again.
    if (msgId != 0)
        ParseMsgCode(msgId, args);
    return msgId == 0;
}

void CallLuaMethodManager::LostConnectionPrompt(bool check_update) {
    Function<void(bool)>{"LostConnectionPrompt"}(check_update);
}

std::string CallLuaMethodManager::GetLoadingBgTexPath(int sceneID, bool& isShowTips, Text preBgTexPath) {
    if (!LoadingServices::s_EnableChangeBg)
        return {};
    const auto answer = Function<engine::ValueList(int, Text)>{"GetLoadingBgTexPath"}(sceneID, preBgTexPath);
    const bool isWhole = answer.size() >= 2;
    // A list of fewer than two entries turns the tips on and gives no name. With two, only 1 turns
    // them on: {"a", "0"} gives "a" without tips.
    isShowTips = !isWhole || IntegerAt(answer, 1) == 1;
    return isWhole ? answer[0].Text() : std::string();
}

std::string CallLuaMethodManager::GetPreLoadingBgTexPath() {
    return LoadingServices::s_EnableChangeBg ? Function<std::string()>{"GetPreLoadingBgTexPath"}() : std::string();
}

std::string CallLuaMethodManager::GetLoadingBgTexPathByLevel(int level) {
    return LoadingServices::s_EnableChangeBg ? Function<std::string(int)>{"GetLoadingBgTexPathByLevel"}(level)
                                             : std::string();
}

void CallLuaMethodManager::OnClickTextEvent(Text paramStr, engine::Vector3 screenPosition) {
    Function<void(Text, float, float, float)>{"OnClickTextEvent"}(paramStr, screenPosition.x, screenPosition.y,
                                                                  screenPosition.z);
}

bool CallLuaMethodManager::IsFunctionNPC(int sheetID, int& funcId) {
    funcId = Function<int(int)>{"IsFunctionNPC"}(sheetID);
    return funcId != 0;
}

int CallLuaMethodManager::GetUserLevel() {
    // 0 stands for an unknown level, so only then is the entity asked. Without an entity the
    // defaults of UserFacts answer.
    if (const int level = Function<int()>{"GetUserLevel"}())
        return level;
    return EntityServices::Get().User().value_or(UserFacts()).roleLevel;
}

int CallLuaMethodManager::GetUserVipLevel() {
    if (const int level = Function<int()>{"GetUserVipLevel"}())
        return level;
    return EntityServices::Get().User().value_or(UserFacts()).roleVipLevel;
}

std::vector<CinemraReplaceInfo> CallLuaMethodManager::GetCinemraReplaceInfo(Text key) {
    const auto answer = Function<engine::ValueList(Text)>{"GetCinemraReplaceInfo"}(key);
    std::vector<CinemraReplaceInfo> infos;
    // Three entries make one info. Of seven entries the last is ignored, and a group with an
    // unreadable entry is skipped without shifting the groups after it.
    for (std::size_t i = 0; i + 3 <= answer.size(); i += 3) {
        const auto occu = IntegerAt(answer, i), shenbing = IntegerAt(answer, i + 1), fashion = IntegerAt(answer, i + 2);
        if (occu && shenbing && fashion)
            infos.push_back({*occu, *shenbing, *fashion});
    }
    return infos;
}

int CallLuaMethodManager::GetDongbuSimpleAniFsm(int occu, int shenbing_id, int gender_id, int wing_id, Text model_id,
                                                int& fashionID) {
    const auto answer = Function<engine::ValueList(int, int, int, int, Text)>{"GetDongbuSimpleAniFsm"}(
        occu, shenbing_id, gender_id, wing_id, model_id);
    // The costume is the second entry and the state machine the first. Each falls back to 0 by
    // itself, so a list of one entry still gives the state machine.
    fashionID = IntegerAt(answer, 1).value_or(0);
    return IntegerAt(answer, 0).value_or(0);
}

}
