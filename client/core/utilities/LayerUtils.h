/*
 * Binds constants to the names of render layers and navigation areas. A constant stores only its
 * name; converting it to int asks the engine's table for the number. That is why the constants can
 * be constexpr although the numbers belong to the project's settings.
 */
#pragma once

#include "engine/object/Layers.h"

namespace Ombrin {

// The render layers and navigation areas that the client knows by name. Each reads as its number in the project's
// tables, -1 when they lack it.
class LayerUtils {
    struct Layer {
        const char* name;
        // The conversion is implicit, so a constant can stand wherever an int is expected. Each
        // conversion is a fresh look-up by name; code that runs often can keep the int.
        operator int() const { return engine::Layers::Number(name); }
    };
    // A type apart from Layer because the tables differ: "Fly" names both a layer and an area, and
    // each must be sought in its own table.
    struct Area {
        const char* name;
        operator int() const { return engine::NavigationAreas::Number(name); }
    };

public:
    static constexpr Layer DefaultLayer{"Default"};
    static constexpr Layer NpcLayer{"NPC"};
    static constexpr Layer OperationNpcLayer{"OperationNpc"};
    static constexpr Layer TeleportLayer{"Teleport"};
    static constexpr Layer UIScenetLayer{"UIScene"};
    static constexpr Layer OutLineLayer{"OutLine"};
    // The look-up goes by the text, not by the constant's name, so the two may differ, as here.
    static constexpr Layer PlayerLayer{"SPC"};
    static constexpr Layer UserLayer{"User"};
    static constexpr Layer UILayer{"UI"};
    static constexpr Layer MonsterLayer{"Monster"};
    static constexpr Layer WatersLayer{"Water"};
    static constexpr Layer AirWallLayer{"AirWall"};
    static constexpr Layer PointToObjectLayer{"PointToObject"};
    static constexpr Layer FlyLayer{"Fly"};
    static constexpr Layer TerrainLayer{"Terrain"};
    static constexpr Layer BuildingLayer{"Building"};
    static constexpr Layer SmallObjectLayer{"SmallObject"};
    static constexpr Layer ObjectLayer{"Object"};
    static constexpr Layer SkyBoxLayer{"Skybox"};
    static constexpr Layer AvatarLayer{"Avatar"};
    static constexpr Layer BlockLayer{"Block"};
    static constexpr Layer Ref_PointToObjectLayer{"PointToObject_Refl"};
    static constexpr Layer DialogLayer{"Dialog"};
    static constexpr Layer CinemaLayer{"Cinema"};

    static constexpr Area AreaWalkable{"Walkable"};
    static constexpr Area AreaCenterWalkable{"CenterWalkable"};
    // The blank is part of the name that is looked up.
    static constexpr Area AreaNotWalkable{"Not Walkable"};
    static constexpr Area AreaJump{"Jump"};
    static constexpr Area AreaFly{"Fly"};
};

}
