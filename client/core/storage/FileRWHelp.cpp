/*
 * Keeps chat logs as plain text files. SaveChat, ReadChat, ClearChatInfo and DeleteFile get their
 * file from LogPath, which joins the partner's id to the folder of the player's role, and they
 * touch no file when it gives none. SaveChat reads the old lines, adds the new ones, cuts the
 * front and replaces the whole file, while WriteFile only appends.
 */
#include "client/core/storage/FileRWHelp.h"

#include "client/core/neighbours/ConfigServices.h"
#include "client/core/neighbours/EntityServices.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"
#include "engine/files/Path.h"

namespace Ombrin {

namespace {

// None for a partner whose id, which comes from outside, would lead out of the folder.
std::optional<std::string> LogPath(const std::string& roleId) {
    const std::string folder = FileRWHelp::GetDirectory();
    if (folder.empty())
        return {};
    const auto path = engine::SafePath(folder, roleId + ".txt");
    if (!path)
        engine::LogWarning("no chat log for \"{0}\"", roleId);
    return path;
}

}

std::string FileRWHelp::GetDirectory() {
    const std::optional<UserFacts> user = EntityServices::Get().User();
    return user ? engine::Format("{0}/chatlog/ChatInfo/{1}", engine::Folders::Persistent(), user->roleId)
                : std::string();
}

void FileRWHelp::SaveChat(const std::string& roleId, const std::string& lines) {
    const auto path = LogPath(roleId);
    if (!path)
        return;
    std::vector<std::string> kept = ReadFile(*path).value_or(std::vector<std::string>());
    for (const std::string_view line : engine::Split(lines, '\n'))
        kept.emplace_back(line);
    // A negative setting becomes 0 before the cast, which would otherwise turn it into a huge
    // limit and keep everything.
    const auto limit = static_cast<std::size_t>(std::max(ConfigServices::Get().PrivateChatLines(), 0));
    // The oldest lines stand in front and go first: 52 lines under a limit of 50 lose the first 2.
    if (kept.size() > limit)
        kept.erase(kept.begin(), kept.end() - static_cast<std::ptrdiff_t>(limit));
    engine::ReplaceFile(*path, engine::Join(kept, "\n"));
}

std::string FileRWHelp::ReadChat(const std::string& roleId) {
    const auto path = LogPath(roleId);
    // The folder is made even when this partner has no log yet; the answer is then an empty text.
    if (path)
        engine::MakeFolder(GetDirectory());
    return path && engine::FileExists(*path) ? ReadFileStr(*path) : std::string();
}

void FileRWHelp::ClearChatInfo(const std::string& roleId) {
    const auto path = LogPath(roleId);
    // Without this check, clearing the log of a partner who has none would create an empty file.
    if (path && engine::FileExists(*path))
        engine::ReplaceFile(*path, {});
}

void FileRWHelp::DeleteFile(const std::string& roleId) {
    if (const auto path = LogPath(roleId))
        engine::DeleteFile(*path);
}

std::optional<std::vector<std::string>> FileRWHelp::ReadFile(const std::string& path) {
    std::string error;
    if (!engine::FileExists(path))
        engine::AppendToFile(path, {}, &error);
    std::optional<std::string> text = engine::ReadFile(path, &error);
    if (!text) {
        engine::LogError("Not File  +++  {0}", error);
        return {};
    }
    *text = engine::ReplaceAll(engine::ReplaceAll(std::move(*text), "\r\n", "\n"), "\r", "\n");
    std::vector<std::string_view> lines = engine::Split(*text, '\n');
    // A line end after the last line leaves an empty piece: "a\nb\n" gives "a", "b" and "", and
    // the last is dropped.
    if (lines.back().empty())
        lines.pop_back();
    return std::vector<std::string>(lines.begin(), lines.end());
}

std::string FileRWHelp::ReadFileStr(const std::string& path) {
    std::string error;
    const std::optional<std::string> text = engine::ReadFile(path, &error);
    if (!text)
        engine::LogError("ReadFileStr Not File  +++  {0}", error);
    return text.value_or("");
}

void FileRWHelp::WriteFile(const std::string& path, const std::string& text) {
    engine::AppendToFile(path, text);
}

}
