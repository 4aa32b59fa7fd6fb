#include <cstdio>

#include "client/core/storage/DES.h"
#include "engine/base/Json.h"
#include "engine/files/File.h"
#include "tools/release/Scripts.h"

// make_release CONTENT PACKAGED SERVER: completes what an application carries. The scripts and films join its packages,
// in PACKAGED/DataAndroid, these get their list, and the start-up files lead to the server.
int main(int count, char** arguments) {
    if (count != 4) {
        std::fprintf(stderr, "usage: %s CONTENT PACKAGED SERVER\n", arguments[0]);
        return 2;
    }
    const std::string content = arguments[1], packaged = arguments[2], packages = packaged + "/DataAndroid";
    const auto project = engine::Json::Parse(engine::ReadFile(content + "/resources/project.json").value_or(""));
    Ombrin::DES::SetKey(project ? (*project)["storedTextKey"].Text() : "");
    Release release = Release::FromFolder(packages);
    for (const std::string& path : engine::ListAllFiles(content + "/video"))
        release.packages[path.substr(content.size() + 1)] = engine::ReadFile(path).value_or("");
    const bool isDone = AddScripts(release, content + "/scripts") && release.Write(packages) &&
                        WriteStartUpFiles(content + "/startup", packaged, arguments[3]);
    return isDone ? 0 : 1;
}
