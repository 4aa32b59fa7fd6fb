/*
 * Keeps the table that leads from a file ending to its decoder and fills in the plain text and
 * byte formats. Add() and Find() share one lock and put endings in lower case, so ".TXT" finds
 * ".txt".
 */
#include "engine/assets/AssetTypes.h"

#include <mutex>

#include "engine/assets/PackageManifest.h"
#include "engine/assets/TextAsset.h"
#include "engine/base/Text.h"
#include "engine/object/TypeInfo.h"

namespace engine {

namespace {

struct Known {
    std::mutex lock;
    std::map<std::string, AssetTypes::Decoder, std::less<>> decoders;
};

Known& All() {
    // Never deleted, so it can still be used while other statics are destroyed at exit.
    static auto* known = new Known;
    return *known;
}

}

void AssetTypes::Add(std::string_view ending, Decoder decoder) {
    std::lock_guard guard(All().lock);
    All().decoders.insert_or_assign(ToLower(std::string(ending)), std::move(decoder));
}

const AssetTypes::Decoder* AssetTypes::Find(std::string_view ending) {
    std::lock_guard guard(All().lock);
    const auto found = All().decoders.find(ToLower(std::string(ending)));
    // The pointer outlives the lock: entries of a map do not move, and none is removed here.
    return found == All().decoders.end() ? nullptr : &found->second;
}

bool AssetTypes::IsDescription(std::string_view fileName) {
    // Unlike the endings in the table, these are compared with their case.
    return fileName.ends_with(".object") || fileName.ends_with(".scene") || fileName.ends_with(".data");
}

void AddAssetTypes() {
    for (const char* ending : {".txt", ".json", ".xml", ".lua", ".bytes", ".bin", ".csv"})
        AssetTypes::Add(ending,
                        [=](std::string bytes) { return std::make_unique<TextAsset>(ending, std::move(bytes)); });
    Types::Add<PackageManifest>();
}

}
