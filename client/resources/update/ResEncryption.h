#pragma once

#include "engine/base/Setting.h"

namespace Ombrin {

// One file of an enciphered build: its name in the folder "res", and its path below the player's package folder.
struct ResEncryptionInfo {
    std::string file, src_file;
    bool encryption = false;
};

// A build may scramble its packaged resources. They are then copied out and put right by the install. It keeps curious
// eyes away, and protects nothing: the key is in the application.
class ResEncryption {
public:
    static inline engine::Setting<bool> ResEncryptionEnable{false};
    // The tool that scrambles the files has the same. The project's settings change it.
    static inline engine::Setting<std::string> ResEncryptionKey{"ombrin-resources!"};
    static constexpr const char* ResEncryptionFolder = "res";

    // Empty, with a log line, when the packaged list is missing or broken.
    static std::vector<ResEncryptionInfo> LoadList();
    // Throws when the file cannot be copied.
    static void Install(const ResEncryptionInfo& info);
    // Done twice it changes nothing.
    static void DecryptBytes(std::string& content);
};

}
