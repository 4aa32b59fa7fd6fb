/*
 * Checks how the files in a package become assets, how assets refer to each other within and
 * across packages, and when they are freed. A test packs a few files into bytes or onto disk,
 * opens them through the package store, loads them by name and follows their references. A data
 * asset and a component defined here stand for the types that a client would bring. Opening,
 * loading and sweeping in the background move on with the frames, so tests step frames until an
 * operation is done. After each test the services are ended and no object may be left.
 */
#include <gtest/gtest.h>

#include "engine/assets/AssetTypes.h"
#include "engine/assets/ObjectTemplate.h"
#include "engine/assets/PackageFile.h"
#include "engine/assets/PackageManifest.h"
#include "engine/assets/PackageStore.h"
#include "engine/assets/Resources.h"
#include "engine/assets/TextAsset.h"
#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/files/File.h"
#include "engine/frame/Frame.h"
#include "engine/object/ObjectWorld.h"
#include "tests/support/ScratchFolder.h"

using namespace engine;

namespace {

// A data asset, as any part of the client may describe one.
class Recipe : public Asset {
public:
    int cost = 0;
    std::vector<Ref<Recipe>> parts;
    // Tells whether the fields were filled before Loaded ran: the cost is still 0 if they were
    // not.
    bool wasComplete = false;

    void Loaded() override {
        wasComplete = cost != 0;
        // An exception from Loaded rejects the asset, and whoever loads it gets an empty
        // reference.
        if (cost < 0)
            throw std::runtime_error("costs too little");
    }
    static void Fields(FieldList& fields) {
        // The names given here are the keys under "fields" in the files.
        fields.Add("cost", &Recipe::cost);
        fields.Add("parts", &Recipe::parts);
    }
};

class Smith : public Component {
public:
    Ref<Recipe> recipe;
    Ref<TextAsset> song;

    static void Fields(FieldList& fields) {
        fields.Add("recipe", &Smith::recipe);
        fields.Add("song", &Smith::song);
    }
};

// The parts go into the array as they are, so the caller has to bring the quotes: RecipeText(5,
// R"(":iron")") gives "parts":[":iron"]. Without them the array is empty.
std::string RecipeText(int cost, const std::string& parts = {}) {
    return R"({"type":"(anonymous namespace).Recipe","fields":{"cost":)" + std::to_string(cost) + R"(,"parts":[)" +
           parts + "]}}";
}

// The smith's package refers to the recipes, and they to one another in a circle.
const std::vector<PackageContent> SmithFiles{
    {"smith.object", R"({"name":"smith","components":[{"type":"(anonymous namespace).Smith",
        "fields":{"recipe":"goods:sword","song":":song"}}]})"},
    {"song.txt", "\xEF\xBB\xBFla la"},
    {"face.drawing", "never seen before"}};
// A reference is a package name, a colon and a file name without its ending. Without a package
// name it means the asset's own package, as with ":iron". The spare recipe belongs to no circle,
// which lets the sweeps below tell it from the others.
const std::vector<PackageContent> GoodsFiles{{"sword.data", RecipeText(5, R"(":iron")")},
                                             {"iron.data", RecipeText(2, R"("goods:sword")")},
                                             {"spare.data", RecipeText(1)}};

class AssetTest : public testing::Test {
protected:
    // The types have to be known before a file that names them is loaded.
    AssetTest() {
        AddAssetTypes();
        Types::Add<Recipe, Smith>();
    }
    ~AssetTest() override {
        EndServices();
        // Has to come after the services have ended, since many tests leave their objects behind.
        EXPECT_EQ(ObjectWorld::ObjectCount(), 0u);
    }
    static Ref<Package> Open(std::string_view name, const std::vector<PackageContent>& files) {
        return PackageStore::OpenBytes(MakePackage(name, files));
    }
    // Gives the number of assets freed. The sweep is merely requested by the call and takes place
    // in the frame that follows.
    static std::size_t SweepNow() {
        const Pending<std::size_t> sweep = Assets::Sweep();
        Frame::Step(0.01);
        EXPECT_TRUE(sweep.IsDone());
        return sweep.Result();
    }
    // How many frames it takes.
    static int StepUntil(const Operation auto& operation) {
        int frames = 0;
        // Gives up after 100 frames, so an operation that is stuck fails a test instead of hanging
        // it.
        for (; !operation.IsDone() && frames < 100; ++frames)
            Frame::Step(0.01);
        return frames;
    }
};

}

