/*
 * Passes unpacking and writing to the engine, but turns away empty content before ReplaceFile, so
 * that WriteFile cannot blank an existing file.
 */
#include "client/core/storage/CompressUtility.h"

#include "engine/files/File.h"
#include "engine/files/Zip.h"

namespace Ombrin {

bool CompressUtility::DecompressFile(const std::string& srcFile, const std::string& destFile) {
    return engine::UnzipFirst(srcFile, destFile);
}

bool CompressUtility::WriteFile(const std::string& filePath, std::string_view bytes) {
    return !filePath.empty() && !bytes.empty() && engine::ReplaceFile(filePath, bytes);
}

}
