/*
 * Puts packages written by a test where the client keeps its downloaded ones, and starts the
 * resource system on them. Write stores a file and remembers what it needs, and WriteManifest
 * turns these notes into the manifest package. Start writes that manifest first and then steps
 * frames until the processor answers.
 */
#include "tests/support/resources/PackageWorld.h"

#include "client/resources/loading/ResourceConst.h"
#include "client/resources/loading/ResourcePath.h"
#include "engine/assets/AssetTypes.h"
#include "engine/assets/PackageStore.h"
#include "engine/base/Json.h"
#include "engine/base/Service.h"
#include "engine/effects/EffectTypes.h"
#include "engine/files/File.h"
#include "engine/frame/Frame.h"
#include "engine/graphics/GraphicsTypes.h"

using namespace Ombrin;
using Common::Resource::ResourceProcessor;

PackageWorld::PackageWorld() {
    engine::AddAssetTypes();
    engine::AddGraphicsTypes();
    engine::AddEffectTypes();
    // The flag is static, so a value set by an earlier test would otherwise carry over.
    ResourceProcessor::s_isPartial = false;
}

PackageWorld::~PackageWorld() {
    // The services end here, in the body, because m_folder is destroyed only after it.
    engine::EndServices();
}

void PackageWorld::Write(const std::string& name, const std::vector<engine::PackageContent>& files,
                         std::vector<std::string> needs) {
    engine::ReplaceFile(ResourcePath::persistentBundlePath() + "/" + name, engine::MakePackage(name, files));
    // Writing the same name again replaces its needs. A package without needs gets an entry too,
    // because the manifest lists only the names in this map.
    m_needs[name] = std::move(needs);
}

void PackageWorld::WriteObject(const std::string& name, const std::string& components, std::vector<std::string> needs) {
    Write(name, {{"main.object", R"({"name":"main","components":[)" + components + "]}"}}, std::move(needs));
}

void PackageWorld::WriteManifest() {
    engine::Json::List packages;
    for (const auto& [name, needs] : m_needs)
        packages.push_back(
            engine::Json::Members{{"name", name}, {"needs", engine::Json::List(needs.begin(), needs.end())}});
    const engine::Json manifest = engine::Json::Members{{"type", "engine.PackageManifest"},
                                                        {"fields", engine::Json::Members{{"packages", packages}}}};
    // The manifest goes to the file directly and not through Write, so it does not list itself.
    const std::string name(ResourceConst::PkgBundleFolder);
    engine::ReplaceFile(ResourcePath::persistentBundlePath() + "/" + name,
                        engine::MakePackage(name, {{"manifest.data", manifest.Dump()}}));
}

void PackageWorld::Start() {
    WriteManifest();
    // The flag is shared with the callback, which may still come after the loop has given up and
    // this method has returned. An answer of false leaves it unset, so the loop then runs its full
    // 100 frames.
    const auto isReady = std::make_shared<bool>(false);
    ResourceProcessor::GetInstance().InitResources(
        engine::Delegate<void(bool)>([isReady](bool isFine) { *isReady = isFine; }));
    for (int i = 0; i < 100 && !*isReady; ++i)
        Step();
}

void PackageWorld::Step(int frames, double seconds) {
    for (int i = 0; i < frames; ++i)
        engine::Frame::Step(seconds);
}

bool PackageWorld::IsOpen(const std::string& package) {
    return static_cast<bool>(engine::PackageStore::Find(package));
}