TEST_F(AssetTest, FilesBecomeTypedAssetsThatFindOneAnother) {
    const Ref<Package> goods = Open("goods", GoodsFiles);
    const Ref<Package> package = Open("smith.bundle", SmithFiles);
    const auto all = package->LoadAll();
    ASSERT_EQ(all.size(), 3u);
    // Files keep the order in which they were packed, and LoadAll gives its assets in the same
    // order, so the tests may go by index.
    EXPECT_EQ(package->FileNames()[0], "smith.object");
    const Ref<ObjectTemplate> smith = all[0].As<ObjectTemplate>();
    // The file begins with a UTF-8 byte order mark, which is not part of the text.
    EXPECT_EQ(all[1].As<TextAsset>()->Text(), "la la");
    // No type is registered for this ending, so the file comes as plain bytes that remember the
    // ending. Asking for it as another type gives an empty reference.
    EXPECT_FALSE(all[2].As<TextAsset>());
    EXPECT_EQ(all[2].As<BytesAsset>()->Type(), ".drawing");
    EXPECT_EQ(all[1]->Name(), "song");
    EXPECT_EQ(all[1]->Address(), "smith.bundle:song.txt");

    const Ref<Smith> copy = smith->Copy()->GetComponent<Smith>();
    EXPECT_EQ(copy->song, all[1]);
    // Names are found whatever their case, and loading one again gives the asset that is already
    // there.
    EXPECT_EQ(copy->recipe, goods->Load<Recipe>("SWORD"));
    // From sword to iron and back: the circle closes on the same asset and not on a second copy.
    EXPECT_EQ(copy->recipe->parts[0]->parts[0], copy->recipe);
    EXPECT_TRUE(copy->recipe->wasComplete);

    LogCapture log;
    // One name has a file of another type, the other has no file at all. Each gives an empty
    // reference and one warning.
    EXPECT_FALSE(package->Load<Recipe>("song"));
    EXPECT_FALSE(package->Load("nothing"));
    EXPECT_EQ(log.Count(LogLevel::Warning), 2u);
}

TEST_F(AssetTest, ClosingKeepsOrDestroysWhatWasLoaded) {
    const Ref<Package> goods = Open("goods", GoodsFiles);
    const Ref<Recipe> sword = goods->Load<Recipe>("sword");
    const Ref<Recipe> iron = sword->parts[0];
    goods->Close(LoadedAssets::Keep);
    // Closing empties the references to the package itself, while the recipes loaded from it live
    // on.
    EXPECT_FALSE(goods);
    EXPECT_FALSE(PackageStore::Find("goods"));
    EXPECT_EQ(sword->cost, 5);

    // Opened again, it gives other assets; the kept ones stay what they are.
    const Ref<Package> again = Open("goods", GoodsFiles);
    const Ref<Recipe> other = again->Load<Recipe>("sword");
    EXPECT_NE(other, sword);
    // Destroys what this opening has loaded. The iron came from the first opening and is not
    // touched.
    again->Close(LoadedAssets::Destroy);
    EXPECT_FALSE(other);
    EXPECT_TRUE(iron);

    // A user whose package needs one that is closed goes without it.
    LogCapture log;
    const Ref<Object> smith = Open("smith", SmithFiles)->Load<ObjectTemplate>("smith")->Copy();
    EXPECT_FALSE(smith->GetComponent<Smith>()->recipe);
    EXPECT_TRUE(smith->GetComponent<Smith>()->song);
    EXPECT_TRUE(log.Contains("\"recipe\""));
}

