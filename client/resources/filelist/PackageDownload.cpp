/*
 * Builds the description of a package download from a list entry, or refuses the entry.
 * PackageDownload checks the entry first and then combines the address, the target path and the
 * file for the collected bytes.
 */
#include "client/resources/filelist/PackageDownload.h"

#include "client/resources/loading/ResourceConst.h"
#include "client/resources/loading/ResourcePath.h"
#include "engine/base/Address.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/files/Path.h"

namespace Ombrin {

std::string PackageAddress(const std::string& resUrl, std::string_view bundleName) {
    std::vector<std::string> parts;
    // Each part is encoded by itself to keep the slashes: "ui/a b" is encoded as "ui" and "a b"
    // and joined again. An address that is not a web address takes the names unchanged.
    for (const std::string_view part : engine::Split(bundleName, '/'))
        parts.push_back(engine::IsWebAddress(resUrl) ? engine::EncodeComponent(part) : std::string(part));
    return engine::Format("{0}/{1}/{2}", resUrl, ResourceConst::PkgBundleFolder, engine::Join(parts, "/"));
}

std::string PackageDownloadFolder() {
    return ResourcePath::persistentDataPath() + "/temp";
}

std::optional<engine::FileDownload> PackageDownload(const std::string& resUrl, const BundleInfo& info,
                                                    std::string_view collector) {
    auto path = engine::SafePath(ResourcePath::persistentBundlePath(), info.bundleName);
    const bool isCode = info.bundleName.starts_with("jit_");
    // The first fault that applies is the one logged. A path that could not be formed is a fault
    // as well, so the code below may use it.
    const char* const fault = !path                           ? "its name leads out of the package folder"
                              : isCode && info.md5.empty()    ? "it has code and no check sum"
                              : !engine::IsWebAddress(resUrl) ? "its server has no web address"
                                                              : nullptr;
    if (fault) {
        engine::LogError("the package \"{0}\" is refused: {1}", info.bundleName, fault);
        return {};
    }
    return engine::FileDownload{.address = PackageAddress(resUrl, info.bundleName),
                                .path = std::move(*path),
                                .partial = engine::Format("{0}/{1}", PackageDownloadFolder(), collector),
                                .size = info.size,
                                .md5 = info.md5};
}

}
