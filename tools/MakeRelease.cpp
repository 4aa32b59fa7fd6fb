#include <cstdio>

#include "tools/release/Release.h"

// make_release STARTUP PACKAGED SERVER: completes what an application carries. Its packages, in PACKAGED/DataAndroid,
// get their list, and the start-up files lead to the server.
int main(int count, char** arguments) {
    if (count != 4) {
        std::fprintf(stderr, "usage: %s STARTUP PACKAGED SERVER\n", arguments[0]);
        return 2;
    }
    const std::string packaged = arguments[2], packages = packaged + "/DataAndroid";
    return WriteStartUpFiles(arguments[1], packaged, arguments[3]) && Release::FromFolder(packages).Write(packages) ? 0
                                                                                                                    : 1;
}
