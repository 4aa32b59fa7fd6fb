#include "client/resources/startup/ClientVersion.h"

#include "client/core/base/OwnChannel.h"
#include "client/resources/startup/ServerManager.h"
#include "engine/base/Format.h"
#include "engine/base/Text.h"
#include "engine/device/Application.h"
#include "engine/files/Preferences.h"

namespace Ombrin {

namespace {

// One stored version.
struct Stored {
    std::string key;
    std::optional<std::int32_t> version;

    void Prepare(const char* name) {
        if (key.empty())
            key = engine::Format("{0}_{1}", name, OwnChannel().chid());
    }
    std::int32_t Read(std::int32_t fallback) {
        if (!version)
            version = static_cast<std::int32_t>(engine::Preferences::Integer(key, fallback));
        return *version;
    }
    void Store(std::int32_t value) {
        version = value;
        engine::Preferences::SetInteger(key, value);
        engine::Preferences::Flush();
    }
};

struct Versions {
    Stored resources, client, updating;
};

Stored& Resources() {
    Stored& stored = engine::Service<Versions>::Get().resources;
    stored.Prepare("ResVersionKey");
    return stored;
}

Stored& Client() {
    Stored& stored = engine::Service<Versions>::Get().client;
    stored.Prepare("ClientVersionKey");
    return stored;
}

Stored& Updating() {
    Stored& stored = engine::Service<Versions>::Get().updating;
    stored.Prepare("UpdatingKey");
    return stored;
}

}

std::int32_t ResVersionInt(const StartUp::ResVersion& version) {
    return version.major() * 10000000 + version.minor() * 100000 + version.binary() * 1000 + version.resource();
}

std::int32_t AppVersionInt(std::string_view version) {
    const auto parts = engine::Split(version, '.');
    if (parts.size() < 3)
        return -1;
    std::int64_t number = 0;
    for (std::size_t i = 0; i < 3; ++i) {
        const auto part = engine::ParseInteger(parts[i]);
        if (!part)
            return -1;
        number = number * 100 + *part;
    }
    return static_cast<std::int32_t>(number);
}

std::int32_t AppVersionInt() {
    return AppVersionInt(engine::Application::Version());
}

std::string VersionInt2String(std::int32_t version) {
    return engine::Format("{0}.{1}.{2}.{3}", version / 10000000, version % 10000000 / 100000, version % 100000 / 1000,
                          version % 1000);
}

std::string AppVersionInt2String(std::int32_t version) {
    return engine::Format("{0}.{1}.{2}", version / 10000, version % 10000 / 100, version % 100);
}

std::int32_t ClientVersion::resVersion() {
    return Resources().Read(ResVersionInt(ServerManager::instance().resVersion()));
}

std::int32_t ClientVersion::clientVersion() {
    return Client().Read(AppVersionInt());
}

bool ClientVersion::IsInstalled() {
    return engine::Preferences::Has(Client().key) && clientVersion() == AppVersionInt();
}

void ClientVersion::set_resVersion(std::int32_t version) {
    Resources().Store(version);
}

void ClientVersion::set_clientVersion(std::int32_t version) {
    Client().Store(version);
}

bool ClientVersion::IsUpdating() {
    return Updating().Read(0) != 0;
}

void ClientVersion::SetUpdating(bool isUpdating) {
    if (isUpdating != IsUpdating())
        Updating().Store(isUpdating);
}

}
