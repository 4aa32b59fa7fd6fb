#pragma once

#include "client/resources/filelist/FileList.h"
#include "engine/assets/Package.h"

// Where file lists are kept: the local one as a text beside the packages, the others as packages of their own.
namespace Ombrin {

// A list as an asset.
class FileListScriptableObject : public engine::Asset {
public:
    std::vector<BundleInfo> m_FileList;

    static void Fields(engine::FieldList& fields);
};
void AddFileListTypes();

std::string LocalFileListPath();
// None when there is none or it cannot be read.
std::optional<FileList> LoadLocalFileList();
// The packages that it names are on the disk before it is, and the old list stays until all of the new is there.
bool SaveFileList(const FileList& list);

// The list that a package of this name holds. The package is closed.
std::optional<FileList> TakeFileList(const engine::Ref<engine::Package>& package, std::string_view name);
std::string MakeFileListPackage(std::string_view name, const FileList& list);

}
