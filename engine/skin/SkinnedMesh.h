#pragma once

#include "engine/graphics/Mesh.h"

namespace engine {

// A mesh that bones carry, "hero.skin"; the packer makes it out of a model. Each corner has the numbers of up to four
// bones in the third UV set, and their shares in the fourth.
class SkinnedMesh final : public Asset {
public:
    // As many as the shaders take.
    static constexpr std::size_t MostBones = 70;
    static constexpr int NumbersSet = 2, SharesSet = 3;

    Ref<Mesh> mesh;
    // Parents stand before what hangs on them.
    std::vector<std::string> boneNames;
    // From the mesh's rest into each bone.
    std::vector<Matrix4> toBones;

    // Around the corners that each bone carries for the most part, as the bone sees them; none where it carries
    // nothing.
    const std::vector<std::optional<Bounds>>& BoneBounds() const;

    void Loaded() override;
    void VisitAssets(const AssetVisitor& visit) const override;
    // All share one.
    std::unique_ptr<Asset> MakeCopy() const override { return nullptr; }

private:
    friend std::unique_ptr<SkinnedMesh> DecodeSkin(std::string_view bytes);

    // What was read, until the main thread takes it over.
    std::unique_ptr<Mesh> m_read;
    mutable std::vector<std::optional<Bounds>> m_boneBounds;
};

// How a skinned mesh lies in a package. The mesh is given on its own: it need not be an asset yet.
std::string EncodeSkin(const SkinnedMesh& skin, const Mesh& mesh);
// Throws the reason when the bytes are damaged. For any thread.
std::unique_ptr<SkinnedMesh> DecodeSkin(std::string_view bytes);

}
