#pragma once

#include "engine/object/Object.h"

namespace engine {

// An object tree that stands outside the scene: none of its hooks run, it is there to be copied.
using TemplateObject = std::unique_ptr<Object, void (*)(Object*)>;

using AssetFinder = std::function<Mortal*(std::string_view name, bool (*isMeant)(Mortal&))>;

// Object trees as content:
//
//     {"name": "Lamp", "active": true, "tag": "Light", "layer": "Default",
//      "position": [0, 1, 0], "rotation": [0, 90, 0], "scale": [1, 1, 1],
//      "components": [{"type": "Ombrin.World.Spinner", "enabled": true, "fields": {"speed": 90, "axis": "Arm/Hinge"}}],
//      "children": [...]}
//
// All may be missing. What has no meaning, such as a component of an unknown type, is left out and complained about.
class ObjectContent {
public:
    // By default complaints are logged.
    using Complaints = std::function<void(const Json& at, std::string_view reason)>;

    static TemplateObject Read(const Json& content, const AssetFinder& findAsset, const Complaints& complain = {});
    // Each asset that the saved fields of the tree refer to.
    static void VisitAssets(const Object& object, const AssetVisitor& visit);

private:
    class Reader;
};

}
