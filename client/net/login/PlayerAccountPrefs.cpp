#include "client/net/login/PlayerAccountPrefs.h"

#include "client/core/storage/DES.h"
#include "client/core/storage/PlayerPrefsManager.h"
#include "client/resources/startup/ServerManager.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"

namespace Ombrin {

using engine::Json;

namespace {

constexpr const char* PlayerPrefsAccountKey = "Xj.Account";

Json ToJson(const PlayerAccountInfo& account) {
    return Json::Members{{"playerName", account.m_PlayerName},
                         {"playerPassword", account.m_PlayerPassword},
                         {"isSave", account.m_IsSave},
                         {"isLocalAccount", account.m_IsLocalAccount},
                         {"lastGatewayID", account.m_LastGatewayID},
                         {"severID", account.m_ServerID}};
}

PlayerAccountInfo FromJson(const Json& stored) {
    return {.m_PlayerName = stored["playerName"].Text(),
            .m_PlayerPassword = stored["playerPassword"].Text(),
            .m_IsSave = stored["isSave"].Bool(),
            .m_IsLocalAccount = stored["isLocalAccount"].Bool(),
            .m_LastGatewayID = static_cast<std::uint32_t>(stored["lastGatewayID"].Integer()),
            .m_ServerID = static_cast<std::int32_t>(stored["severID"].Integer())};
}

}

bool PlayerAccountInfo::IsMd5Password(std::string_view text) {
    return text.size() == 32 && text.find_first_not_of("0123456789abcdefABCDEF") == std::string_view::npos;
}

void PlayerAccountInfo::UpdateAccountInfo(const std::string& account, const std::string& password,
                                          std::int32_t serverID, bool isSave) {
    m_PlayerName = account;
    m_IsLocalAccount = !IsMd5Password(password);
    m_PlayerPassword = m_IsLocalAccount ? DES::EncryptDES(password) : password;
    m_ServerID = serverID;
    m_IsSave = isSave;
}

void PlayerAccountInfo::InitAccountInfo(const std::string& account, const std::string& password, std::int32_t serverID,
                                        std::uint32_t lastGatewayID, bool isLocal) {
    UpdateAccountInfo(account, password, serverID, true);
    m_IsLocalAccount = isLocal;
    m_LastGatewayID = lastGatewayID;
}

void PlayerAccountInfo::Clear() {
    m_PlayerName.clear();
    m_PlayerPassword.clear();
    m_ServerID = 0;
    m_IsLocalAccount = true;
}

std::string PlayerAccountInfo::GetPassword() const {
    return m_IsLocalAccount ? DES::DecryptDES(m_PlayerPassword) : m_PlayerPassword;
}

bool PlayerAccountPrefs::LoadFromLocal() {
    m_accountInfoList.clear();
    const std::string text = PlayerPrefsUtils::Read(PlayerPrefsAccountKey, "");
    if (text.empty())
        return true;
    std::string error;
    const std::optional<Json> stored = Json::Parse(text, &error);
    if (!stored || !stored->IsList()) {
        engine::LogError("The remembered accounts are lost: {0}", stored ? "no list" : error);
        return false;
    }
    for (const Json& account : stored->Items())
        m_accountInfoList.push_back(FromJson(account));
    return true;
}

void PlayerAccountPrefs::Save2Local() const {
    Json::List accounts;
    for (const PlayerAccountInfo& account : m_accountInfoList)
        accounts.push_back(ToJson(account));
    PlayerPrefsUtils::Save(PlayerPrefsAccountKey, Json(accounts).Dump());
}

const PlayerAccountInfo* PlayerAccountPrefs::GetAccountInfo(std::string_view account) const {
    const auto found = std::ranges::find(m_accountInfoList, account, &PlayerAccountInfo::m_PlayerName);
    return found == m_accountInfoList.end() ? nullptr : &*found;
}

std::optional<PlayerAccountInfo> PlayerAccountPrefs::UpdateAccountPrefs(const std::string& account,
                                                                        const std::string& password,
                                                                        std::int32_t serverID, bool isSave) {
    if (account.empty())
        return std::nullopt;
    auto entry = std::ranges::find(m_accountInfoList, account, &PlayerAccountInfo::m_PlayerName);
    const bool isNew = entry == m_accountInfoList.end();
    if (isNew)
        entry = m_accountInfoList.emplace(entry);
    entry->UpdateAccountInfo(account, password, serverID, isNew || isSave);
    entry->m_LastGatewayID = static_cast<std::uint32_t>(ServerManager::instance().activeGatewayID());
    Save2Local();
    return *entry;
}

PlayerAccountInfo PlayerAccountPrefs::GetCurrentAccountInfo() const {
    const std::string name = PlayerPrefsManager::ReadLocalDatabase("USER", "DefaultUser");
    if (const PlayerAccountInfo* const known = GetAccountInfo(name))
        return *known;
    return {.m_PlayerName = name,
            .m_PlayerPassword = PlayerPrefsManager::ReadLocalDatabase("PWD", ""),
            .m_ServerID = ServerManager::instance().activeServerID()};
}

}