TEST_F(AssetTest, TheSweepFreesWhatOnlyUnusedAssetsReferTo) {
    const Ref<Package> goods = Open("goods", GoodsFiles);
    goods->LoadAll();
    Ref<Recipe> iron = goods->Load<Recipe>("iron");
    Ref<Asset> made = MakeAsset<TextAsset>(".txt", "made here");
    // The iron is held here and holds the sword, and the text is held by its own reference, so the
    // spare recipe alone goes.
    EXPECT_EQ(SweepNow(), 1u);
    EXPECT_EQ(iron->parts[0]->parts[0], iron);

    // The package is closed as well, but the count is again 1: the text goes, while the iron still
    // keeps the circle of two.
    made = nullptr;
    goods->Close(LoadedAssets::Keep);
    EXPECT_EQ(SweepNow(), 1u);
    // The circle of two goes at once when the last outer reference does.
    iron = nullptr;
    EXPECT_EQ(SweepNow(), 2u);
    EXPECT_EQ(Assets::Count(), 0u);

    // What an object in the scene shows is in use; a template holds what its copies will show.
    const Ref<Package> again = Open("goods", GoodsFiles);
    const Ref<Package> smiths = Open("smith", SmithFiles);
    Ref<ObjectTemplate> smith = smiths->Load<ObjectTemplate>("smith");
    // Four assets are in use through the template: itself, the song and the two recipes.
    EXPECT_EQ(SweepNow(), 0u);
    const Ref<Object> copy = smith->Copy();
    // The object in the scene now holds the song and the recipes, so just the template is freed.
    // Once the object is destroyed the other three follow, even though the reference to it is
    // still there.
    smith = nullptr;
    EXPECT_EQ(SweepNow(), 1u);
    EXPECT_EQ(copy->GetComponent<Smith>()->recipe->cost, 5);
    copy->Destroy();
    EXPECT_EQ(SweepNow(), 3u);
    // Its assets were freed, but the package is still open and can load them again.
    EXPECT_TRUE(smiths->Load<ObjectTemplate>("smith"));
}

TEST_F(AssetTest, DataAssetsCopyWithTheirReferences) {
    const Ref<Recipe> sword = Open("goods", GoodsFiles)->Load<Recipe>("sword");
    const Ref<Recipe> copy = Assets::Copy(sword);
    copy->cost = 7;
    EXPECT_EQ(sword->cost, 5);
    // The copy has fields of its own, but its references lead to the same assets as before.
    EXPECT_EQ(copy->parts[0], sword->parts[0]);
    EXPECT_EQ(copy->Name(), "sword");
    // A text is no data asset, and the attempt to copy it gives an empty reference.
    EXPECT_FALSE(Assets::Copy(MakeAsset<TextAsset>(".txt", "")));
}

TEST_F(AssetTest, PackagesOpenAndLoadOverFrames) {
    const ScratchFolder folder;
    const std::string path = folder / "packaged/a/goods.file";
    ASSERT_TRUE(ReplaceFile(path, MakePackage("goods", GoodsFiles)));
    const Pending<Ref<Package>> goods = PackageStore::OpenAsync(path);
    const Pending<Ref<Package>> smiths = PackageStore::OpenBytesAsync(MakePackage("smith", SmithFiles));
    // Opens the same file again while the first request is still under way. The store must end up
    // with two packages and not three.
    PackageStore::OpenAsync(path);
    EXPECT_FALSE(goods.IsDone());
    Frame::Step(0.01);
    ASSERT_TRUE(goods.Result());
    EXPECT_EQ(PackageStore::All().size(), 2u);

    const Pending<Ref<Asset>> smith = smiths.Result()->LoadAsync("smith");
    // The request alone loads nothing; the work begins with the next frame.
    EXPECT_EQ(Assets::Count(), 0u);
    float progress = 0;
    while (!smith.IsDone()) {
        Frame::Step(0.01);
        // Progress may stand still but must not go back, even when assets of another package turn
        // out to be needed.
        EXPECT_GE(smith.Progress(), progress);
        progress = smith.Progress();
    }
    // With the song and both recipes of the other package.
    EXPECT_EQ(Assets::Count(), 4u);

    // Whoever asks at once does not wait for the background, and both get the same.
    const Pending<std::vector<Ref<Asset>>> all = goods.Result()->LoadAllAsync();
    // Asks for a file at once that the background load has also been told to fetch. Two different
    // assets for it would fail the comparison below.
    const Ref<Recipe> spare = goods.Result()->Load<Recipe>("spare");
    StepUntil(all);
    EXPECT_EQ(all.Result().at(2), spare);
    EXPECT_EQ(all.Result().at(0), smith.Result().As<ObjectTemplate>()->Copy()->GetComponent<Smith>()->recipe);
}

