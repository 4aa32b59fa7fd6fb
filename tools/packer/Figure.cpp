/*
 * Turns a model with bones into a tree of objects and the mesh files that it refers to. ReadFigure
 * parses the model and hands it to a FigureReader, whose Read describes the bones from the top
 * down and then the skins. Both kinds of description put their meshes into the shared m_contents
 * on the way, and the finished tree goes in front of them. Read moves that list out, so a reader
 * serves for one call.
 */
#include "tools/packer/Figure.h"

#include <stdexcept>

#include "engine/base/Format.h"
#include "engine/base/Json.h"
#include "engine/graphics/MeshFile.h"
#include "tools/packer/MeshBuilder.h"
#include "tools/packer/Skin.h"

using namespace engine;

namespace {

Json ListOf(Vector3 vector) {
    return Json::List{vector.x, vector.y, vector.z};
}

class FigureReader {
public:
    FigureReader(const ModelFile& model, const GltfFile& file) : m_model(model), m_file(file), m_skeleton(file) {}

    std::vector<PackageContent> Read(FigureKind kind) {
        if (!m_skeleton.HasSkin())
            throw std::runtime_error("no bones carry the model; export it with its skeleton");
        Json children{Json::List()};
        if (kind == FigureKind::Whole) {
            for (std::size_t i = 0; i < m_skeleton.Bones().size(); ++i) {
                // Skins are left out here and in Describe, since the loop below puts them directly
                // under the figure.
                if (m_skeleton.Bones()[i].parent < 0 && !IsSkin(i))
                    children.Add(Describe(i));
            }
        }
        for (std::size_t i = 0; i < m_skeleton.Bones().size(); ++i) {
            if (IsSkin(i))
                children.Add(DescribeSkin(i, kind));
        }
        Json object{Json::Members{{"name", m_model.name}}};
        if (kind == FigureKind::Whole)
            object.Set("components", Json::List{Json::Members{{"type", "engine.Animator"}}});
        object.Set("children", children);
        // The description can be inserted only now, because describing the children fills
        // m_contents with their meshes.
        m_contents.insert(m_contents.begin(), {m_model.name + ".object", object.Dump()});
        return std::move(m_contents);
    }

private:
    const tinygltf::Node& NodeOf(std::size_t bone) const { return m_file.NodeAt(m_skeleton.Bones()[bone].node); }
    // A node with a mesh but no skin is a rigid thing that hangs on a bone; Describe gives it a
    // MeshRenderer.
    bool IsSkin(std::size_t bone) const { return NodeOf(bone).mesh >= 0 && NodeOf(bone).skin >= 0; }

    Json Describe(std::size_t index) {
        const Skeleton::Bone& bone = m_skeleton.Bones()[index];
        const tinygltf::Node& node = NodeOf(index);
        Json object{Json::Members{{"name", node.name},
                                  {"position", ListOf(bone.place.position)},
                                  {"rotation", ListOf(EulerAngles(bone.place.turn))}}};
        // A scale within rounding of 1 is left out: 1.00005 on one axis differs by 0.00005 and is
        // dropped, while 1.01 differs by 0.01 and is written.
        if (Length(bone.place.scale - Vector3(1)) > 1e-4f)
            object.Set("scale", ListOf(bone.place.scale));
        if (node.mesh >= 0) {
            MeshBuilder builder(m_file);
            // The mesh stays in the node's own space, for the object already carries the position,
            // rotation and scale.
            builder.Add(node.mesh, Matrix4(1));
            const std::string file = FileFor(node, ".mesh");
            m_contents.push_back({file, EncodeMesh(*builder.Join())});
            const Json fields{Json::Members{{"mesh", ":" + file}, {"materials", MaterialsOf(builder.Materials())}}};
            object.Set("components", Json::List{Json::Members{{"type", "engine.MeshRenderer"}, {"fields", fields}}});
        }
        Json children{Json::List()};
        // Starting behind the bone itself relies on the skeleton listing parents before their
        // children.
        for (std::size_t i = index + 1; i < m_skeleton.Bones().size(); ++i) {
            if (m_skeleton.Bones()[i].parent == static_cast<int>(index) && !IsSkin(i))
                children.Add(Describe(i));
        }
        if (children.Size() > 0)
            object.Set("children", children);
        return object;
    }

    // Wherever the file has it, it stands at the figure's own place: the bones say where it is seen.
    Json DescribeSkin(std::size_t index, FigureKind kind) {
        const tinygltf::Node& node = NodeOf(index);
        const Skin skin = ReadSkin(m_file, m_skeleton, index);
        const std::string file = FileFor(node, ".skin");
        m_contents.push_back({file, EncodeSkin(skin.bones, *skin.mesh)});
        Json fields{Json::Members{{"mesh", ":" + file}, {"materials", MaterialsOf(skin.materials)}}};
        if (kind == FigureKind::Whole) {
            Json bones{Json::List()};
            for (const std::size_t bone : skin.places)
                bones.Add(m_skeleton.Bones()[bone].path);
            // The root is the first bone of the skin's list. It has to be read before the next
            // line moves the list away.
            fields.Set("rootBone", bones[0]);
            fields.Set("bones", std::move(bones));
        }
        const Json renderer{Json::Members{{"type", "engine.SkinnedRenderer"}, {"fields", fields}}};
        return Json::Members{{"name", node.name}, {"components", Json::List{renderer}}};
    }

    std::string FileFor(const tinygltf::Node& node, std::string_view ending) const {
        std::string name = node.name;
        // A slash in a node's name would read as a folder: "arm/left" of the model "hero" becomes
        // "hero-arm-left.mesh".
        std::replace(name.begin(), name.end(), '/', '-');
        return Format("{0}-{1}{2}", m_model.name, name, ending);
    }

    Json MaterialsOf(const std::vector<int>& numbers) const {
        Json materials{Json::List()};
        for (const int number : numbers) {
            const std::string name =
                number < 0 ? "" : m_file.Content().materials.at(static_cast<std::size_t>(number)).name;
            // A material without a name or a file still takes its place as an empty value, so that
            // the list stays in step with the sub-meshes.
            materials.Add(!name.empty() && m_model.hasFile(name) ? Json(":" + name) : Json());
        }
        return materials;
    }

    // Both are only referred to and must outlive the reader.
    const ModelFile& m_model;
    const GltfFile& m_file;
    Skeleton m_skeleton;
    std::vector<PackageContent> m_contents;
};

}

std::vector<PackageContent> ReadFigure(const ModelFile& model, FigureKind kind) {
    const GltfFile file(model.bytes, model.folder);
    return FigureReader(model, file).Read(kind);
}
