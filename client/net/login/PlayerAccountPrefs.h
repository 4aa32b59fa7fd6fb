#pragma once

namespace Ombrin {

// An account of the game's own that has logged in on this device.
struct PlayerAccountInfo {
    std::string m_PlayerName;
    // Enciphered when the player typed it, as it was when a digest was given in its place.
    std::string m_PlayerPassword;
    bool m_IsSave = true;
    bool m_IsLocalAccount = true;
    std::uint32_t m_LastGatewayID = 0;
    // The server of the last login.
    std::int32_t m_ServerID = 0;

    void UpdateAccountInfo(const std::string& account, const std::string& password, std::int32_t serverID, bool isSave);
    void InitAccountInfo(const std::string& account, const std::string& password, std::int32_t serverID,
                         std::uint32_t lastGatewayID, bool isLocal);
    // Whether it is saved, and the gateway, stay.
    void Clear();
    // As it was given.
    std::string GetPassword() const;
    // 32 hexadecimal digits.
    static bool IsMd5Password(std::string_view text);
};

// The accounts that this device remembers, so that a login can be repeated without asking the player.
class PlayerAccountPrefs {
public:
    PlayerAccountPrefs() { LoadFromLocal(); }

    // False when the stored list can't be read: then it is empty.
    bool LoadFromLocal();
    void Save2Local() const;

    // Records a login and stores the list. A new account is always saved. None without a name.
    std::optional<PlayerAccountInfo> UpdateAccountPrefs(const std::string& account, const std::string& password,
                                                        std::int32_t serverID, bool isSave);
    // None when there is no such account.
    const PlayerAccountInfo* GetAccountInfo(std::string_view account) const;
    std::size_t GetAccountCount() const { return m_accountInfoList.size(); }
    // The account of the last login.
    PlayerAccountInfo GetCurrentAccountInfo() const;
    // The server list knows the player's servers; there is nothing to do here.
    void FlushMyServer() const {}

private:
    std::vector<PlayerAccountInfo> m_accountInfoList;
};

}
