/*
 * Bakes a skinned figure and its animations into a picture, so that a shader can pose it without
 * bones. Bake collects the skins, then BakeClips poses the skeleton frame by frame and appends the
 * place and facing of each corner to m_corners. Paint packs these into pixels, and JoinMeshes
 * makes one mesh of the skins. Both go through m_skins in the same order, so corner i of frame f
 * is entry f * corners + i of the bake. The descriptions of the material and the clips tie the
 * files together.
 */
#include "tools/packer/Crowd.h"

#include <cmath>
#include <stdexcept>

#include "engine/base/Json.h"
#include "engine/graphics/MeshFile.h"
#include "engine/graphics/Picture.h"
#include "tools/packer/Clip.h"
#include "tools/packer/MeshBuilder.h"
#include "tools/packer/Skin.h"

using namespace engine;

namespace {

constexpr float FrameRate = 30;
// The three pixels are the high bytes of the place, its low bytes and the facing. 2048 is no
// multiple of 3, so a corner can run over the end of a row: corner 682 starts at pixel 2046 and
// ends in the next row.
constexpr int WidestPicture = 2048, MostRows = 4096, PixelsOfCorner = 3;

struct Corner {
    Vector3 place, facing;
};

// Where the curves of a clip bring the bones of a skeleton, seen from the figure.
std::vector<Matrix4> PoseAt(const Skeleton& skeleton, const AnimationClip& clip, float seconds) {
    std::map<std::string_view, std::size_t> byPath;
    std::vector<Placement> places;
    // Starts from the rest pose, which stays wherever the clip has no curve. The keys of byPath
    // point into the skeleton's own paths.
    for (const Skeleton::Bone& bone : skeleton.Bones()) {
        byPath.emplace(bone.path, places.size());
        places.push_back(bone.place);
    }
    for (const AnimationCurve& curve : clip.Curves()) {
        const auto bone = byPath.find(curve.path);
        if (bone == byPath.end())
            continue;
        Placement& place = places[bone->second];
        // "localRotation.y" gives 1. The clips come from ReadClips, whose properties end in one of
        // these letters.
        const int part = static_cast<int>(std::string_view("xyzw").find(curve.property.back()));
        const float value = curve.curve.At(seconds);
        if (curve.property.starts_with("localPosition"))
            place.position[part] = value;
        else if (curve.property.starts_with("localScale"))
            place.scale[part] = value;
        else
            (part == 0 ? place.turn.x : part == 1 ? place.turn.y : part == 2 ? place.turn.z : place.turn.w) = value;
    }
    std::vector<Matrix4> inFigure;
    for (std::size_t i = 0; i < places.size(); ++i) {
        const int parent = skeleton.Bones()[i].parent;
        // The four numbers of a rotation are interpolated each on its own curve, so between keys
        // their length is no longer 1.
        const Matrix4 local = Compose(places[i].position, Normalized(places[i].turn), places[i].scale);
        // The parent's matrix must already be there, so bones have to come after their parents in
        // the skeleton.
        inFigure.push_back(parent < 0 ? local : inFigure[static_cast<std::size_t>(parent)] * local);
    }
    return inFigure;
}

void AddCorners(const Skin& skin, const std::vector<Matrix4>& inFigure, std::vector<Corner>& corners) {
    std::vector<Matrix4> carried;
    // Right to left: from the mesh to the bone at rest, then with the bone to where this frame has
    // it.
    for (std::size_t i = 0; i < skin.places.size(); ++i)
        carried.push_back(inFigure[skin.places[i]] * skin.bones.toBones[i]);
    for (std::size_t i = 0; i < skin.mesh->Positions().size(); ++i) {
        const Vector4 numbers = skin.mesh->Uvs(SkinnedMesh::NumbersSet)[i];
        const Vector4 shares = skin.mesh->Uvs(SkinnedMesh::SharesSet)[i];
        Matrix4 place(0);
        // The matrices of four bones are mixed by their shares. A share of 0 adds nothing, but its
        // number is looked up all the same and has to be a valid one.
        for (int part = 0; part < 4; ++part)
            place += carried[static_cast<std::size_t>(numbers[part])] * shares[part];
        // Mixing and scaling change the length of a normal, and Paint needs its parts between -1
        // and 1.
        corners.push_back({TransformPoint(place, skin.mesh->Positions()[i]),
                           Normalized(TransformDirection(place, skin.mesh->Normals()[i]))});
    }
}

class CrowdBaker {
public:
    CrowdBaker(const ModelFile& model, const GltfFile& file) : m_model(model), m_file(file), m_skeleton(file) {}

