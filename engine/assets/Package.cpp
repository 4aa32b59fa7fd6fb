/*
 * Turns the files of an open package into assets on demand and keeps one slot for each file, at
 * the file's index. Load, LoadAll and the references inside content all end in Get, which returns
 * what the slot holds or has Make build it, from what Prepare decoded on a worker or by decoding
 * on the spot. Make fills the slot before Fill reads the content, because Fill can come back to
 * Get for the same file. Close empties the slots and gives the package back to PackageStore.
 */
#include "engine/assets/Package.h"

#include <numeric>

#include "engine/assets/AssetAddress.h"
#include "engine/assets/AssetLoading.h"
#include "engine/assets/ObjectTemplate.h"
#include "engine/assets/PackageFile.h"
#include "engine/assets/PackageStore.h"
#include "engine/assets/TextAsset.h"
#include "engine/base/Log.h"
#include "engine/frame/Workers.h"

namespace engine {

namespace {

// Assets that refer to assets that refer to assets: ends what no sound content reaches before the stack does.
constexpr int DeepestReference = 250;
// Counts the Get calls that are inside one another, over all packages, since a chain of references
// may cross from one into the next. It is a plain int, so Get has to stay on one thread.
int s_depth = 0;

// Resolves the references of a data asset; it knows no objects.
class DataReferences : public ReferenceTable {
public:
    explicit DataReferences(const AssetFinder& findAsset) : m_findAsset(findAsset) {}
    Mortal* FindAsset(std::string_view name, bool (*isMeant)(Mortal&)) override { return m_findAsset(name, isMeant); }

private:
    // Only borrowed: the finder has to live longer than this object, as the local one in Fill
    // does.
    const AssetFinder& m_findAsset;
};

std::unique_ptr<Asset> MakeData(const TypeInfo& type) {
    std::unique_ptr<Mortal> made = type.make ? type.make() : nullptr;
    Asset* const asset = dynamic_cast<Asset*>(made.get());
    if (!asset)
        throw std::runtime_error(type.fullName + " is no data asset");
    // Let go only after the cast has succeeded. On the throw above, `made` still owns the object
    // and frees it.
    made.release();
    return std::unique_ptr<Asset>(asset);
}

}

// The slots get their size through m_file, which works because the class declares m_file before
// m_slots.
Package::Package(std::shared_ptr<const PackageFile> file) : m_file(std::move(file)), m_slots(FileNames().size()) {}

// Defined here because the slots own DecodedAsset through a unique_ptr, and the header only
// declares that type.
Package::~Package() = default;

const std::string& Package::Name() const {
    return m_file->Name();
}

const std::vector<std::string>& Package::FileNames() const {
    return m_file->FileNames();
}

bool Package::Has(std::string_view fileName) const {
    return m_file->Find(fileName).has_value();
}

std::string Package::Describe() const {
    return "package " + Name();
}

// Several files can match one name: "hit" means both "hit.object" and "hit.data". They are tried
// in package order until one can be made and has the right type. Those that were passed over stay
// loaded in their slots.
Asset* Package::Load(std::string_view fileName, bool (*isMeant)(Mortal&)) {
    for (auto index = m_file->Find(fileName); index; index = m_file->Find(fileName, *index + 1)) {
        const Ref<Asset> asset = Get(*index);
        if (asset && isMeant(*asset))
            return asset.Get();
    }
    LogWarning("{0}: no usable asset \"{1}\"", Describe(), fileName);
    return nullptr;
}

std::vector<Ref<Asset>> Package::LoadAll() {
    std::vector<Ref<Asset>> all;
    for (std::size_t i = 0; i < m_slots.size(); ++i)
        all.push_back(Get(i));
    return all;
}

// Takes the first file that matches, whatever it becomes. Load, in contrast, goes on to the next
// match when the type does not fit.
Pending<Ref<Asset>> Package::LoadAsync(std::string_view fileName) {
    const auto index = m_file->Find(fileName);
    if (!index) {
        LogWarning("{0}: no asset \"{1}\"", Describe(), fileName);
        return {};
    }
    const auto state = std::make_shared<PendingState<Ref<Asset>>>();
    PackageStore::Run(AssetLoading(*this, {*index}), [state](const AssetLoading& loading) {
        state->progress = loading.Progress();
        if (loading.IsDone())
            state->Finish(loading.Results().front());
    });
    return Pending(state);
}

Pending<std::vector<Ref<Asset>>> Package::LoadAllAsync() {
    std::vector<std::size_t> all(m_slots.size());
    std::iota(all.begin(), all.end(), 0);
    const auto state = std::make_shared<PendingState<std::vector<Ref<Asset>>>>();
    PackageStore::Run(AssetLoading(*this, std::move(all)), [state](const AssetLoading& loading) {
        state->progress = loading.Progress();
        if (loading.IsDone())
            state->Finish(loading.Results());
    });
    return Pending(state);
}

void Package::Prepare(std::size_t index) {
    Slot& slot = m_slots[index];
    if (slot.asset || slot.decoded || slot.isBeingDecoded)
        return;
    slot.isBeingDecoded = true;
    const auto decoded = std::make_shared<std::unique_ptr<DecodedAsset>>();
    // The worker shares the file and not the package, which may be gone before the decoding ends.
    // The second function therefore asks the Ref before it touches a slot.
    Workers::Run([file = m_file, index,
                  decoded] { *decoded = std::make_unique<DecodedAsset>(DecodedAsset::From(*file, index)); },
                 [self = Ref<Package>(this), index, decoded] {
                     if (!self)
                         return;
                     self->m_slots[index].isBeingDecoded = false;
                     self->m_slots[index].decoded = std::move(*decoded);
                 });
}

Ref<Asset> Package::Get(std::size_t index) {
    // Stays valid through the nested calls that Make sets off, since m_slots gets its size in the
    // constructor and does not grow.
    Slot& slot = m_slots[index];
    // Whoever is still loading from it when it closes gets no more.
    if (slot.asset || m_isClosed)
        return slot.asset;
    // A circle does not get this far, because its second visit finds the slot filled. Only a long
    // chain does: with 250 calls open, the next one is refused.
    if (s_depth >= DeepestReference) {
        LogError("{0}: assets refer to one another too deeply", Describe());
        return {};
    }
    // Taken out of the slot, so it is used once; a later attempt decodes the file again.
    const std::unique_ptr<DecodedAsset> prepared = std::move(slot.decoded);
    ++s_depth;
    const bool isSound = Guarded(Name() + ":" + FileNames()[index], [&] {
        Make(index, prepared ? std::move(*prepared) : DecodedAsset::From(*m_file, index));
    });
    // Reached only when Guarded returns, so it must not let an exception through, or the depth
    // would stay raised.
    --s_depth;
    // Make can fail after it has filled the slot. Destroying the asset makes the slot read absent,
    // so the caller gets nothing and the next Get tries again.
    if (!isSound)
        Assets::Destroy(slot.asset);
    return slot.asset;
}

void Package::Make(std::size_t index, DecodedAsset decoded) {
    const std::string& fileName = FileNames()[index];
    const TypeInfo* type = nullptr;
    std::unique_ptr<Asset> made = std::move(decoded.asset);
    if (!made && decoded.content.IsObject()) {
        if (fileName.ends_with(".data")) {
            const std::string& typeName = decoded.content["type"].Text();
            type = Types::Find(typeName);
            // An unknown type is kept as a BytesAsset made from its name and the content as text.
            // `type` stays null then, so Fill reads no fields into it.
            made = type ? MakeData(*type) : std::make_unique<BytesAsset>(typeName, decoded.content.Dump());
        } else {
            made = std::make_unique<ObjectTemplate>();
        }
    }
    if (!made)
        return;

    Asset& asset = Assets::Keep(std::move(made));
    // "fx/hit.object" gives the name "hit", and "fx/a.b.data" gives "a.b".
    const std::string_view lastPart = std::string_view(fileName).substr(fileName.rfind('/') + 1);
    asset.SetName(std::string(lastPart.substr(0, lastPart.rfind('.'))));
    Assets::EnterPackage(asset, Name() + ":" + fileName);
    // It is known from here on, so that assets may refer to one another in a circle.
    m_slots[index].asset = asset;
    // In a circle, the other asset is handed this one before its fields are read. It can keep the
    // reference, but must not count on the values until Loaded.
    Fill(asset, type, decoded.content);
    asset.Loaded();
}

void Package::Fill(Asset& asset, const TypeInfo* type, const Json& content) {
    const AssetFinder findAsset = [this](std::string_view text, bool (*isMeant)(Mortal&)) -> Mortal* {
        const auto address = AssetAddress::Parse(text);
        const Ref<Package> package = address ? FindPackage(address->package) : Ref<Package>();
        return package ? package->Load(address->file, isMeant) : nullptr;
    };
    if (auto* const objects = dynamic_cast<ObjectTemplate*>(&asset)) {
        objects->m_root = ObjectContent::Read(content, findAsset);
        if (objects->m_root->Name().empty())
            objects->m_root->SetName(asset.Name());
    } else if (type) {
        DataReferences references(findAsset);
        ReadFields(*type->fields, static_cast<Mortal*>(&asset), content["fields"], references);
    }
}

Ref<Package> Package::FindPackage(std::string_view name) {
    // The empty name skips the store, so it means this very package even if another of the same
    // name was opened later.
    return name.empty() ? Ref<Package>(this) : PackageStore::Find(name);
}

void Package::Close(LoadedAssets assets) {
    // Set first, so that a Get during the rest of the closing fills no slot again.
    m_isClosed = true;
    for (Slot& slot : m_slots) {
        const Ref<Asset> asset = std::move(slot.asset);
        if (!asset)
            continue;
        // With Keep this is all that happens to the asset: it lives on, but no longer counts as
        // held by a package.
        Assets::LeavePackage(*asset);
        if (assets == LoadedAssets::Destroy)
            Assets::Destroy(asset);
    }
    Die();
    // Comes last, since it gives up the ownership of this object. The memory stays until the end
    // of the frame, so the call can still return.
    PackageStore::Remove(*this);
}

}
