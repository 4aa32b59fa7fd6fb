#pragma once

#include "client/resources/filelist/FileList.h"

// One version of the resources: packages by name. A server holds all of them, an application carries all or a part.
struct Release {
    std::map<std::string, std::string> packages;

    // What lies in a folder of packed content, without its lists.
    static Release FromFolder(const std::string& folder);
    // What a client compares.
    Ombrin::FileList List() const;
    // The packages with their list, as a file of this name. With `carried` only those of the packages are written,
    // though the list names all.
    bool Write(const std::string& folder, const std::function<bool(const std::string& package)>& carried = {}) const;
};

// The start-up files with the server's address in place of "SERVER".
bool WriteStartUpFiles(const std::string& source, const std::string& target, const std::string& server);
