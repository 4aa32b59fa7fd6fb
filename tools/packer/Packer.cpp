/*
 * Reads packages and built-in resources from folders, checks them, and writes package files, loose
 * resources and a manifest. Pack goes over the packages in passes, as their files refer to one
 * another: read, put in what descriptions begin with, check and gather needs, turn the JSON back
 * into bytes, write. The passes share m_packages and m_isSound. A fault is logged through Complain
 * and the run goes on to find more, but then nothing is written. Until the checks are over, bytes
 * stay as in the source, because line numbers are counted in them.
 */
#include "tools/packer/Packer.h"

#include "engine/assets/AssetAddress.h"
#include "engine/assets/AssetTypes.h"
#include "engine/assets/PackageFile.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/files/File.h"
#include "engine/object/Layers.h"
#include "tools/packer/Convert.h"
#include "tools/packer/Extend.h"
#include "tools/packer/JsonLines.h"

using namespace engine;

namespace {

constexpr std::string_view Ending = ".bundle";
constexpr std::string_view BuiltIn = "resources";

// Counts the line breaks before the first place where part stands: "c" in the three lines a, b, c
// gives 3. The first place is taken even when a later one is meant, and a part that isn't there
// gives 1.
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

std::string_view Quoted(std::string_view message) {
    // Without quotes npos + 1 wraps to 0, and the whole message comes back.
    const auto start = message.find('"') + 1;
    return message.substr(start, message.rfind('"') - start);
}

bool BeginsWithOthers(std::string_view text) {
    return text.find("\"from\"") != std::string_view::npos;
}

std::string NamesIn(const Json& objects) {
    std::string names;
    for (const Json& object : objects.Items())
        names += Format("{0}\"{1}\"", names.empty() ? "" : ", ", object["name"].Text());
    return names.empty() ? "nothing" : names;
}

// Addresses inside the own package as others have to write them.
Json SeenFromOutside(const Json& content, const std::string& package) {
    if (content.IsText())
        return content.Text().starts_with(':') && AssetAddress::Parse(content.Text()) ? Json(package + content.Text())
                                                                                      : content;
    if (content.IsList()) {
        Json list{Json::List()};
        for (const Json& item : content.Items())
            list.Add(SeenFromOutside(item, package));
        return list;
    }
    if (!content.IsObject())
        return content;
    Json::Members members;
    for (const auto& [name, value] : content.Fields())
        members.emplace_back(name, SeenFromOutside(value, package));
    return members;
}

// The packages of an earlier manifest.
std::vector<std::string> PackedBefore(const std::string& manifestPath) {
    const auto package = FileExists(manifestPath) ? PackageFile::Open(manifestPath) : nullptr;
    // File 0 is the manifest, as Pack puts nothing else into that package. Without an earlier one
    // there are no names, so nothing gets deleted.
    const auto manifest = Json::Parse(package ? package->Read(0).value_or("") : "{}").value_or(Json());
    std::vector<std::string> names;
    for (const Json& entry : manifest["fields"]["packages"].Items())
        names.push_back(entry["name"].Text());
    return names;
}

bool WriteChanged(const std::string& path, const std::string& bytes) {
    // A file with the same bytes isn't touched and counts as written; one that can't be read
    // compares as different and is replaced.
    return (FileExists(path) && ReadFile(path) == bytes) || ReplaceFile(path, bytes);
}

}

