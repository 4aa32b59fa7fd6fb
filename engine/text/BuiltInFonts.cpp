#include "engine/text/BuiltInFonts.h"

// The assembler puts the files in as they are; a compiler would take minutes over the numbers.
#define FONT_FILE(name, path)                                                                                          \
    asm(".section .rodata\n.balign 16\n" #name ":\n.incbin \"" path "\"\n" #name "End:\n.byte 0\n.previous\n");        \
    extern "C" const char name[];                                                                                      \
    extern "C" const char name##End[];

FONT_FILE(ombrinLatinFont, OMBRIN_LATIN_FONT)
FONT_FILE(ombrinChineseFont, OMBRIN_CHINESE_FONT)

namespace engine {

std::string_view LatinFontFile() {
    return {ombrinLatinFont, static_cast<std::size_t>(ombrinLatinFontEnd - ombrinLatinFont)};
}

std::string_view ChineseFontFile() {
    return {ombrinChineseFont, static_cast<std::size_t>(ombrinChineseFontEnd - ombrinChineseFont)};
}

}
