/*
 * Hands its two arguments to PackConfiguration and turns an exception into a message on stderr and
 * exit code 1; wrong usage gives 2.
 */
#include <cstdio>

#include "tools/config/ConfigPacker.h"

int main(int count, char** arguments) {
    if (count != 3) {
        std::fprintf(stderr, "usage: pack_config MANIFEST FOLDER\n");
        return 2;
    }
    try {
        Ombrin::Tools::PackConfiguration(arguments[1], arguments[2]);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
