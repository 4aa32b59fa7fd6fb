#pragma once

#include "client/resources/filelist/FileList.h"
#include "engine/web/Web.h"

namespace Ombrin {

// Where a server, or the application, has a package of this name.
std::string PackageAddress(const std::string& resUrl, std::string_view bundleName);

// Where the bytes of packages are collected. What an earlier run has left there is of no use.
std::string PackageDownloadFolder();

// How one package is fetched from a resource server: into its place, once it is what the list says. `collector` is the
// name of the file for its bytes, one for each download at a time. Byte code of the scripts is not taken without a
// check sum. None for an entry that must not be fetched.
std::optional<engine::FileDownload> PackageDownload(const std::string& resUrl, const BundleInfo& info,
                                                    std::string_view collector);

}
