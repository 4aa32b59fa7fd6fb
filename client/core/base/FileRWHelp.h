#pragma once

namespace Ombrin {

// The private chats of the player's role: one text file for each partner, the newest lines only. `roleId` is the
// partner. Before the player's entity exists nothing is stored and nothing found.
class FileRWHelp {
public:
    // Of the player's role; empty before its entity exists.
    static std::string GetDirectory();

    // Adds these lines.
    static void SaveChat(const std::string& roleId, const std::string& lines);
    static std::string ReadChat(const std::string& roleId);
    // Empties the log, and deletes it.
    static void ClearChatInfo(const std::string& roleId);
    static void DeleteFile(const std::string& roleId);
};

}
