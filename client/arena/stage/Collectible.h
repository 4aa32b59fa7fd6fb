#pragma once

#include "engine/assets/ObjectTemplate.h"

namespace Vortak {

// Lies on the floor until the player takes it.
class Collectible : public engine::Component {
public:
    int ID = -1;
    int hitPoint = 0;
    int exp = 0;

    static void Fields(engine::FieldList& fields);
};

// The level's table of pick-ups.
class Collectible_DB : public engine::Asset {
public:
    std::vector<engine::Ref<engine::ObjectTemplate>> objList;

    static void Fields(engine::FieldList& fields);
};

}