    std::vector<PackageContent> Bake() {
        for (std::size_t i = 0; i < m_skeleton.Bones().size(); ++i) {
            const tinygltf::Node& node = m_file.NodeAt(m_skeleton.Bones()[i].node);
            if (node.mesh >= 0 && node.skin >= 0)
                m_skins.push_back(ReadSkin(m_file, m_skeleton, i));
        }
        if (m_skins.empty())
            throw std::runtime_error("no bones carry the model; export it with its skeleton");
        // Must run before Paint and before the division by m_frames below: it fills m_corners, and
        // it throws if there isn't a single frame.
        const Json clips = BakeClips();
        const auto [picture, reach] = Paint();
        const std::string mesh = m_model.name + "-mesh", material = m_model.name + "-material",
                          bake = m_model.name + "-bake";
        Json values{Json::Members{{"_Bake", ":" + bake + ".png"},
                                  {"_BakeSize", reach},
                                  {"_BakeCorners", static_cast<std::int64_t>(m_corners.size() / m_frames)}}};
        // The crowd is drawn with one material, so only the texture of the first part of the first
        // skin can count. A negative number means no material.
        const int first = m_skins.front().materials.front();
        const std::string texture =
            first < 0 ? "" : m_file.Content().materials.at(static_cast<std::size_t>(first)).name + ".png";
        // ".png" alone has four characters, so a longer text means that the material has a name.
        if (texture.size() > 4 && m_model.hasFile(texture))
            values.Set("_MainTex", ":" + texture);
        const Json look{Json::Members{
            {"shader", "Scene/Crowd"}, {"keywords", Json::List{Json("BAKED")}}, {"values", std::move(values)}}};
        const Json fields{
            Json::Members{{"mesh", ":" + mesh + ".mesh"}, {"material", ":" + material + ".data"}, {"clips", clips}}};
        return {{m_model.name + ".data", Describe("Ombrin.Rendering.Optimize.GPUAnimationData", fields)},
                {material + ".data", Describe("engine.Material", look)},
                {mesh + ".mesh", EncodeMesh(*JoinMeshes())},
                {bake + ".png", EncodePng(picture)}};
    }

private:
    static std::string Describe(std::string_view type, const Json& fields) {
        return Json(Json::Members{{"type", type}, {"fields", fields}}).Dump();
    }

    Json BakeClips() {
        Json list{Json::List()};
        // Parses the same bytes a second time, which is why the paths of the curves match those of
        // m_skeleton.
        for (const NamedClip& named : ReadClips(m_model.bytes, m_model.folder)) {
            const AnimationClip& clip = *named.clip;
            // 0.51 s are 15.3 frames and become 15, with a length of 0.5 s in the list. A clip
            // without length still gets one frame, its pose.
            const int count = std::max(static_cast<int>(std::round(clip.Length() * FrameRate)), 1);
            // Added before the frames are, since m_frames now is the number of the clip's first
            // one: after a clip of 15 frames the next begins at 15.
            list.Add(Json::Members{{"name", named.name},
                                   {"frameBegin", m_frames},
                                   {"frameCount", count},
                                   {"loop", clip.loops},
                                   {"length", static_cast<float>(count) / FrameRate},
                                   {"frameRate", FrameRate}});
            // The end itself isn't baked: 15 frames go from 0 to 14/30 s.
            for (int frame = 0; frame < count; ++frame)
                AddFrame(PoseAt(m_skeleton, clip, static_cast<float>(frame) / FrameRate));
        }
        if (m_frames == 0)
            throw std::runtime_error("holds no animations");
        return list;
    }

    void AddFrame(const std::vector<Matrix4>& inFigure) {
        for (const Skin& skin : m_skins)
            AddCorners(skin, inFigure, m_corners);
        ++m_frames;
    }

