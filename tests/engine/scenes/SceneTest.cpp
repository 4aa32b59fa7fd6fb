#include <gtest/gtest.h>

#include "engine/assets/AssetTypes.h"
#include "engine/assets/PackageFile.h"
#include "engine/assets/PackageStore.h"
#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/object/ObjectWorld.h"
#include "engine/scenes/Scenes.h"

using namespace engine;

namespace {

std::vector<std::string> s_diary;

// Persists from its first hook on, as managers do.
class Keeper : public Component {
public:
    Ref<Transform> friendly;

    void Created() override {
        GetObject().Persist();
        s_diary.push_back("created " + GetObject().Name() + (friendly ? " with " + friendly->GetObject().Name() : ""));
    }
    void Started() override { s_diary.push_back("started " + GetObject().Name()); }
    static void Fields(FieldList& fields) { fields.Add("friendly", &Keeper::friendly); }
};

class SceneTest : public testing::Test {
protected:
    SceneTest() {
        s_diary.clear();
        AddAssetTypes();
        Types::Add<Keeper>();
        const std::string town = R"({"children":[
            {"name":"keeper","position":[1,2,3],"components":[{"type":"(anonymous namespace).Keeper","fields":{"friendly":"house"}}]},
            {"name":"house","children":[{"name":"door"}]},
            {"name":"ruin","active":false}]})";
        package = PackageStore::OpenBytes(MakePackage(
            "scenes/town.bundle", {{"town.scene", town}, {"field.scene", R"({"children":[{"name":"hay"}]})"}}));
    }
    ~SceneTest() override {
        EndServices();
        EXPECT_EQ(ObjectWorld::ObjectCount(), 0u);
    }
    static bool Finish(const Pending<bool>& load) {
        for (int frames = 0; !load.IsDone() && frames < 20; ++frames)
            Frame::Step(0.01);
        return load.Result();
    }
    Ref<Package> package;
};

}

TEST_F(SceneTest, OneSceneFollowsTheOther) {
    EXPECT_EQ(Scenes::Current(), "empty");
    const Ref<Object> scenery = Object::Create("scenery");
    const Ref<Object> player = Object::Create("player");
    player->Persist();
    const Pending<bool> load = Scenes::Load("town");
    EXPECT_TRUE(scenery);
    EXPECT_TRUE(Finish(load));
    EXPECT_EQ(Scenes::Current(), "town");
    EXPECT_FALSE(scenery);
    EXPECT_TRUE(player);
    EXPECT_EQ(s_diary, (std::vector<std::string>{"created keeper with house", "started keeper"}));
    EXPECT_TRUE(AreEqual(Object::Find("keeper")->GetTransform().Position(), {1, 2, 3}));
    EXPECT_TRUE(Object::Find("house/door"));
    EXPECT_EQ(Object::Roots().size(), 4u);

    // The scene works on without its package, and leaves nothing but what persists.
    package->Close(LoadedAssets::Destroy);
    Frame::Step(0.01);
    EXPECT_TRUE(Object::Find("house/door"));
    EXPECT_TRUE(Finish(Scenes::Load("empty")));
    EXPECT_TRUE(Object::Find("keeper"));
    EXPECT_EQ(Object::Roots().size(), 2u);
}

TEST_F(SceneTest, LoadsKeepTheirOrder) {
    const Pending<bool> town = Scenes::Load("town");
    const Pending<bool> empty = Scenes::Load("empty");
    const Pending<bool> field = Scenes::Load("field");
    EXPECT_TRUE(Finish(field));
    EXPECT_TRUE(town.Result() && empty.Result());
    EXPECT_FALSE(Object::Find("house"));
    EXPECT_TRUE(Object::Find("hay"));
    EXPECT_TRUE(Object::Find("keeper"));
}

TEST_F(SceneTest, AMissingSceneLeavesTheOldOne) {
    ASSERT_TRUE(Finish(Scenes::Load("field")));
    LogCapture log;
    EXPECT_FALSE(Finish(Scenes::Load("moon")));
    const Pending<bool> town = Scenes::Load("town");
    package->Close(LoadedAssets::Keep);
    EXPECT_FALSE(Finish(town));
    EXPECT_EQ(log.Count(LogLevel::Error), 2u);
    EXPECT_EQ(Scenes::Current(), "field");
    EXPECT_TRUE(Object::Find("hay"));
}
