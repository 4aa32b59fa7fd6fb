#include "tools/release/Release.h"

#include "client/resources/filelist/FileListFiles.h"
#include "client/resources/loading/ResourceConst.h"
#include "engine/base/Text.h"
#include "engine/digest/Digest.h"
#include "engine/files/File.h"

using namespace Ombrin;

Release Release::FromFolder(const std::string& folder) {
    Release release;
    for (const std::string& path : engine::ListAllFiles(folder)) {
        std::string name = path.substr(folder.size() + 1);
        if (!name.starts_with(ResourceConst::NewFileListName))
            release.packages.emplace(std::move(name), engine::ReadFile(path).value_or(""));
    }
    return release;
}

FileList Release::List() const {
    FileList list;
    for (const auto& [name, bytes] : packages)
        list.AddBundleInfo({.bundleName = name,
                            .crc = engine::Crc32Of(bytes),
                            .size = static_cast<std::uint32_t>(bytes.size()),
                            .md5 = engine::Md5Of(bytes)});
    return list;
}

bool Release::Write(const std::string& folder, const std::function<bool(const std::string&)>& carried) const {
    for (const auto& [name, bytes] : packages) {
        if ((!carried || carried(name)) && !engine::ReplaceFile(folder + "/" + name, bytes))
            return false;
    }
    const std::string listName(ResourceConst::NewFileListName);
    return engine::ReplaceFile(folder + "/" + listName, MakeFileListPackage(listName, List()));
}

bool WriteStartUpFiles(const std::string& source, const std::string& target, const std::string& server) {
    for (const std::string& path : engine::ListAllFiles(source)) {
        const std::string text = engine::ReplaceAll(engine::ReadFile(path).value_or(""), "SERVER", server);
        if (!engine::ReplaceFile(target + path.substr(source.size()), text))
            return false;
    }
    return true;
}
