# The script behind ombrin_embed. Each file becomes one raw text.
set(items)
foreach(file IN LISTS FILES)
    get_filename_component(name ${file} NAME)
    file(READ ${file} text)
    string(APPEND items "    {\"${name}\", R\"embedded(${text})embedded\"},\n")
endforeach()
file(WRITE ${OUTPUT} "#include \"${HEADER}\"\n
namespace engine {\n
std::span<const EmbeddedText> ${FUNCTION}() {
    static constexpr EmbeddedText files[] = {\n${items}    };
    return files;
}\n
}\n")