    // As the shader reads it, and half the size of the box that the places are parts of.
    std::pair<Picture, float> Paint() const {
        // Starts above zero, so that a figure with all its corners at the origin doesn't divide by
        // zero.
        float reach = 1e-3f;
        for (const Corner& corner : m_corners)
            reach = std::max({reach, std::abs(corner.place.x), std::abs(corner.place.y), std::abs(corner.place.z)});
        const int pixels = static_cast<int>(m_corners.size()) * PixelsOfCorner;
        // Rounded up: 3000 pixels take 2 rows. The most rows have room for 2796202 corners,
        // counted over all frames; a figure of 2000 corners could have 1398 frames.
        const int rows = (pixels + WidestPicture - 1) / WidestPicture;
        if (rows > MostRows)
            throw std::runtime_error("has too many corners and frames for a crowd");
        Picture picture(WidestPicture, rows, {0, 0, 0, 255});
        auto pixel = picture.pixels.begin();
        const auto byte = [](float part) { return static_cast<std::uint8_t>(std::lround(part * 255)); };
        for (const Corner& corner : m_corners) {
            Colour8 high{0, 0, 0, 255}, low = high;
            std::uint8_t* const highs[] = {&high.r, &high.g, &high.b};
            std::uint8_t* const lows[] = {&low.r, &low.g, &low.b};
            for (int axis = 0; axis < 3; ++axis) {
                // Brings -reach to reach into 0 to 65535 and splits it into two bytes. The middle,
                // 0, becomes 32768, which is 128 high and 0 low; the shader needs reach, as
                // _BakeSize, to get back to the place.
                const auto number = std::lround((corner.place[axis] / reach * 0.5f + 0.5f) * 65535);
                *highs[axis] = static_cast<std::uint8_t>(number >> 8);
                *lows[axis] = static_cast<std::uint8_t>(number & 255);
            }
            // From -1 to 1 into 0 to 1, as a byte can't be negative; 0 becomes 128.
            const Vector3 facing = corner.facing * 0.5f + 0.5f;
            *pixel++ = high;
            *pixel++ = low;
            *pixel++ = {byte(facing.x), byte(facing.y), byte(facing.z), 255};
        }
        return {std::move(picture), reach};
    }

    // One drawing takes one material, so its colours go into the corners.
    std::unique_ptr<Mesh> JoinMeshes() const {
        std::vector<Vector3> places, normals;
        std::vector<Vector4> uvs;
        std::vector<Colour8> colours;
        std::vector<std::uint32_t> indices;
        for (const Skin& skin : m_skins) {
            // Where this skin's corners begin in the joined mesh. Its indices count from 0 and are
            // moved by it: after 100 corners, 5 becomes 105.
            const auto first = static_cast<std::uint32_t>(places.size());
            const Mesh& mesh = *skin.mesh;
            places.insert(places.end(), mesh.Positions().begin(), mesh.Positions().end());
            normals.insert(normals.end(), mesh.Normals().begin(), mesh.Normals().end());
            uvs.insert(uvs.end(), mesh.Uvs().begin(), mesh.Uvs().end());
            colours.insert(colours.end(), mesh.Colours().begin(), mesh.Colours().end());
            // Fills up with white for a mesh without colours, so that there is one for each place
            // and the next skin's colours don't slip.
            colours.resize(places.size(), {255, 255, 255, 255});
            for (int part = 0; part < mesh.SubMeshCount(); ++part) {
                // The parts lose their own materials here, as their indices end up in one list. A
                // corner used by two parts keeps the colour of the later one.
                const Colour8 colour = ColourOf(skin.materials[static_cast<std::size_t>(part)]);
                for (const std::uint32_t index : mesh.Part(part).indices) {
                    indices.push_back(first + index);
                    // Its own colour, if the model has one for each corner.
                    if (mesh.Colours().empty())
                        colours[first + index] = colour;
                }
            }
        }
        auto joined = std::make_unique<Mesh>();
        joined->SetPositions(places);
        joined->SetNormals(normals);
        joined->SetUvs(0, uvs);
        joined->SetColours(colours);
        joined->SetIndices(0, indices);
        // Comes last, when the mesh has its corners and triangles.
        AddCoarser(*joined);
        return joined;
    }

    Colour8 ColourOf(int material) const {
        const std::vector<double> factor = material < 0 ? std::vector<double>()
                                                        : m_file.Content()
                                                              .materials.at(static_cast<std::size_t>(material))
                                                              .pbrMetallicRoughness.baseColorFactor;
        // The model has it in steps of light, and pictures in those of the eye.
        const auto seen = [&](std::size_t i) { return std::pow(static_cast<float>(factor[i]), 1 / 2.2f); };
        // White for no material or an incomplete factor, which leaves the texture as it is.
        // Otherwise a half, 0.5, becomes about 0.73; the factor's alpha is dropped.
        return factor.size() < 3 ? Colour8{255, 255, 255, 255} : Colour{seen(0), seen(1), seen(2), 1}.To8();
    }

    // This and the file are only referred to, so both have to outlive the baker.
    const ModelFile& m_model;
    const GltfFile& m_file;
    Skeleton m_skeleton;
    std::vector<Skin> m_skins;
    // Frame after frame.
    std::vector<Corner> m_corners;
    // Of all clips together. Each frame adds the same number of corners, so m_corners.size()
    // divides by it without a rest.
    std::size_t m_frames = 0;
};

}

std::vector<PackageContent> BakeCrowd(const ModelFile& model) {
    const GltfFile file(model.bytes, model.folder);
    return CrowdBaker(model, file).Bake();
}
