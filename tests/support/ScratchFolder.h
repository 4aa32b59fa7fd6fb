#pragma once

#include "engine/files/Folders.h"

// An empty folder for one test, deleted with everything in it at the end. While it lives, the client's folders are in
// it.
class ScratchFolder {
public:
    ScratchFolder();
    ~ScratchFolder();
    ScratchFolder(const ScratchFolder&) = delete;
    ScratchFolder& operator=(const ScratchFolder&) = delete;

    const std::string& Path() const { return m_path; }
    std::string operator/(std::string_view name) const { return m_path + "/" + std::string(name); }

private:
    std::string m_path;
    engine::FolderPaths m_previous;
};
