/*
 * Reads content and the names of packages into a References and logs each fault it returns. It
 * exits with 0 when there are none, 1 when there are some and 2 when called wrongly, so a build
 * can stop on it.
 */
#include <cstdio>

#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "schema/devserver/world.pb.h"
#include "tools/references/References.h"

// check_content CONTENT PACKAGES: what configuration, server, packages and scripts say of one another, once all is
// packed.
int main(int count, char** arguments) {
    if (count != 3) {
        std::fprintf(stderr, "usage: %s CONTENT PACKAGES\n", arguments[0]);
        return 2;
    }
    const std::string content = arguments[1], packages = arguments[2];
    std::vector<std::string> faults;
    try {
        References references;
        references.sources.ReadConfiguration(content + "/config/manifest.xml");
        references.sources.ReadRecord(content + "/server/world.txt", DevServer::World::descriptor());
        references.sources.ReadObjects(content + "/packages");
        references.sources.ReadScripts(content + "/scripts");
        // Drops the folder and the slash after it, so that out/prefab/fx/hit.bundle in the folder
        // out is known as prefab/fx/hit.bundle.
        for (const std::string& file : engine::ListAllFiles(packages))
            references.packages.insert(file.substr(packages.size() + 1));
        faults = references.Faults();
    } catch (const std::exception& error) {
        // An exception ends the check early, and its text stands in for the list of faults.
        faults = {error.what()};
    }
    for (const std::string& fault : faults)
        engine::LogText(engine::LogLevel::Error, fault);
    return faults.empty() ? 0 : 1;
}
