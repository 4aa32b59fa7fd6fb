#pragma once

#include "engine/assets/PackageFile.h"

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

    // Nothing is written when anything is wrong; the log then has a line for each fault, "file:line: reason". Packages
    // that have no source any more go, and what others put there stays.
    bool Pack(const std::string& packageFolder, const std::string& resourceFolder);

private:
    using FilePointer = std::shared_ptr<const engine::PackageFile>;
    struct Package {
        std::string folder;
        FilePointer file;
        std::vector<engine::PackageContent> contents;
        std::vector<std::string> needs;
    };

    void FindPackages();
    void Read(Package& package);
    void Describe(Package& package, const std::string& path, std::string& bytes);
    // Empty when the address leads somewhere.
    std::string FaultOf(const Package& package, std::string_view address) const;
    void Complain(const std::string& path, std::size_t line, std::string_view reason);
    std::string Manifest() const;

    std::string m_source;
    // By name. The built-in resources are one of them.
    std::map<std::string, Package, std::less<>> m_packages;
    bool m_isSound = true;
};