bool Packer::Pack(const std::string& packageFolder, const std::string& resourceFolder) {
    TakeNames();
    FindPackages();
    for (auto& [name, package] : m_packages) {
        for (File& file : package.files)
            Extend(name, file);
    }
    for (auto& [name, package] : m_packages) {
        for (File& file : package.files) {
            if (file.description)
                Finish(name, file);
        }
    }
    // This has to wait for the last Finish, which searches bytes for the line of a fault; from
    // here on the text of the source is gone.
    for (auto& [name, package] : m_packages) {
        for (File& file : package.files) {
            if (file.description)
                file.bytes = file.description->Dump();
        }
    }
    if (!m_isSound)
        return false;
    bool isWritten = true;
    for (const auto& [name, package] : m_packages) {
        if (name == BuiltIn) {
            for (const File& file : package.files)
                isWritten &= WriteChanged(resourceFolder + "/" + file.name, file.bytes);
            continue;
        }
        std::vector<PackageContent> contents;
        for (const File& file : package.files)
            contents.push_back({file.name, file.bytes});
        isWritten &= WriteChanged(packageFolder + "/" + name, MakePackage(name, contents));
    }
    const std::string name = packageFolder.substr(packageFolder.rfind('/') + 1);
    const std::string manifestPath = packageFolder + "/" + name;
    for (const std::string& earlier : PackedBefore(manifestPath)) {
        if (!m_packages.contains(earlier))
            isWritten &= DeleteFile(packageFolder + "/" + earlier);
    }
    // Comes last, and only when the rest worked: after a failure the earlier manifest stays, and
    // the next run still knows which packages to delete.
    return isWritten && WriteChanged(manifestPath, MakePackage(name, {{"manifest.data", Manifest()}}));
}

void Packer::TakeNames() {
    // The names are global, and NavigationBake.cpp looks areas up in them, so they have to be set
    // before anything is baked. With neither project file they stay as they were.
    const std::string own = m_source + "/resources/project.json", &path = FileExists(own) ? own : projectOfGame;
    const auto project = Json::Parse(FileExists(path) ? ReadFile(path).value_or("") : "").value_or(Json());
    if (project.Has("layers"))
        Layers::SetNames(ReadNumbers(project["layers"]));
    if (project.Has("navigationAreas"))
        NavigationAreas::SetNames(ReadNumbers(project["navigationAreas"]));
}

void Packer::FindPackages() {
    const std::string root = m_source + "/packages/";
    for (const std::string& path : ListAllFiles(m_source + "/packages")) {
        // The first folder with the ending counts: a/hit.bundle/old.bundle/x belongs to
        // a/hit.bundle.
        const auto end = path.find(std::string(Ending) + "/", root.size());
        if (end == std::string::npos) {
            ReadMovements(path, root);
            continue;
        }
        const std::string folder = path.substr(0, end + Ending.size());
        // A package turns up once for each file in it, but is read only the first time.
        if (const std::string name = folder.substr(root.size()); !m_packages.contains(name))
            ReadPackage(name, folder);
    }
    ReadPackage(std::string(BuiltIn), m_source + "/resources");
}

void Packer::ReadPackage(const std::string& name, const std::string& folder) {
    const auto sources = PackageFile::FromFolder(name, folder);
    Package& package = m_packages[name];
    for (std::size_t i = 0; i < sources->FileNames().size(); ++i) {
        const std::string& source = sources->FileNames()[i];
        const std::string path = folder + "/" + source;
        auto bytes = sources->Read(i);
        if (!bytes) {
            m_isSound = false;
            continue;
        }
        if (!IsModel(source)) {
            package.files.push_back({source, std::move(*bytes), path});
            ReadDescription(package.files.back());
            ReadShader(package.files.back());
            continue;
        }
        const auto hasFile = [&](std::string_view wanted) { return sources->Find(wanted).has_value(); };
        try {
            // What is made gets the model's path as its source, so complaints name the model.
            // ConvertModel is done before the first file is added, so a model that it refuses adds
            // none.
            for (PackageContent& made : ConvertModel({source.substr(0, source.rfind('.')), std::move(*bytes),
                                                      path.substr(0, path.rfind('/')), hasFile})) {
                package.files.push_back({std::move(made.name), std::move(made.bytes), path});
                ReadDescription(package.files.back());
            }
        } catch (const std::exception& error) {
            Complain(path, 1, error.what());
        }
    }
}

void Packer::ReadMovements(const std::string& path, const std::string& root) {
    constexpr std::string_view End = "-clips";
    const std::string name = path.substr(0, path.rfind('.'));
    if (!IsModel(path) || !name.ends_with(End))
        return Complain(path, 1, "lies in no folder that ends in .bundle");
    const std::optional<std::string> bytes = ReadFile(path);
    if (!bytes) {
        m_isSound = false;
        return;
    }
    try {
        // packages/mob/hero-clips.glb with a clip file called run gives the folder mob/hero/ and
        // the package mob/hero/run.bundle.
        const std::string folder = name.substr(root.size(), name.size() - root.size() - End.size()) + "/";
        for (PackageContent& clip : ConvertModel({name, *bytes, path.substr(0, path.rfind('/')), {}})) {
            const std::string package = folder + clip.name.substr(0, clip.name.rfind('.')) + std::string(Ending);
            m_packages[package].files.push_back({std::move(clip.name), std::move(clip.bytes), path});
        }
    } catch (const std::exception& error) {
        Complain(path, 1, error.what());
    }
}

