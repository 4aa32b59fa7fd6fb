/*
 * Writes small content folders, packs them and looks at the packages, the manifest and the log
 * that result. It is about the packer's own rules: how references between files are found, what
 * stays in the output folder when packing again, which layers count and how faults are reported.
 * The fixture uses a new Packer for each run, so what a second run knows of the first it can only
 * have from the disk.
 */
#include "tools/packer/Packer.h"

#include <gtest/gtest.h>

#include "engine/assets/AssetTypes.h"
#include "engine/assets/ObjectTemplate.h"
#include "engine/assets/PackageManifest.h"
#include "engine/assets/PackageStore.h"
#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/files/File.h"
#include "tests/support/ScratchFolder.h"

using namespace engine;

namespace {

class PackerTest : public testing::Test {
protected:
    PackerTest() { AddAssetTypes(); }
    ~PackerTest() override { EndServices(); }

    void Write(const std::string& name, const std::string& text) {
        ASSERT_TRUE(ReplaceFile(folder / ("content/" + name), text));
    }
    bool Pack() { return Packer(folder / "content").Pack(folder / "out/DataAndroid", folder / "out/resources"); }

    ScratchFolder folder;
};

}

TEST_F(PackerTest, FoldersBecomePackagesWithAManifest) {
    Write("packages/fx/hit.bundle/flash.png", "pixels");
    Write("packages/fx/hit.bundle/hit.object", "// A comment\n{\"name\": \"hit\", \"tag\": \"fx/spark.bundle:spark\"}");
    // "12:30" and the layer contain a colon but name no file behind a package, so they have to
    // pass as plain text and not as references to something missing.
    Write("packages/fx/hit.bundle/zone.object", R"({"tag": ":flash", "name": "12:30", "layer": "fx/spark.bundle:"})");
    // "resources:" leads to the other content folder. It is no package, so the manifest lists no
    // needs for spark.bundle below.
    Write("packages/fx/spark.bundle/spark.data", R"({"type": "Spark", "next": "resources:star"})");
    Write("resources/star.txt", "*");
    ASSERT_TRUE(Pack());

    const Ref<Package> hit = PackageStore::Open(folder / "out/DataAndroid/fx/hit.bundle");
    EXPECT_EQ(hit->Name(), "fx/hit.bundle");
    // flash.png stands before zone.object, which refers to it.
    EXPECT_EQ(hit->FileNames(), (std::vector<std::string>{"hit.object", "flash.png", "zone.object"}));
    EXPECT_EQ(hit->Load<ObjectTemplate>("hit")->Root()->Name(), "hit");
    // The manifest is in a package of its own, named like the output folder.
    const Ref<Package> index = PackageStore::Open(folder / "out/DataAndroid/DataAndroid");
    const Ref<PackageManifest> manifest = index->LoadAll().front().As<PackageManifest>();
    EXPECT_EQ(manifest->AllNeedsOf("fx/hit.bundle"), std::vector<std::string>{"fx/spark.bundle"});
    EXPECT_EQ(manifest->AllNeedsOf("fx/spark.bundle"), std::vector<std::string>());
    EXPECT_EQ(ReadFile(folder / "out/resources/star.txt"), "*");
}

TEST_F(PackerTest, WhatIsNoSourceAnyMoreGoesAndNothingElse) {
    Write("packages/fx/hit.bundle/hit.object", "{}");
    Write("packages/old.bundle/old.object", "{}");
    ASSERT_TRUE(Pack());
    // Put there between the two runs, this is a file that the packer did not make and has to leave
    // alone. The package made from old.object must go.
    ReplaceFile(folder / "out/DataAndroid/config_dat/others.zip", "");
    DeleteFile(folder / "content/packages/old.bundle/old.object");
    ASSERT_TRUE(Pack());
    EXPECT_EQ(ListAllFiles(folder / "out/DataAndroid"),
              (std::vector<std::string>{folder / "out/DataAndroid/DataAndroid",
                                        folder / "out/DataAndroid/config_dat/others.zip",
                                        folder / "out/DataAndroid/fx/hit.bundle"}));
}

TEST_F(PackerTest, ContentThatAddsToAGameGoesByItsLayers) {
    Write("packages/bridge.bundle/bridge.object", R"({"layer": "Bridge"})");
    // The content names the layer "Bridge" without defining it; only the game's project does, as
    // number 9.
    ReplaceFile(folder / "game/project.json", R"({"layers": {"Bridge": 9}})");
    const auto pack = [this] {
        Packer packer(folder / "content");
        packer.knowsTypes = true;
        packer.projectOfGame = folder / "game/project.json";
        return packer.Pack(folder / "out/DataAndroid", folder / "out/resources");
    };
    EXPECT_TRUE(pack());
    // Now the content has a project of its own that calls layer 9 "Ground", against the game's
    // "Bridge", and the same packing has to fail.
    Write("resources/project.json", R"({"layers": {"Ground": 9}})");
    EXPECT_FALSE(pack());
}

TEST_F(PackerTest, FaultsAreNamedByFileAndLine) {
    const struct {
        std::string name, text, complaint;
    } faults[] = {
        {"packages/a.bundle/a.object", "{\n\n\"name\" 3}", "a.object:3: "},
        {"packages/a.bundle/b.object", "{\n\"x\": \"gone.bundle:x\"}",
         "b.object:2: there is no package \"gone.bundle\""},
        {"packages/a.bundle/c.data", "{\"type\": \"T\",\n\"x\": [\n\":gone\"]}",
         "c.data:3: a.bundle has no file \"gone\""},
        {"packages/a.bundle/d.data", "{}", "d.data:1: a data asset needs a \"type\""},
        {"packages/loose.txt", "", "loose.txt:1: lies in no folder"},
        {"resources/e.scene", "[]", "e.scene:1: is no JSON object"},
    };
    for (const auto& fault : faults)
        Write(fault.name, fault.text);
    LogCapture log;
    EXPECT_FALSE(Pack());
    for (const auto& fault : faults)
        EXPECT_TRUE(log.Contains(fault.complaint)) << fault.complaint;
    // Exactly one error for each file: none may hide another or be reported twice.
    EXPECT_EQ(log.Count(LogLevel::Error), std::size(faults));
    EXPECT_FALSE(FolderExists(folder / "out"));
}