TEST_F(AssetTest, APackageMayCloseWhileItLoads) {
    // The reference is dropped here, yet the package stays open: the store holds it until it is
    // closed, which happens by name below.
    Open("goods", GoodsFiles);
    const Ref<Package> smiths = Open("smith", SmithFiles);
    const Pending<std::vector<Ref<Asset>>> own = smiths->LoadAllAsync();
    const Pending<Ref<Asset>> needy = Open("guild", SmithFiles)->LoadAsync("smith");
    // Both packages close before a frame has passed. The load of the closed package still ends and
    // gives an empty reference for each of its three files. The guild's smith does arrive, but
    // without the recipe that was to come from the other package.
    smiths->Close(LoadedAssets::Destroy);
    PackageStore::Find("goods")->Close(LoadedAssets::Destroy);
    LogCapture log;
    StepUntil(own);
    StepUntil(needy);
    EXPECT_EQ(own.Result(), std::vector<Ref<Asset>>(3));
    EXPECT_FALSE(needy.Result().As<ObjectTemplate>()->Copy()->GetComponent<Smith>()->recipe);
}

TEST_F(AssetTest, AnAssetMayCloseItsOwnPackage) {
    struct Closer : Asset {
        // Closes the package from within its own LoadAll, between the first file and the third.
        // What was loaded before stays, the third file is not loaded any more, and the loop over
        // the files must cope with the package being gone.
        void Loaded() override { PackageStore::Find("closing")->Close(LoadedAssets::Keep); }
    };
    AssetTypes::Add(".closer", [](std::string) { return std::make_unique<Closer>(); });
    const Ref<Package> package = Open("closing", {{"a.txt", ""}, {"b.closer", ""}, {"c.txt", ""}});
    const auto all = package->LoadAll();
    EXPECT_TRUE(all[0]);
    EXPECT_FALSE(all[2]);
    EXPECT_FALSE(package);
    EXPECT_EQ(SweepNow(), 1u);
    EXPECT_TRUE(all[0]);
}

TEST_F(AssetTest, ATaskWaitsForPackagesAndSweeps) {
    struct Loader : Component {
        int cost = 0;
        std::size_t freed = 0;
        // The operations are locals of the coroutine and live until it ends. The loaded asset is
        // therefore still held during the sweep inside it, and the sweep after it frees that one.
        Task Load() {
            const std::string bytes = MakePackage("goods", GoodsFiles);
            const Pending<Ref<Package>> opening = PackageStore::OpenBytesAsync(bytes);
            co_await opening;
            const Pending<Ref<Asset>> loading = opening.Result()->LoadAsync("spare");
            co_await loading;
            cost = loading.Result().As<Recipe>()->cost;
            opening.Result()->Close(LoadedAssets::Keep);
            const Pending<std::size_t> sweep = Assets::Sweep();
            co_await sweep;
            freed = sweep.Result();
        }
    };
    const Ref<Loader> loader = Object::Create("loader")->AddComponent<Loader>();
    const TaskHandle task = loader->StartTask(loader->Load());
    // The limit ends the test if the task never finishes; the cost would then still be 0.
    for (int i = 0; i < 20 && task.IsRunning(); ++i)
        Frame::Step(0.01);
    EXPECT_EQ(loader->cost, 1);
    // The operation itself still holds its result.
    EXPECT_EQ(loader->freed, 0u);
    EXPECT_EQ(SweepNow(), 1u);
}