void Packer::ReadDescription(File& file) {
    if (!AssetTypes::IsDescription(file.name))
        return;
    std::string error;
    file.description = Json::Parse(file.bytes, &error);
    if (file.description && file.description->IsObject())
        return;
    Complain(file.source, LineIn(error), file.description ? "is no JSON object" : error);
    // From here on a description that is there is an object; the later passes skip files without
    // one.
    file.description.reset();
}

void Packer::ReadShader(const File& file) {
    if (!knowsTypes || !file.name.ends_with(".shader"))
        return;
    std::string error;
    // Published while the packages are read, so that the shaders are known before the first Check.
    // m_shaders keeps them alive.
    if (std::unique_ptr<Shader> shader = Shader::Parse(file.bytes, &error))
        m_shaders.emplace_back(std::move(shader))->Publish();
    else
        Complain(file.source, LineOf(file.bytes, Quoted(error)), error);
}

void Packer::Extend(const std::string& package, File& file) {
    if (!file.description || !BeginsWithOthers(file.bytes))
        return;
    // The mark stays up while bases are followed. When a begins with b and b with a, the way back
    // to a finds it set and complains instead of recursing for ever.
    file.isBeingExtended = true;
    file.description = Extend(package, file, *file.description);
    file.isBeingExtended = false;
}

// The object with all that it, and those below it, begin with.
Json Packer::Extend(const std::string& package, const File& file, Json object) {
    // Children come first: each may begin with something of its own, and is complete before the
    // object around it is joined with its base.
    if (object.Has("children")) {
        Json::List children = object["children"].Items();
        for (Json& child : children)
            child = Extend(package, file, std::move(child));
        object.Set("children", std::move(children));
    }
    if (!object.Has("from"))
        return object;
    const std::string from = object["from"].Text();
    const std::size_t line = LineOf(file.bytes, Format("\"{0}\"", from));
    const auto address = AssetAddress::Parse(from);
    const std::string other(address && !address->package.empty() ? address->package : package);
    const auto found = m_packages.find(other);
    File* const base = address && found != m_packages.end() ? Find(found->second, address->file) : nullptr;
    if (!base || !base->description || !base->name.ends_with(".object")) {
        Complain(file.source, line, Format("there is no object \"{0}\" to begin with", from));
        return object;
    }
    if (base->isBeingExtended) {
        Complain(file.source, line, "begins with itself");
        return object;
    }
    // The base has to be complete before it is copied, as it may begin with another itself.
    Extend(other, *base);
    const Json start = other == package ? *base->description : SeenFromOutside(*base->description, other);
    return Extended(start, object, [&](std::string_view path) {
        Complain(file.source, LineOf(file.bytes, Format("\"{0}\"", path)),
                 Format("\"{0}\" has no object \"{1}\"; it begins with {2}", from, path, NamesIn(start["children"])));
    });
}

void Packer::Finish(const std::string& name, File& file) {
    // What the packer writes itself is sound.
    if (knowsTypes && AssetTypes::IsDescription(file.source))
        Check(name, file);
    constexpr std::string_view Ground = "engine.NavigationSurface";
    if (knowsTypes && file.name.ends_with(".scene") && name != BuiltIn &&
        file.description->Dump().find(Ground) == std::string::npos)
        Complain(file.source, 1, Format("nobody can walk here: no object has an {0}", Ground));
    if (file.name.ends_with(".data") && !(*file.description)["type"].IsText())
        Complain(file.source, 1, "a data asset needs a \"type\"");
    std::vector<std::string>& needs = m_packages[name].needs;
    for (const std::string& text : FindAddresses(*file.description)) {
        if (const std::string fault = FaultOf(name, text); !fault.empty())
            Complain(file.source, LineOf(file.bytes, text), fault);
        const std::string other(AssetAddress::Parse(text)->package);
        // The built-in resources are no package and a package doesn't need itself, so neither is
        // listed. An address without a package name drops out too, as no entry has an empty name.
        const bool isNeeded = m_packages.contains(other) && other != BuiltIn && other != name;
        if (isNeeded && std::find(needs.begin(), needs.end(), other) == needs.end())
            needs.push_back(other);
    }
}

