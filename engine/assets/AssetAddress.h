#pragma once

namespace engine {

class Json;

// How content refers to an asset: "package:file", the file with or without its ending. An empty package stands for the
// own one, an empty file for the first.
struct AssetAddress {
    std::string_view package, file;

    // None for a text of another form.
    static std::optional<AssetAddress> Parse(std::string_view text);
};

// Every text in the content that has the form of an address.
std::vector<std::string> FindAddresses(const Json& content);

}
