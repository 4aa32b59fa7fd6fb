#pragma once

namespace engine {

// Number parsing that ignores the locale and surrounding blanks; the whole text has to be the number.
std::optional<std::int64_t> ParseInteger(std::string_view text);
// None for one that is too large for 32 bits.
std::optional<std::int32_t> ParseInteger32(std::string_view text);
std::optional<double> ParseNumber(std::string_view text);

std::string_view Trim(std::string_view text);
std::vector<std::string_view> Split(std::string_view text, char separator);
std::string Join(const std::vector<std::string>& parts, std::string_view separator);
std::string ReplaceAll(std::string text, std::string_view from, std::string_view to);
std::string ToLower(std::string text);
std::string ToUpper(std::string text);
bool EqualsIgnoringCase(std::string_view a, std::string_view b);
bool ContainsIgnoringCase(std::string_view text, std::string_view part);

// UTF-8. What is no valid character counts as U+FFFD, one byte long.
char32_t NextCharacter(std::string_view text, std::size_t& at);
std::size_t CountCharacters(std::string_view text);
void AppendCharacter(std::string& text, char32_t character);

// "Ombrin::Common::FxSetting" for typeid(FxSetting).
std::string ReadableTypeName(const std::type_info& type);

}
