/*
 * Splits texts into package and file at the first colon and gathers such texts from a whole JSON
 * tree, duplicates included.
 */
#include "engine/assets/AssetAddress.h"

#include "engine/base/Json.h"

namespace engine {

namespace {

void Collect(const Json& content, std::vector<std::string>& found) {
    if (AssetAddress::Parse(content.Text()))
        found.push_back(content.Text());
    for (const Json& item : content.Items())
        Collect(item, found);
    for (const auto& [name, member] : content.Fields())
        Collect(member, found);
}

}

std::optional<AssetAddress> AssetAddress::Parse(std::string_view text) {
    const auto colon = text.find(':');
    if (colon == std::string_view::npos)
        return std::nullopt;
    // Later colons belong to the file: "a:b:c" gives "a" and "b:c". Both parts are views into the
    // given text.
    return AssetAddress{text.substr(0, colon), text.substr(colon + 1)};
}

std::vector<std::string> FindAddresses(const Json& content) {
    std::vector<std::string> found;
    Collect(content, found);
    return found;
}

}
