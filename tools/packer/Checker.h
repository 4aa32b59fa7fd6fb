#pragma once

#include "engine/object/ObjectContent.h"

// Reads descriptions as the client will, and complains about what has no meaning there: types, fields, and paths that
// lead nowhere. It goes by the types that were added.
class Checker {
public:
    struct File {
        std::string_view name, bytes;
        const engine::Json* description = nullptr;
    };
    // All files that an address can mean, the likeliest first.
    using Finder = std::function<std::vector<File>(std::string_view address)>;

    explicit Checker(Finder find) : m_find(std::move(find)) {}

    void Check(const File& file, const engine::ObjectContent::Complaints& complain);

private:
    // Something of the type that the file becomes, to ask whether it is meant. None for what cannot be read.
    engine::Asset* StandIn(const File& file);
    engine::Mortal* FindAsset(std::string_view address, bool (*isMeant)(engine::Mortal&));

    Finder m_find;
    std::map<std::pair<const void*, std::string>, std::unique_ptr<engine::Asset>> m_standIns;
};
