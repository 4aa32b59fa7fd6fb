/*
 * Decides by the end of a model's name what it is turned into, and returns the finished files with
 * their names. ConvertModel looks for the first entry of Kinds whose end fits and calls its
 * function, which reads the model and encodes the result. EndOfModelsFor goes through the same
 * table the other way, from a content type to the name's end.
 */
#include "tools/packer/Convert.h"

#include "engine/animation/ClipFile.h"
#include "engine/graphics/MeshFile.h"
#include "engine/physics/CollisionFile.h"
#include "tools/packer/Clip.h"
#include "tools/packer/Crowd.h"
#include "tools/packer/Figure.h"
#include "tools/packer/Model.h"
#include "tools/packer/NavigationBake.h"

using namespace engine;

namespace {

using Contents = std::vector<PackageContent>;

Contents ConvertClip(const ModelFile& model) {
    const std::unique_ptr<AnimationClip> clip = ReadClip(model.bytes, model.folder);
    // The name of the file decides here, and replaces what ReadClips has set by the name of the
    // animation.
    clip->loops = model.name.ends_with("-loop");
    return {{model.name + ".clip", EncodeClip(*clip)}};
}

Contents ConvertClips(const ModelFile& model) {
    Contents contents;
    for (const NamedClip& named : ReadClips(model.bytes, model.folder))
        contents.push_back({named.name + ".clip", EncodeClip(*named.clip)});
    return contents;
}

// The entry with the empty end fits all names, so it must stay last: before the others it would
// make a plain mesh of everything. "hero-clips" doesn't end in "-clip", so those two can stand in
// either order.
constexpr struct {
    std::string_view end;
    Contents (*convert)(const ModelFile& model);
    // What content calls it where no other kind will do.
    std::string_view type = "";
} Kinds[] = {
    {"-figure", [](const ModelFile& model) { return ReadFigure(model, FigureKind::Whole); }},
    {"-part", [](const ModelFile& model) { return ReadFigure(model, FigureKind::Part); }},
    {"-loop", ConvertClip},
    {"-clip", ConvertClip},
    {"-clips", ConvertClips},
    {"-crowd", BakeCrowd},
    {"-collision",
     [](const ModelFile& model) -> Contents {
         return {{model.name + ".collision", EncodeCollision(*ToCollision(*ReadModel(model.bytes, model.folder)))}};
     },
     "engine.CollisionMesh"},
    {"-navigation",
     [](const ModelFile& model) -> Contents {
         std::vector<std::string> areas;
         // Fills areas as well, and so must run before the bake that reads them.
         const std::unique_ptr<Mesh> mesh = ReadModel(model.bytes, model.folder, &areas);
         return {{model.name + ".navigation", EncodeNavigation(BakeNavigation(*mesh, areas))}};
     },
     "engine.NavigationMesh"},
    {"",
     [](const ModelFile& model) -> Contents {
         return {{model.name + ".mesh", EncodeMesh(*ReadModel(model.bytes, model.folder))}};
     }},
};

}

// Case counts: "rock.GLB" is no model.
bool IsModel(std::string_view fileName) {
    return fileName.ends_with(".glb") || fileName.ends_with(".gltf");
}

std::string_view EndOfModelsFor(std::string_view type) {
    const auto* const kind =
        std::find_if(std::begin(Kinds), std::end(Kinds), [&](const auto& one) { return one.type == type; });
    return kind == std::end(Kinds) ? "" : kind->end;
}

std::vector<PackageContent> ConvertModel(const ModelFile& model) {
    const auto* const kind = std::find_if(std::begin(Kinds), std::end(Kinds),
                                          [&](const auto& one) { return model.name.ends_with(one.end); });
    // Needs no check for the end of the table, since the last entry fits whatever the others
    // leave.
    return kind->convert(model);
}
