#pragma once

#include "client/lua/binding/LuaState.h"

namespace Ombrin {

// Gives scripts the records of the game protocol and of the configuration, as `pb` and `protobuf_c`:
//
//     pb.load(bytes)                       the types of a description set; may be called for several
//     pb.encode("PBProto.PBMove", {x = 1}) a table as bytes
//     pb.decode("PBProto.PBMove", bytes)   a table with every field: what the bytes leave out has its default, a list
//                                          is empty and a record nil
//
// Encoding takes what the type declares from the table, leaves out scalars that equal their default, and writes a
// record that is there even when it is empty. A value of the wrong kind, broken bytes and a declared field with the
// wrong wire type are errors.
void OpenLuaProto(LuaState& lua);

}
