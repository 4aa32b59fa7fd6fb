#pragma once

#include "engine/graphics/Shader.h"
#include "tools/packer/Checker.h"

// Turns the sources of content into what the client reads:
//
//     packages/**/hit.bundle/    becomes the package "**/hit.bundle"; the file "hit" in it is its main asset
//     resources/                 the built-in resources
//
// The packages land in one folder, together with a manifest that has the folder's name. Which packages need which
// others follows from the addresses in their files.
class Packer {
public:
    explicit Packer(std::string source) : m_source(std::move(source)) {}

    // All types that content can name were added: what it says of others, or of fields that they lack, is a fault.
    bool knowsTypes = false;
    // What content that only adds packages to a game goes by, as it has no "project.json" of its own.
    std::string projectOfGame;

    // Nothing is written when anything is wrong; the log then has a line for each fault, "file:line: reason". Packages
    // that have no source any more go, and what others put there stays.
    bool Pack(const std::string& packageFolder, const std::string& resourceFolder);

private:
    struct File {
        std::string name;
        std::string bytes;
        // Where it comes from, for complaints; a model can become several files.
        std::string source;
        // Of objects, scenes and data.
        std::optional<engine::Json> description;
        bool isBeingExtended = false;
    };
    struct Package {
        std::vector<File> files;
        std::vector<std::string> needs;
    };

    // Of layers and navigation areas, as the client will know them.
    void TakeNames();
    void FindPackages();
    void ReadPackage(const std::string& name, const std::string& folder);
    // "hero-clips.glb" beside the packages becomes "hero/run.bundle" and so on.
    void ReadMovements(const std::string& path, const std::string& root);
    void ReadDescription(File& file);
    // Materials may use it.
    void ReadShader(const File& file);
    // Puts what the description and the objects in it begin with, "from", into them.
    void Extend(const std::string& package, File& file);
    engine::Json Extend(const std::string& package, const File& file, engine::Json object);
    void Finish(const std::string& package, File& file);

    // What the client would complain about.
    void Check(const std::string& package, const File& file);

    static File* Find(Package& package, std::string_view name);
    std::vector<Checker::File> FindAll(const std::string& package, std::string_view address) const;
    // Empty when the address leads somewhere.
    std::string FaultOf(const std::string& package, std::string_view address);
    void Complain(const std::string& path, std::size_t line, std::string_view reason);
    std::string Manifest() const;

    std::string m_source;
    // By name. The built-in resources are one of them.
    std::map<std::string, Package, std::less<>> m_packages;
    std::vector<std::unique_ptr<engine::Shader>> m_shaders;
    std::string m_checked;
    Checker m_checker{[this](std::string_view address) { return FindAll(m_checked, address); }};
    bool m_isSound = true;
};
