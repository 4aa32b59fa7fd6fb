/*
 * Stores single values and lists of integers through engine::Preferences. Each Save sets its value
 * and flushes, whereas SetInts leaves the flush to a later Save. Lists are kept as one text:
 * IntsToString builds it with ListIntToListString and ArrayTurnStr, and SaveStringToInts takes it
 * apart again with StrTurnArray.
 */
#include "client/core/storage/PlayerPrefsUtils.h"

#include "engine/base/Text.h"
#include "engine/files/Preferences.h"

namespace Ombrin {

using engine::Preferences;

void PlayerPrefsUtils::Save(const std::string& key, const std::string& value) {
    Preferences::SetText(key, value);
    Preferences::Flush();
}

void PlayerPrefsUtils::Save(const std::string& key, float value) {
    Preferences::SetFloat(key, value);
    Preferences::Flush();
}

void PlayerPrefsUtils::Save(const std::string& key, std::int32_t value) {
    Preferences::SetInteger(key, value);
    Preferences::Flush();
}

std::string PlayerPrefsUtils::Read(const std::string& key, const std::string& fallback) {
    return Preferences::Text(key, fallback);
}

float PlayerPrefsUtils::Read(const std::string& key, float fallback) {
    return Preferences::Float(key, fallback);
}

std::int32_t PlayerPrefsUtils::Read(const std::string& key, std::int32_t fallback) {
    return static_cast<std::int32_t>(Preferences::Integer(key, fallback));
}

bool PlayerPrefsUtils::Read(const std::string& key, bool fallback) {
    // Has keeps a missing switch apart from a stored 0. Only 1 is true, so a stored 2 reads as
    // false.
    return Preferences::Has(key) ? Preferences::Integer(key) == 1 : fallback;
}

void PlayerPrefsUtils::SetInts(const std::string& key, const std::vector<std::int32_t>& values) {
    Preferences::SetText(key, IntsToString(values));
}

std::optional<std::vector<std::int32_t>> PlayerPrefsUtils::GetInts(const std::string& key) {
    if (!Preferences::Has(key))
        return {};
    // A key stored with an empty text gives an empty list, not none.
    return SaveStringToInts(Preferences::Text(key));
}

std::string PlayerPrefsUtils::IntsToString(const std::vector<std::int32_t>& values) {
    return ArrayTurnStr(ListIntToListString(values));
}

std::vector<std::int32_t> PlayerPrefsUtils::SaveStringToInts(const std::string& text) {
    std::vector<std::int32_t> values;
    // A piece that fails to parse still takes its place, so later numbers keep their positions:
    // "3,x,20" gives 3, 0, 20.
    for (const std::string& piece : StrTurnArray(text))
        values.push_back(engine::ParseInteger32(piece).value_or(0));
    return values;
}

std::vector<std::string> PlayerPrefsUtils::ListIntToListString(const std::vector<std::int32_t>& values) {
    std::vector<std::string> pieces;
    for (const std::int32_t value : values)
        pieces.push_back(std::to_string(value));
    return pieces;
}

std::string PlayerPrefsUtils::ArrayTurnStr(const std::vector<std::string>& pieces) {
    return engine::Join(pieces, ",");
}

std::vector<std::string> PlayerPrefsUtils::StrTurnArray(const std::string& text) {
    // IntsToString makes an empty text of an empty list, and this brings it back as no pieces
    // rather than one empty piece.
    if (text.empty())
        return {};
    const std::vector<std::string_view> pieces = engine::Split(text, ',');
    // The views point into the caller's text, so they are copied into strings that can outlive it.
    return {pieces.begin(), pieces.end()};
}

}
