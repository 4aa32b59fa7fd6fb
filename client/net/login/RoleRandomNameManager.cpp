/*
 * Proposes role names for the gender held by LoginManager, from a stock of server names or from
 * the configured lists. GetRandomName picks the source. On the server path GetRoleRandomName
 * empties the stock of that gender and, once nothing is left, sends a request and returns none.
 * The reply refills the stock of both genders and raises the event that tells the caller to try
 * again. m_requestTime ties the two sources together: a request sets it, a good reply resets it,
 * and when it grows too old the local lists step in.
 */
#include "client/net/login/RoleRandomNameManager.h"

#include "client/config/SettingMgr.h"
#include "client/config/XmlCfgManager.h"
#include "client/core/base/ClientEventManager.h"
#include "client/net/login/LoginManager.h"
#include "client/net/login/LoginMsgHandler.h"
#include "engine/base/Random.h"
#include "schema/config/random_name.pb.h"
#include "schema/protocol/common.pb.h"

namespace Ombrin {

using engine::Clock;

namespace {

constexpr double RequestPause = 0.2;
constexpr double ServerPatience = 5;

std::string AnyOf(const Common::Config::CfgNameInfo& names) {
    // An empty list gives an empty part, so a name may consist of the other part alone.
    return names.text().empty() ? std::string() : names.text(engine::Random::Range(0, names.text_size()));
}

std::string MakeName() {
    const auto* const lists =
        Common::XmlCfgManager::GetInstance().GetXmlConfigByName<Common::Config::CfgRandomNameConfig>(
            "random_name_config");
    return lists ? AnyOf(lists->family_names()) + AnyOf(lists->names()) : "Stupid";
}

}

void RoleRandomNameManager::OnInit() {
    RequestRoleRandomName(LoginManager::GetInstance().m_RoleGender);
}

void RoleRandomNameManager::Clear() {
    m_requestTime.reset();
    m_usedNameList.clear();
    m_randomNameDict.clear();
}

std::optional<std::string> RoleRandomNameManager::GetRandomName() {
    // Once the server is overdue, the local path sends no request, so local names go on until a
    // late reply or Clear resets m_requestTime.
    const bool asksServer = Common::SettingMgr::GetInstance().use_server_random_name() && !IsUseLocalRandomName();
    return asksServer ? GetRoleRandomName() : MakeName();
}

bool RoleRandomNameManager::IsUseLocalRandomName() const {
    return m_requestTime && Clock::Time() > *m_requestTime + ServerPatience;
}

std::optional<std::string> RoleRandomNameManager::GetRoleRandomName() {
    const std::int32_t gender = LoginManager::GetInstance().m_RoleGender;
    std::vector<std::string>& names = m_randomNameDict[gender];
    while (!names.empty()) {
        const std::string name = std::move(names.back());
        names.pop_back();
        // A name counts as used as soon as it is proposed, for both genders together. One that the
        // server sends twice is therefore skipped here the second time.
        if (!name.empty() && m_usedNameList.insert(name).second)
            return name;
    }
    RequestRoleRandomName(gender);
    return std::nullopt;
}

void RoleRandomNameManager::RequestRoleRandomName(std::int32_t gender) {
    // Within 0.2 seconds the same gender is not asked for again, but a change of gender goes out
    // at once.
    if (Clock::Time() < m_cdTime && gender == m_requestGender)
        return;
    m_requestGender = gender;
    m_cdTime = Clock::Time() + RequestPause;
    m_requestTime = Clock::Time();
    MsgHandle::LoginMsgHandler::SendRandRoleNameRequest(gender);
}

void RoleRandomNameManager::OnRandomRoleNameResponse(const PBProto::PBMsgRoleRandomNameResponse* reply) {
    // A failed reply leaves m_requestTime running, so that local names take over when more than 5
    // seconds have passed since the request.
    if (!reply || !NetManager::HandleReturnCode(reply->return_code()))
        return;
    m_requestTime.reset();
    const auto take = [this](std::int32_t gender, const auto& names) {
        std::vector<std::string>& known = m_randomNameDict[gender];
        known.insert(known.end(), names.begin(), names.end());
    };
    take(PBProto::EGender_Male, reply->male_name());
    take(PBProto::EGender_Female, reply->female_name());
    Common::ClientEvent::ClientEventManager::RaiseOnceLater(Common::ClientEvent::CE_RandomNameList_Changed);
}

}
