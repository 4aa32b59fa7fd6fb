#include "RenderFixture.h"

#include "engine/render/LineRenderer.h"
#include "engine/render/LodGroup.h"
#include "engine/render/Projector.h"
#include "engine/render/StaticBatch.h"

using namespace engine;
using testing::ElementsAre;

TEST_F(RenderTest, ABatchDrawsItsMembersAtOnceAndFollowsTheirSwitches) {
    const Ref<Material> stone = MakeAsset<Material>(Shader::Find("Test/Plain"));
    std::vector<Ref<MeshRenderer>> stones;
    for (int i = 0; i < 4; ++i) {
        stones.push_back(AddCube("stone", {static_cast<float>(i), 0, 0}));
        stones.back()->SetMainMaterial(stone);
    }
    stones.push_back(AddCube("other", {0, 0, 1}));
    AddCamera("camera");
    StaticBatch::Combine(stones, Object::Create("root")->GetTransform());

    const auto indices = [this] {
        Frame::Step(0.02);
        std::vector<std::size_t> counts;
        for (const auto& drawn : record.Draws())
            counts.push_back(drawn.indexCount);
        std::sort(counts.begin(), counts.end());
        return counts;
    };
    EXPECT_THAT(indices(), ElementsAre(6, 24));
    EXPECT_TRUE(stones[1]->IsVisible());
    stones[0]->GetObject().SetActive(false);
    EXPECT_THAT(indices(), ElementsAre(6, 18));
    stones[0]->GetObject().SetActive(true);
    EXPECT_THAT(indices(), ElementsAre(6, 24));
    // These leave it for good.
    stones[1]->GetTransform().SetPosition({0, 1, 0});
    stones[2]->Overrides().Set("_Alpha", 0.5f);
    stones[3]->GetObject().DestroyNow();
    EXPECT_THAT(indices(), ElementsAre(6, 6, 6, 6));
    EXPECT_THAT(indices(), ElementsAre(6, 6, 6, 6));
}

TEST_F(RenderTest, AGroupShowsTheLevelOfItsDistance) {
    const Ref<Camera> camera = AddCamera("camera");
    camera->GetObject().SetTag("MainCamera");
    camera->fieldOfView = 90;
    const Ref<Object> tree = Object::Create("tree");
    const Ref<LodGroup> group = tree->AddComponent<LodGroup>();
    std::vector<LodGroup::Level> levels{{0.25f, {AddCube("fine", {1, 0, 0})}}, {0.01f, {AddCube("rough", {2, 0, 0})}}};
    group->SetLevels(levels);

    const struct {
        float distance;
        std::vector<float> drawn;
    } cases[] = {{1.9f, {1}}, {2.1f, {2}}, {49, {2}}, {51, {}}};
    for (const auto& [distance, drawn] : cases) {
        tree->GetTransform().SetPosition({0, 0, -10 + distance});
        Frame::Step(0.02);
        EXPECT_EQ(DrawnAt(), drawn) << distance;
    }
    group->Force(0);
    Frame::Step(0.02);
    EXPECT_THAT(DrawnAt(), ElementsAre(1));
    // Without the group all of them are just there.
    group->DestroyNow();
    Frame::Step(0.02);
    EXPECT_EQ(record.Draws().size(), 2u);
}

TEST_F(RenderTest, AMeshThatIsSeenSmallIsDrawnCoarsely) {
    AddCamera("camera", {0, 0, 0});
    std::vector<std::uint32_t> all(3 * 1000);
    cube->SetIndices(0, all);
    cube->SetCoarser(0, {std::vector<std::uint32_t>(3 * 500), std::vector<std::uint32_t>(3 * 250)});
    const Ref<MeshRenderer> statue = AddCube("statue", {0, 0, 10});
    const auto trianglesAt = [&](float distance) {
        statue->GetTransform().SetPosition({0, 0, distance});
        Frame::Step(0.02);
        return record.Draws()[0].indexCount / 3;
    };
    EXPECT_EQ(trianglesAt(5), 1000u);
    EXPECT_EQ(trianglesAt(17), 500u);
    EXPECT_EQ(trianglesAt(200), 250u);
}

TEST_F(RenderTest, ATrailFollowsAndForgets) {
    AddCamera("camera", {0, 0, -20});
    const Ref<TrailRenderer> trail = Object::Create("bullet")->AddComponent<TrailRenderer>();
    trail->SetMainMaterial(MakeAsset<Material>(Shader::Find("Test/Plain")));
    trail->time = 0.35f;
    const auto move = [&](float x) {
        trail->GetTransform().SetPosition({x, 0, 0});
        Frame::Step(0.1);
        return record.Draws().empty() ? 0 : record.Draws()[0].indexCount / 6;
    };
    EXPECT_EQ(move(0), 0u);
    EXPECT_EQ(move(1), 1u);
    EXPECT_EQ(move(2), 2u);
    EXPECT_EQ(move(3), 3u);
    EXPECT_EQ(move(4), 3u);
    trail->Clear();
    EXPECT_EQ(move(5), 0u);
    EXPECT_EQ(move(6), 1u);
    // An effect that is used again comes without a band from its last place.
    trail->GetObject().SetActive(false);
    trail->GetObject().SetActive(true);
    EXPECT_EQ(move(2), 0u);
}

TEST_F(RenderTest, ALineTurnsItsFlatSideToTheCamera) {
    Mesh mesh;
    const Vector3 points[] = {{0, 0, 0}, {4, 0, 0}};
    BuildRibbon(mesh, points, {.startWidth = 2, .endWidth = 1}, {2, 0, -10});
    EXPECT_THAT(mesh.Positions(),
                ElementsAre(Vector3(0, -1, 0), Vector3(0, 1, 0), Vector3(4, -0.5f, 0), Vector3(4, 0.5f, 0)));
    mesh.ComputeNormals();
    EXPECT_EQ(mesh.Normals()[0], Vector3(0, 0, -1));
}

TEST_F(RenderTest, AProjectorFallsOnWhatStandsInItsBox) {
    AddCamera("camera");
    Plain("Test/Light", "queue transparent");
    Plain("Test/Glass", "queue transparent");
    AddCube("ground", {1, 0, 0});
    AddCube("far", {2, 0, 40});
    AddCube("glass", {3, 0, 0}, "Test/Glass");
    const Ref<Projector> projector = Object::Create("projector")->AddComponent<Projector>();
    projector->material = MakeAsset<Material>(Shader::Find("Test/Light"));
    Frame::Step(0.02);
    ASSERT_EQ(record.Draws().size(), 4u);
    EXPECT_EQ(record.Draws()[2].shader, "Test/Light");
    EXPECT_EQ(record.Draws()[2].places.front()[3].x, 1);
}
