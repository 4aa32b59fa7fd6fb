#pragma once

namespace Ombrin {

class CompressUtility {
public:
    // Writes the first entry of a zip archive to `destFile`. False, with a log line, when the archive is missing or
    // damaged and when the entry is empty; the old file then stays.
    static bool DecompressFile(const std::string& srcFile, const std::string& destFile);
    // False for no path or no bytes.
    static bool WriteFile(const std::string& filePath, std::string_view bytes);
};

}
