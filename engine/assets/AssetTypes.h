#pragma once

#include "engine/object/Asset.h"

namespace engine {

// What the files in a package become. The ending of a file's name is its type:
//
//     .object   an ObjectTemplate     .data   a data asset of any described type
//     .scene    a scene               .txt .json .xml .lua .bytes ...   a TextAsset
//
// The folders that know pictures, sounds or fonts add theirs. What nobody added is kept as a BytesAsset.
class AssetTypes {
public:
    // Makes the asset out of a file's bytes, or throws the reason why not. Runs on any thread, so it touches nothing
    // else; what needs the main thread is done in Asset::Loaded.
    using Decoder = std::function<std::unique_ptr<Asset>(std::string bytes)>;

    // At start, before anything is loaded. `ending` has its dot: ".png".
    static void Add(std::string_view ending, Decoder decoder);
    static const Decoder* Find(std::string_view ending);
    // Whether the file is JSON that describes an object, a scene or a data asset.
    static bool IsDescription(std::string_view fileName);
};

// The types of this folder.
void AddAssetTypes();

}
