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

    // The lines of any text file, which is made when it is missing. None, with a log line, when it cannot be read.
    static std::optional<std::vector<std::string>> ReadFile(const std::string& path);
    static std::string ReadFileStr(const std::string& path);
    // Adds to its end.
    static void WriteFile(const std::string& path, const std::string& text);
};

}