void Packer::Check(const std::string& package, const File& file) {
    const Json original = Json::Parse(file.bytes).value_or(Json());
    const bool isExtended = BeginsWithOthers(file.bytes);
    std::optional<JsonLines> lines;
    // m_checker's lookup reads m_checked to know whose addresses it resolves, so it has to be set
    // before the call.
    m_checked = package;
    // Finish tells of addresses that lead nowhere, so they are passed over here. Parse has to
    // succeed before FaultOf is asked, as that uses its result unchecked.
    m_checker.Check({file.name, file.bytes, &*file.description}, [&](const Json& at, std::string_view reason) {
        // Else it is told as what it is.
        if (at.IsText() && AssetAddress::Parse(at.Text()) && !FaultOf(package, at.Text()).empty())
            return;
        // Built at the first fault only. An extended description holds more than the text does, so
        // the lines are then taken from the JSON as it was written.
        if (!lines)
            lines.emplace(file.bytes, isExtended ? original : *file.description);
        const std::optional<std::size_t> line = lines->Find(at);
        // What it began with is told there.
        if (!line && isExtended)
            return;
        // It ends with the type that is wanted.
        const std::string_view end = EndOfModelsFor(reason.substr(reason.rfind(' ') + 1));
        Complain(file.source, line.value_or(1),
                 end.empty() ? std::string(reason) : Format("{0}, of a model whose name ends in \"{1}\"", reason, end));
    });
}

std::vector<Checker::File> Packer::FindAll(const std::string& package, std::string_view text) const {
    const auto address = AssetAddress::Parse(text);
    const auto found = m_packages.find(address && !address->package.empty() ? address->package : package);
    std::vector<Checker::File> files;
    if (!address || found == m_packages.end())
        return files;
    for (const File& file : found->second.files) {
        // Without a file name only the first file of the package is taken, as in Find. With one,
        // several may match and each is returned. Their descriptions are pointers into m_packages,
        // so they hold only while its files stay put.
        if (address->file.empty() ? files.empty() : PackageFile::IsCalled(file.name, address->file))
            files.push_back({file.name, file.bytes, file.description ? &*file.description : nullptr});
    }
    return files;
}

Packer::File* Packer::Find(Package& package, std::string_view name) {
    const auto found = std::find_if(package.files.begin(), package.files.end(), [name](const File& file) {
        return name.empty() || PackageFile::IsCalled(file.name, name);
    });
    return found == package.files.end() ? nullptr : &*found;
}

std::string Packer::FaultOf(const std::string& package, std::string_view text) {
    // The text has to parse. "gone.bundle:a" is a fault when there is no such package, while
    // "Hint:a" passes as plain text.
    const auto address = AssetAddress::Parse(text);
    const std::string other(address->package.empty() ? std::string_view(package) : address->package);
    const auto found = m_packages.find(other);
    // Any text may hold a colon.
    if (found == m_packages.end())
        return other.ends_with(Ending) ? Format("there is no package \"{0}\"", other) : "";
    return Find(found->second, address->file) ? "" : Format("{0} has no file \"{1}\"", other, address->file);
}

void Packer::Complain(const std::string& path, std::size_t line, std::string_view reason) {
    // Nothing sets it back to true: after one fault this Packer writes nothing more.
    m_isSound = false;
    LogError("{0}:{1}: {2}", path, line, reason);
}

// Finish has to have run for the packages, as it fills needs. The map goes by name, so the order
// in which folders were found doesn't show in the list.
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
    // PackedBefore reads this same shape, fields, packages, name, at the next run; both have to
    // change together.
    const Json fields{Json::Members{{"packages", packages}}};
    return Json(Json::Members{{"type", "engine.PackageManifest"}, {"fields", fields}}).Dump();
}
