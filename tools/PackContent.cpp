#include <cstdio>

#include "tools/packer/Packer.h"

// pack_content CONTENT PACKAGES RESOURCES: see Packer.h.
int main(int count, char** arguments) {
    if (count != 4) {
        std::fprintf(stderr, "usage: %s CONTENT PACKAGES RESOURCES\n", arguments[0]);
        return 2;
    }
    return Packer(arguments[1]).Pack(arguments[2], arguments[3]) ? 0 : 1;
}
