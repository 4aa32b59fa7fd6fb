#pragma once

#include "schema/startup/servers.pb.h"

namespace Ombrin {

// Versions as one number: resources a.b.c.d are a*10000000 + b*100000 + c*1000 + d, applications a.b.c are
// a*10000 + b*100 + c.
std::int32_t ResVersionInt(const StartUp::ResVersion& version);
// -1 for a text that is no version.
std::int32_t AppVersionInt(std::string_view version);
// Of this application.
std::int32_t AppVersionInt();
std::string VersionInt2String(std::int32_t version);
std::string AppVersionInt2String(std::int32_t version);

// What is installed, kept for each channel. The channel that is known at the first use counts for the whole run.
class ClientVersion {
public:
    // The packaged resources and this application, until something else was stored.
    static std::int32_t resVersion();
    static std::int32_t clientVersion();
    // Whether this application has been installed to its end.
    static bool IsInstalled();
    // Each reaches the disk at once.
    static void set_resVersion(std::int32_t version);
    static void set_clientVersion(std::int32_t version);
    // From before the first package of an update lands until the last one has and the version is stored. Who finds it
    // at a start has packages of two versions.
    static bool IsUpdating();
    static void SetUpdating(bool isUpdating);

    static std::string resVersionStr() { return VersionInt2String(resVersion()); }
    static std::string clientVersionStr() { return AppVersionInt2String(clientVersion()); }
};

}
