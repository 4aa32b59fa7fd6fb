/*
 * Decodes package files and turns them into assets together with all that they refer to. The
 * constructor queues the requested files; AreAllDecoded() walks the queue and appends what each
 * decoded file refers to, so the queue grows while it is walked. Only when its end is reached does
 * Update() make the assets, from the back, until the deadline passes. The results are gathered
 * once all are made.
 */
#include "engine/assets/AssetLoading.h"

#include "engine/assets/AssetAddress.h"
#include "engine/assets/AssetTypes.h"
#include "engine/assets/PackageFile.h"
#include "engine/assets/PackageStore.h"
#include "engine/assets/TextAsset.h"
#include "engine/base/Log.h"

namespace engine {

DecodedAsset DecodedAsset::From(const PackageFile& file, std::size_t index) {
    DecodedAsset decoded;
    auto bytes = file.Read(index);
    if (!bytes)
        return decoded;
    const std::string& name = file.FileNames()[index];
    Guarded(file.Name() + ":" + name, [&] {
        if (AssetTypes::IsDescription(name)) {
            std::string error;
            auto content = Json::Parse(*bytes, &error);
            if (!content || !content->IsObject())
                throw std::runtime_error(content ? "is no JSON object" : error);
            decoded.content = std::move(*content);
            decoded.references = FindAddresses(decoded.content);
            return;
        }
        // Without a dot the position is cut to the length of the name, which gives an empty
        // ending.
        const std::string ending = name.substr(std::min(name.rfind('.'), name.size()));
        const auto* const decode = AssetTypes::Find(ending);
        decoded.asset = decode ? (*decode)(std::move(*bytes)) : std::make_unique<BytesAsset>(ending, std::move(*bytes));
    });
    return decoded;
}

AssetLoading::AssetLoading(Package& package, std::vector<std::size_t> files)
    : m_package(package), m_files(std::move(files)) {
    for (const std::size_t file : m_files)
        Want(m_package, file);
}

void AssetLoading::Want(const Ref<Package>& package, std::size_t index) {
    // Each file is queued once, which also ends the search when files refer to each other in a
    // circle.
    if (!m_known.emplace(package, index).second)
        return;
    package->Prepare(index);
    m_wanted.emplace_back(package, index);
}

bool AssetLoading::AreAllDecoded() {
    // The count is kept between calls, so the walk resumes at the file it had to wait for.
    for (; m_decodedCount < m_wanted.size(); ++m_decodedCount) {
        // A copy, since Want() may append to the list and move its elements.
        const auto [package, index] = m_wanted[m_decodedCount];
        if (!package)
            continue;
        const Package::Slot& slot = package->m_slots[index];
        if (slot.isBeingDecoded)
            return false;
        if (!slot.decoded)
            continue;
        for (const std::string& reference : slot.decoded->references) {
            // Has a value, because FindAddresses() keeps only texts that Parse() accepts.
            const auto address = AssetAddress::Parse(reference);
            const Ref<Package> other = package->FindPackage(address->package);
            if (const auto file = other ? other->m_file->Find(address->file) : std::nullopt)
                Want(other, *file);
        }
    }
    return true;
}

void AssetLoading::Update(std::chrono::steady_clock::time_point deadline) {
    if (!AreAllDecoded())
        return;
    while (m_made.size() < m_wanted.size()) {
        const auto& [package, index] = m_wanted[m_wanted.size() - 1 - m_made.size()];
        m_made.push_back(package ? package->Get(index) : Ref<Asset>());
        if (std::chrono::steady_clock::now() >= deadline)
            return;
    }
    // Read from the slots, as the made assets are in reverse order and include those that were
    // only referred to.
    for (const std::size_t file : m_files)
        m_results.push_back(m_package ? m_package->m_slots[file].asset : Ref<Asset>());
    m_isDone = true;
}

float AssetLoading::Progress() const {
    // Every file counts twice, decoded and made: with 4 wanted, 4 decoded and 2 made it is 6 / 8.
    // The value can fall when new references lengthen the queue.
    return m_wanted.empty()
               ? 0
               : static_cast<float>(m_decodedCount + m_made.size()) / (2 * static_cast<float>(m_wanted.size()));
}

}
