/*
 * Keeps each chat log as a text file in a folder of the player's role. Every access by partner
 * gets its path from LogPath; without one, nothing is written and reading gives an empty text.
 * Saving reads the old log, adds the new lines, cuts it to the limit and replaces the whole file.
 */
#include "client/core/base/FileRWHelp.h"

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

std::vector<std::string> LinesOf(const std::string& text) {
    std::vector<std::string> lines;
    // Copied, since the views point into a text that SaveChat builds only for this call.
    for (const std::string_view line : engine::Split(text, '\n'))
        lines.emplace_back(line);
    return lines;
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
    // Reading also makes the folder, before the file is written below.
    const std::string old = ReadChat(roleId);
    // An empty log gets no line break in front, or it would begin with a blank line.
    std::vector<std::string> kept = LinesOf(old.empty() ? lines : old + "\n" + lines);
    // A negative setting counts as 0 and keeps nothing; cast directly, it would become a huge
    // limit.
    const auto limit = static_cast<std::size_t>(std::max(ConfigServices::Get().PrivateChatLines(), 0));
    // The oldest lines are at the front: with a limit of 100 and 103 lines, the first three go.
    if (kept.size() > limit)
        kept.erase(kept.begin(), kept.end() - static_cast<std::ptrdiff_t>(limit));
    engine::ReplaceFile(*path, engine::Join(kept, "\n"));
}

std::string FileRWHelp::ReadChat(const std::string& roleId) {
    const auto path = LogPath(roleId);
    if (path)
        engine::MakeFolder(GetDirectory());
    // A file that is missing or cannot be read gives an empty text.
    return path && engine::FileExists(*path) ? engine::ReadFile(*path).value_or("") : std::string();
}

void FileRWHelp::ClearChatInfo(const std::string& roleId) {
    const auto path = LogPath(roleId);
    // Clearing a log that does not exist creates no file.
    if (path && engine::FileExists(*path))
        engine::ReplaceFile(*path, {});
}

void FileRWHelp::DeleteFile(const std::string& roleId) {
    if (const auto path = LogPath(roleId))
        engine::DeleteFile(*path);
}

}
