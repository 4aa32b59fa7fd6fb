#include "tools/packer/Packer.h"

#include "engine/animation/ClipFile.h"
#include "engine/assets/AssetAddress.h"
#include "engine/assets/AssetTypes.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/files/File.h"
#include "engine/graphics/MeshFile.h"
#include "tools/packer/Clip.h"
#include "tools/packer/Model.h"

using namespace engine;

namespace {

constexpr std::string_view Ending = ".bundle";
constexpr std::string_view BuiltIn = "resources";

std::size_t LineOf(std::string_view text, std::string_view part) {
    const auto place = text.find(part);
    return place == std::string_view::npos
               ? 1
               : 1 + static_cast<std::size_t>(
                         std::count(text.begin(), text.begin() + static_cast<std::ptrdiff_t>(place), '\n'));
}

// Out of the reader's message, "... at line 3, column 5: ...".
std::size_t LineIn(std::string_view message) {
    const auto mark = message.find("line ");
    const auto end = message.find(',', mark);
    return mark == std::string_view::npos
               ? 1
               : static_cast<std::size_t>(ParseInteger(message.substr(mark + 5, end - mark - 5)).value_or(1));
}

// What becomes of a model goes by the end of its name: a clip, something solid, or what it looks like.
PackageContent ConvertModel(std::string name, const std::string& bytes, const std::string& folder) {
    name.resize(name.rfind('.'));
    if (name.ends_with("-clip") || name.ends_with("-loop")) {
        const std::unique_ptr<AnimationClip> clip = ReadClip(bytes, folder);
        clip->loops = name.ends_with("-loop");
        return {name + ".clip", EncodeClip(*clip)};
    }
    const std::unique_ptr<Mesh> mesh = ReadModel(bytes, folder);
    if (name.ends_with("-collision"))
        return {name + ".data", DescribeCollision(*mesh)};
    return {name + ".mesh", EncodeMesh(*mesh)};
}

// The packages of an earlier manifest.
std::vector<std::string> PackedBefore(const std::string& manifestPath) {
    const auto package = FileExists(manifestPath) ? PackageFile::Open(manifestPath) : nullptr;
    const auto manifest = Json::Parse(package ? package->Read(0).value_or("") : "{}").value_or(Json());
    std::vector<std::string> names;
    for (const Json& entry : manifest["fields"]["packages"].Items())
        names.push_back(entry["name"].Text());
    return names;
}

bool WriteChanged(const std::string& path, const std::string& bytes) {
    return (FileExists(path) && ReadFile(path) == bytes) || ReplaceFile(path, bytes);
}

}

bool Packer::Pack(const std::string& packageFolder, const std::string& resourceFolder) {
    FindPackages();
    for (auto& [name, package] : m_packages)
        Read(package);
    if (!m_isSound)
        return false;

    bool isWritten = true;
    for (const auto& [name, package] : m_packages) {
        if (name != BuiltIn) {
            isWritten &= WriteChanged(packageFolder + "/" + name, MakePackage(name, package.contents));
            continue;
        }
        for (const PackageContent& file : package.contents)
            isWritten &= WriteChanged(resourceFolder + "/" + file.name, file.bytes);
    }
    const std::string name = packageFolder.substr(packageFolder.rfind('/') + 1);
    const std::string manifestPath = packageFolder + "/" + name;
    for (const std::string& earlier : PackedBefore(manifestPath)) {
        if (!m_packages.contains(earlier))
            isWritten &= DeleteFile(packageFolder + "/" + earlier);
    }
    return isWritten && WriteChanged(manifestPath, MakePackage(name, {{"manifest.data", Manifest()}}));
}

void Packer::FindPackages() {
    const std::string root = m_source + "/packages/";
    for (const std::string& path : ListAllFiles(m_source + "/packages")) {
        const auto end = path.find(std::string(Ending) + "/", root.size());
        if (end == std::string::npos) {
            Complain(path, 1, "lies in no folder that ends in .bundle");
            continue;
        }
        const std::string folder = path.substr(0, end + Ending.size());
        const std::string name = folder.substr(root.size());
        if (!m_packages.contains(name))
            m_packages[name] = {folder, PackageFile::FromFolder(name, folder), {}, {}};
    }
    const std::string resources = m_source + "/resources";
    m_packages[std::string(BuiltIn)] = {resources, PackageFile::FromFolder(std::string(BuiltIn), resources), {}, {}};
}

void Packer::Read(Package& package) {
    for (std::size_t i = 0; i < package.file->FileNames().size(); ++i) {
        std::string name = package.file->FileNames()[i];
        auto bytes = package.file->Read(i);
        if (!bytes) {
            m_isSound = false;
            continue;
        }
        const std::string path = package.folder + "/" + name;
        if (AssetTypes::IsDescription(name)) {
            Describe(package, path, *bytes);
        } else if (IsModel(name)) {
            try {
                package.contents.push_back(ConvertModel(name, *bytes, path.substr(0, path.rfind('/'))));
            } catch (const std::exception& error) {
                Complain(path, 1, error.what());
            }
            continue;
        }
        package.contents.push_back({name, std::move(*bytes)});
    }
}

void Packer::Describe(Package& package, const std::string& path, std::string& bytes) {
    std::string error;
    const auto content = Json::Parse(bytes, &error);
    if (!content || !content->IsObject())
        return Complain(path, LineIn(error), content ? "is no JSON object" : error);
    if (path.ends_with(".data") && !(*content)["type"].IsText())
        Complain(path, 1, "a data asset needs a \"type\"");
    for (const std::string& text : FindAddresses(*content)) {
        if (const std::string fault = FaultOf(package, text); !fault.empty())
            Complain(path, LineOf(bytes, text), fault);
        const std::string other(AssetAddress::Parse(text)->package);
        const bool isNeeded = m_packages.contains(other) && other != BuiltIn && other != package.file->Name();
        if (isNeeded && std::find(package.needs.begin(), package.needs.end(), other) == package.needs.end())
            package.needs.push_back(other);
    }
    bytes = content->Dump();
}

std::string Packer::FaultOf(const Package& package, std::string_view text) const {
    const auto address = AssetAddress::Parse(text);
    const auto other = m_packages.find(address->package);
    const bool isOwn = address->package.empty();
    if (!isOwn && other == m_packages.end()) {
        // Any text may hold a colon.
        return address->package.ends_with(Ending) ? Format("there is no package \"{0}\"", address->package) : "";
    }
    const PackageFile& file = isOwn ? *package.file : *other->second.file;
    return file.Find(address->file) ? "" : Format("{0} has no file \"{1}\"", file.Name(), address->file);
}

void Packer::Complain(const std::string& path, std::size_t line, std::string_view reason) {
    m_isSound = false;
    LogError("{0}:{1}: {2}", path, line, reason);
}

std::string Packer::Manifest() const {
    Json packages{Json::List()};
    for (const auto& [name, package] : m_packages) {
        if (name == BuiltIn)
            continue;
        Json needs{Json::List()};
        for (const std::string& need : package.needs)
            needs.Add(need);
        packages.Add(Json::Members{{"name", name}, {"needs", needs}});
    }
    const Json fields{Json::Members{{"packages", packages}}};
    return Json(Json::Members{{"type", "engine.PackageManifest"}, {"fields", fields}}).Dump();
}
