#pragma once

#include "client/lua/binding/LuaCalls.h"
#include "engine/object/Object.h"

// The toolbox of the scripts. What concerns other subsystems is added where scripts see it.
namespace Voltis::Util {

// Numbers. A text counts as the number that it spells.
std::int32_t Int(const engine::Value& value);
std::int64_t Long(const engine::Value& value);
// With two decimals, halves to even.
float Float(const engine::Value& value);
// What follows the last "_".
std::string Uid(const std::string& uid);

// Since 1970 in universal time, in milliseconds and in seconds.
std::int64_t GetTime();
std::int32_t GetTimeStamp();

// By path: below an object, and beside it.
engine::Ref<engine::Transform> TranChild(const engine::Transform* start, const std::string& path);
engine::Ref<engine::Transform> TranPeer(const engine::Transform* start, const std::string& path);
void ClearChild(const engine::Transform* parent);
// The first component of a type below an object, and all of them at that place.
template <class T>
engine::Ref<T> Get(const engine::Transform* start, const std::string& path) {
    const auto place = TranChild(start, path);
    return place ? place->GetObject().template GetComponent<T>() : nullptr;
}
template <class T>
std::vector<engine::Ref<T>> GetComponents(const engine::Transform* start, const std::string& path) {
    const auto place = TranChild(start, path);
    return place ? place->GetObject().template GetComponents<T>() : std::vector<engine::Ref<T>>();
}
// A new component in place of all of its type.
template <class T>
engine::Ref<T> Add(engine::Object* object) {
    if (!object)
        return nullptr;
    for (const engine::Ref<T>& earlier : object->GetComponents<T>())
        earlier->Destroy();
    return object->AddComponent<T>();
}

std::string md5(std::string_view source);
// Throws when the file can't be read.
std::string md5file(const std::string& path);
// The form in which the game's own accounts send their password. Older servers know no other.
std::string GetSecurityMd5String(const std::string& user_name, const std::string& passwd);
// Letters, digits and "_", at least one.
bool CheckAcountRight(std::string_view strAccount);

std::string GetRelativePath();
// The folder of the configuration's packs, with its "/".
std::string PBDataPath();
// Throws when the file can't be read.
std::string GetFileText(const std::string& path);

// What the scripts decode messages and configuration records with; empty without it.
std::string ClientDescription();
std::string MessageDescription();

}
