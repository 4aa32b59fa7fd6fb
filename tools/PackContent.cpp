/*
 * Packs a content folder into packages and resources, or prints the types and shader properties
 * that content can name. Both ways first register the types of the engine and the client, which
 * PrintTypes lists from Types::All(). Exit codes are 0 when done, 1 when packing failed and 2 for
 * wrong usage.
 */
#include <cstdio>

#include "client/types/ClientTypes.h"
#include "engine/base/Service.h"
#include "engine/graphics/EmbeddedShaders.h"
#include "engine/graphics/Shader.h"
#include "engine/object/TypeInfo.h"
#include "engine/runtime/Runtime.h"
#include "tools/packer/Packer.h"

using namespace engine;

namespace {

// What content says in the fields of each type.
void PrintTypes() {
    for (const TypeInfo* const type : Types::All()) {
        std::printf("%s%s\n", type->fullName.c_str(), type->isComponent ? "" : " (data)");
        for (const Field& field : type->fields->fields)
            std::printf("    %-24s %s\n", std::string(field.name).c_str(), field.What().c_str());
    }
}

// What materials can set of each.
void PrintShaders() {
    // Indexed by the alternative that a default value holds, so the order must be that of the
    // value's variant.
    constexpr const char* Kinds[] = {"a number", "up to 4 numbers", "a matrix", "the address of a texture"};
    for (const EmbeddedText& file : EmbeddedShaders()) {
        // Embedded files other than .shader are skipped, and so is a shader for which Parse
        // returns nothing.
        const std::unique_ptr<Shader> shader = file.fileName.ends_with(".shader") ? Shader::Parse(file.text) : nullptr;
        if (!shader)
            continue;
        std::printf("%s (shader)\n", shader->Name().c_str());
        for (const auto& [name, value] : shader->Defaults().Values())
            std::printf("    %-24s %s\n", name.Name().c_str(), Kinds[value.index()]);
        for (const Property keyword : shader->Keywords())
            std::printf("    %-24s a keyword\n", keyword.Name().c_str());
    }
}

}

// pack_content CONTENT PACKAGES RESOURCES    see Packer.h
// pack_content --types                       prints what content can name
int main(int count, char** arguments) {
    AddEngineTypes();
    Ombrin::AddClientTypes();
    // With string_view the characters are compared; two char pointers would compare addresses.
    if (count == 2 && arguments[1] == std::string_view("--types")) {
        PrintTypes();
        PrintShaders();
        return 0;
    }
    if (count != 4) {
        std::fprintf(stderr, "usage: %s CONTENT PACKAGES RESOURCES, or --types\n", arguments[0]);
        return 2;
    }
    bool isPacked = false;
    {
        // The block destroys the packer before EndServices runs.
        Packer packer(arguments[1]);
        packer.knowsTypes = true;
        packer.projectOfGame = OMBRIN_PROJECT;
        isPacked = packer.Pack(arguments[2], arguments[3]);
    }
    EndServices();
    return isPacked ? 0 : 1;
}
