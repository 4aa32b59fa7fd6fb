#pragma once

#include "client/resources/filelist/FileList.h"
#include "engine/web/Web.h"

namespace Ombrin {

// How one package is fetched from a resource server: into its place, once it is what the list says. Byte code of the
// scripts is not taken without a check sum. None for an entry that must not be fetched.
std::optional<engine::FileDownload> PackageDownload(const std::string& resUrl, const BundleInfo& info);

}
