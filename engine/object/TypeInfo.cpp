/*
 * Looks up component and data asset types by dotted name or by C++ type. Both maps hold pointers
 * to the statics of TypeOf and own nothing.
 */
#include "engine/object/TypeInfo.h"

#include <typeindex>

#include "engine/base/Text.h"

namespace engine {

namespace {

struct KnownTypes {
    std::map<std::string, const TypeInfo*, std::less<>> byName;
    std::unordered_map<std::type_index, const TypeInfo*> byType;
};

KnownTypes& Known() {
    static KnownTypes known;
    return known;
}

}

TypeInfo detail::NameType(const std::type_info& type) {
    TypeInfo info;
    info.cppType = &type;
    info.fullName = ReplaceAll(ReadableTypeName(type), "::", ".");
    // Without a dot rfind gives npos, and npos + 1 wraps to 0: the whole name is the short one.
    info.shortName = info.fullName.substr(info.fullName.rfind('.') + 1);
    return info;
}

void Types::AddType(const TypeInfo& type) {
    // emplace keeps what is there, so of two types with the same name the first stays.
    Known().byName.emplace(type.fullName, &type);
    Known().byType.emplace(*type.cppType, &type);
}

const TypeInfo* Types::Find(std::string_view fullName) {
    const auto found = Known().byName.find(ReplaceAll(std::string(fullName), "::", "."));
    return found == Known().byName.end() ? nullptr : found->second;
}

std::vector<const TypeInfo*> Types::All() {
    std::vector<const TypeInfo*> all;
    for (const auto& [name, type] : Known().byName)
        all.push_back(type);
    return all;
}

const TypeInfo* Types::Find(const std::type_info& type) {
    const auto found = Known().byType.find(type);
    return found == Known().byType.end() ? nullptr : found->second;
}

}
