#include "engine/object/TypeInfo.h"

#include "engine/base/Text.h"

namespace engine {

namespace {

std::map<std::string, const TypeInfo*, std::less<>>& Known() {
    static std::map<std::string, const TypeInfo*, std::less<>> known;
    return known;
}

}

TypeInfo detail::NameType(const std::type_info& type) {
    TypeInfo info;
    info.cppType = &type;
    info.fullName = ReplaceAll(ReadableTypeName(type), "::", ".");
    info.shortName = info.fullName.substr(info.fullName.rfind('.') + 1);
    return info;
}

void Types::AddType(const TypeInfo& type) {
    Known().emplace(type.fullName, &type);
}

const TypeInfo* Types::Find(std::string_view fullName) {
    const auto found = Known().find(ReplaceAll(std::string(fullName), "::", "."));
    return found == Known().end() ? nullptr : found->second;
}

}
