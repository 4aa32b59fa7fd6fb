#pragma once

namespace Ombrin::Common::Resource {

// What figures are made of; each kind has a cache of its own.
enum class EActorResType {
    EActorRes_Invalid,
    EActorRes_Bone,
    EActorRes_Mesh,
    EActorRes_Animation,
    EActorRes_Prefab,
    EActorRes_Material,
};

// Chooses the folder of the packages.
enum class EActorType { EActor_Invalid, EActor_User, EActor_Character, EActor_Item };

enum class EActorResPreloadType { EActorResPreload_Normal, EActorResPreload_Always };

}
