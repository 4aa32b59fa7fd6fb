#pragma once

#include "engine/object/TypeInfo.h"

namespace engine {

class PackageFile;
struct DecodedAsset;

// What becomes of the assets that were loaded from a package when it closes.
enum class LoadedAssets { Keep, Destroy };

// An open package. Its files become assets when they are asked for, and stay the same ones until a sweep or somebody
// frees them.
//
// Assets refer to one another by AssetAddress, "package:file"; the other package has to be open then. What is missing
// or broken is absent, with a log line.
class Package : public Mortal {
public:
    ~Package() override;

    // As content refers to it, "prefab/fx/hit.bundle"; that need not be the name of its file.
    const std::string& Name() const;
    // In the order of the package; the first one is its main asset.
    const std::vector<std::string>& FileNames() const;
    bool Has(std::string_view fileName) const;
    std::string Describe() const override;

    // By the file's name, with or without its ending, in whatever letter case. Absent when there is no such T.
    template <class T = Asset>
    Ref<T> Load(std::string_view fileName) {
        return dynamic_cast<T*>(Load(fileName, [](Mortal& asset) { return dynamic_cast<T*>(&asset) != nullptr; }));
    }
    // One for each file, absent where it is broken.
    std::vector<Ref<Asset>> LoadAll();
    // The same, read and decoded in the background together with what they refer to.
    Pending<Ref<Asset>> LoadAsync(std::string_view fileName);
    Pending<std::vector<Ref<Asset>>> LoadAllAsync();

    void Close(LoadedAssets assets);

private:
    friend class AssetLoading;
    friend class PackageStore;

    struct Slot {
        Ref<Asset> asset;
        // Waits to be made into the asset.
        std::unique_ptr<DecodedAsset> decoded;
        bool isBeingDecoded = false;
    };

    explicit Package(std::shared_ptr<const PackageFile> file);

    Asset* Load(std::string_view fileName, bool (*isMeant)(Mortal&));
    Ref<Asset> Get(std::size_t index);
    void Make(std::size_t index, DecodedAsset decoded);
    void Fill(Asset& asset, const TypeInfo* type, const Json& content);
    // As an address names it: this one when empty.
    Ref<Package> FindPackage(std::string_view name);
    // Decodes in the background, unless that is done already.
    void Prepare(std::size_t index);

    std::shared_ptr<const PackageFile> m_file;
    std::vector<Slot> m_slots;
    bool m_isClosed = false;
};

}