TEST_F(AssetTest, LoadsFinishInRealTimeToo) {
    std::vector<PackageContent> many;
    // A chain in which each recipe needs the one before it. Recipe 199 leads to 198 and then to
    // 197, whose cost is 198.
    for (int i = 0; i < 200; ++i)
        many.push_back(
            {std::to_string(i) + ".data", RecipeText(i + 1, i > 0 ? "\":" + std::to_string(i - 1) + "\"" : "")});
    const Pending<std::vector<Ref<Asset>>> all = Open("chain", many)->LoadAllAsync();
    const auto start = std::chrono::steady_clock::now();
    // Runs frames by the clock instead of stepping them by hand, with twenty seconds as the limit.
    Frame::Run([&] { return !all.IsDone() && std::chrono::steady_clock::now() - start < std::chrono::seconds(20); });
    ASSERT_EQ(all.Result().size(), 200u);
    EXPECT_EQ(all.Result()[199].As<Recipe>()->parts[0]->parts[0]->cost, 198);
}

TEST_F(AssetTest, DamagedPackagesAreAbsent) {
    const std::string sound = MakePackage("goods", GoodsFiles);
    std::size_t contentLength = 0;
    // The contents lie at the end of a package, so what comes before them is the header and the
    // index.
    for (const PackageContent& file : GoodsFiles)
        contentLength += file.bytes.size();
    LogCapture log;
    for (std::size_t length = 0; length < sound.size(); ++length)
        EXPECT_FALSE(PackageStore::OpenBytes(sound.substr(0, length))) << "cut at " << length;
    EXPECT_FALSE(PackageStore::OpenBytes(sound + "more"));
    const std::size_t start = sound.size() - contentLength;
    // Damage anywhere before the contents must make the whole package absent. Each byte is tried
    // with its lowest bit, its highest bit and all its bits flipped.
    for (std::size_t place = 0; place < start; ++place) {
        for (const char bits : {'\x01', '\x80', '\xFF'}) {
            std::string damaged = sound;
            damaged[place] = static_cast<char>(damaged[place] ^ bits);
            EXPECT_FALSE(PackageStore::OpenBytes(damaged)) << "flipped at " << place;
        }
    }
    // One error for each attempt: one per cut length, one for the bytes too many and three for
    // each place before the contents.
    EXPECT_EQ(log.Count(LogLevel::Error), sound.size() + 1 + start * 3);

    EXPECT_FALSE(PackageStore::OpenBytes("OMBPACK1" + std::string(8, '\0'))) << "a sound index without anything in it";

    // Damage in one file costs only that one.
    std::string damaged = sound;
    // Falls on the y of "type" in the first file. The index is whole, so the package opens, and
    // the iron loads although the sword it refers to does not.
    damaged[start + 3] = 'x';
    const auto all = PackageStore::OpenBytes(damaged)->LoadAll();
    EXPECT_FALSE(all[0]);
    EXPECT_TRUE(all[1]);
}

TEST_F(AssetTest, BrokenFilesAndTypesCostOnlyThemselves) {
    AssetTypes::Add(".fussy",
                    [](std::string bytes) -> std::unique_ptr<Asset> { throw std::runtime_error("dislikes " + bytes); });
    const ScratchFolder folder;
    const std::string path = folder / "bad.bundle";
    // Each file fails in its own way or nearly does: broken JSON, JSON that is no object, a maker
    // that throws, an unknown type, a component where a data asset belongs, an object without a
    // name, and a recipe whose Loaded throws.
    const std::vector<PackageContent> files{{"a.object", "{"},
                                            {"b.object", "[]"},
                                            {"c.fussy", "cabbage"},
                                            {"d.data", R"({"type":"Unheard.Of","fields":{}})"},
                                            {"e.data", R"({"type":"(anonymous namespace).Smith"})"},
                                            {"f.object", "{}"},
                                            {"g.data", RecipeText(-1)}};
    ASSERT_TRUE(ReplaceFile(path, MakePackage("bad", files)));
    LogCapture log;
    const Ref<Package> package = PackageStore::Open(path);
    const auto all = package->LoadAll();
    EXPECT_FALSE(all[0]);
    EXPECT_FALSE(all[1]);
    EXPECT_FALSE(all[2]);
    EXPECT_TRUE(log.Contains("bad:c.fussy: dislikes cabbage"));
    // Data of an unknown type is kept as bytes under the name of that type and not lost.
    EXPECT_EQ(all[3].As<BytesAsset>()->Type(), "Unheard.Of");
    EXPECT_TRUE(log.Contains("Smith is no data asset"));
    // Without a name of its own the object takes that of its file, and the copy adds its ending to
    // it.
    EXPECT_EQ(all[5].As<ObjectTemplate>()->Copy()->Name(), "f(Clone)");
    EXPECT_FALSE(all[6]);
    EXPECT_TRUE(log.Contains("costs too little"));

    // Whoever reads goes on with the file that was there when he began.
    package->Close(LoadedAssets::Keep);
    const Ref<Package> open = PackageStore::Open(path);
    ASSERT_TRUE(ReplaceFile(path, MakePackage("other", GoodsFiles)));
    // The new file on disk has no "f", so this must come from the old one.
    EXPECT_TRUE(open->Load("f"));
    EXPECT_FALSE(PackageStore::Open(folder / "missing.bundle"));
    EXPECT_TRUE(log.Contains("missing.bundle"));
}

