#include "client/arena/stage/Collectible.h"

namespace Vortak {

void Collectible::Fields(engine::FieldList& fields) {
    fields.Add("ID", &Collectible::ID);
    fields.Add("hitPoint", &Collectible::hitPoint);
    fields.Add("exp", &Collectible::exp);
}

void Collectible_DB::Fields(engine::FieldList& fields) {
    fields.Add("objList", &Collectible_DB::objList);
}

}
