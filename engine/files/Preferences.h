#pragma once

namespace engine {

// Small values that outlive the run, by key. Changes reach the disk with Flush, all or none of them. Main thread only.
//
// Reading a number of the other kind converts it; reading a number as a text, or a text as a number, gives the
// fallback.
class Preferences {
public:
    static bool Has(std::string_view key);
    static std::int64_t Integer(std::string_view key, std::int64_t fallback = 0);
    static float Float(std::string_view key, float fallback = 0);
    static std::string Text(std::string_view key, std::string_view fallback = {});

    static void SetInteger(std::string_view key, std::int64_t value);
    static void SetFloat(std::string_view key, float value);
    static void SetText(std::string_view key, std::string_view value);
    static void Delete(std::string_view key);

    static bool Flush();

private:
    struct Store;
};

}