TEST_F(AssetTest, EndlessReferencesEndEarly) {
    std::vector<PackageContent> deep;
    // Each recipe needs the next, 5000 deep. Loading must cut the chain at some depth and say so,
    // where plain recursion could use up the stack. The first recipe loads all the same.
    for (int i = 0; i < 5000; ++i)
        deep.push_back({std::to_string(i) + ".data", RecipeText(1, "\":" + std::to_string(i + 1) + "\"")});
    LogCapture log;
    EXPECT_TRUE(Open("deep", deep)->Load("0"));
    EXPECT_TRUE(log.Contains("too deeply"));
}

TEST_F(AssetTest, BuiltInResourcesAreFoundByPath) {
    const ScratchFolder folder;
    ASSERT_TRUE(ReplaceFile(Folders::BuiltIn() + "/Camera/rig.object", R"({"name":"rig"})"));
    ASSERT_TRUE(ReplaceFile(Folders::BuiltIn() + "/i18n.xml", "<LangConfig/>"));
    LogCapture log;
    // Resources are named by their path without the ending, and case does not matter.
    EXPECT_TRUE(Resources::Load<ObjectTemplate>("camera/Rig"));
    EXPECT_EQ(Resources::Load<TextAsset>("i18n")->Text(), "<LangConfig/>");
    // A path with ".." finds nothing.
    EXPECT_FALSE(Resources::Load<ObjectTemplate>("../resources/Camera/rig"));
    EXPECT_FALSE(Resources::Load("nothing"));
    const Pending<Ref<Asset>> later = Resources::LoadAsync("Camera/rig");
    StepUntil(later);
    EXPECT_EQ(later.Result(), Resources::Load("Camera/rig"));
    // A missing resource is no cause for a message, unlike a missing file in a package, which
    // gives a warning.
    EXPECT_EQ(log.Count(LogLevel::Warning) + log.Count(LogLevel::Error), 0u);
}

TEST_F(AssetTest, TheManifestKnowsIndirectNeeds) {
    const std::string text = R"({"type":"engine.PackageManifest","fields":{"packages":[
        {"name":"scene","needs":["tree","stone"]},{"name":"tree","needs":["bark","stone"]},{"name":"stone","needs":[]},
        {"name":"bark","needs":["tree","scene"]}]}})";
    const Ref<PackageManifest> manifest =
        Open("DataAndroid", {{"manifest.data", text}})->Load<PackageManifest>("manifest");
    // Direct needs come first, then the needs of those: tree and stone, then bark. Each name
    // appears once, and the package asked about is left out although bark leads back to it.
    EXPECT_EQ(manifest->AllNeedsOf("scene"), (std::vector<std::string>{"tree", "stone", "bark"}));
    EXPECT_EQ(manifest->AllNeedsOf("stone"), std::vector<std::string>());
    // A package that the manifest doesn't list gives no value, which differs from the empty list
    // of one that needs nothing.
    EXPECT_EQ(manifest->AllNeedsOf("unlisted"), std::nullopt);
}
