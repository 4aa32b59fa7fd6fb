#pragma once

#include "engine/base/Setting.h"

namespace Ombrin {

// Hides stored texts and script files from a glance, under one key of the build. It protects nothing.
class DES {
public:
    // Of at least 8 characters; the first 8 count. Set at the start, before other threads use this.
    static void SetKey(const std::string& encryptKey);

    // As Base64. Empty without a key, so that nothing is stored in the clear.
    static std::string EncryptDES(const std::string& text);
    // What was not made by EncryptDES with this key comes back as it is.
    static std::string DecryptDES(const std::string& text);

    // In place, and the same both ways.
    static void EncryptBytes(std::string& bytes);
    static void DecryptBytes(std::string& bytes) { EncryptBytes(bytes); }

private:
    static inline engine::Setting<std::string> s_key;
};

}
