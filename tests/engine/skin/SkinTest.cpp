#include <gtest/gtest.h>

#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/skin/Follower.h"
#include "engine/skin/SkinnedRenderer.h"
#include "engine/skin/SpringBone.h"

using namespace engine;

namespace {

// A pole of three corners, which the bones "foot", "knee" at 1 and "top" at 2 carry, one each.
std::unique_ptr<SkinnedMesh> MakePole() {
    Mesh mesh;
    mesh.SetPositions(std::vector<Vector3>{{0, 0, 0}, {0, 1, 0}, {0, 2, 0}});
    mesh.SetUvs(SkinnedMesh::NumbersSet, std::vector<Vector4>{{0, 0, 0, 0}, {1, 0, 0, 0}, {2, 0, 0, 0}});
    mesh.SetUvs(SkinnedMesh::SharesSet, std::vector<Vector4>(3, {1, 0, 0, 0}));
    mesh.SetIndices(0, std::vector<std::uint32_t>{0, 1, 2});
    SkinnedMesh skin;
    skin.boneNames = {"foot", "knee", "top"};
    for (const float height : {0.0f, 1.0f, 2.0f})
        skin.toBones.push_back(Compose({0, -height, 0}, NoRotation, Vector3(1)));
    // A file in between loses nothing.
    return DecodeSkin(EncodeSkin(skin, mesh));
}

class SkinTest : public testing::Test {
protected:
    SkinTest() {
        figure = Object::Create("figure");
        foot = AddBone("foot", figure, 0);
        knee = AddBone("knee", foot, 1);
        top = AddBone("top", knee, 1);
        auto read = MakePole();
        read->Loaded();
        skin = static_cast<SkinnedMesh&>(Assets::Keep(std::move(read)));
        renderer = Object::Create("body", &figure->GetTransform())->AddComponent<SkinnedRenderer>();
        renderer->SetMesh(skin);
        renderer->SetMainMaterial(MakeAsset<Material>(Shader::Find("Scene/Lit")));
        renderer->FindBones(figure->GetTransform());
    }
    ~SkinTest() override { EndServices(); }

    static Ref<Object> AddBone(std::string name, const Ref<Object>& parent, float height) {
        Ref<Object> bone = Object::Create(std::move(name), &parent->GetTransform());
        bone->GetTransform().SetLocalPosition({0, height, 0});
        return bone;
    }

    // Where the shader draws a corner.
    Vector3 Drawn(std::size_t corner) {
        DrawList list;
        list.Begin(renderer->Group());
        renderer->Draw(list, nullptr);
        const DrawList::Item& item = list.Items().at(0);
        const auto rows = item.values->Get<std::vector<Vector4>>("_Bones");
        const Vector4 at(item.mesh->Positions()[corner], 1);
        const auto bone = static_cast<std::size_t>(item.mesh->Uvs(SkinnedMesh::NumbersSet)[corner].x) * 3;
        place = list.PlacesOf(item)[0];
        return TransformPoint(place,
                              {glm::dot(rows[bone], at), glm::dot(rows[bone + 1], at), glm::dot(rows[bone + 2], at)});
    }

    static void ExpectNear(Vector3 a, Vector3 b) {
        EXPECT_LT(Distance(a, b), 1e-4f) << a.x << " " << a.y << " " << a.z << " is not " << b.x << " " << b.y << " "
                                         << b.z;
    }

    Ref<Object> figure, foot, knee, top;
    Ref<SkinnedMesh> skin;
    Ref<SkinnedRenderer> renderer;
    Matrix4 place;
};

}

TEST_F(SkinTest, BonesCarryTheMeshAndItsBounds) {
    figure->GetTransform().SetPosition({5, 0, 0});
    knee->GetTransform().SetLocalEulerAngles({0, 0, 90});
    ExpectNear(Drawn(0), {5, 0, 0});
    ExpectNear(Drawn(2), {4, 1, 0});
    ExpectNear(renderer->WorldBounds()->Min(), {4, 0, 0});
    ExpectNear(renderer->WorldBounds()->Max(), {5, 1, 0});
    // A bone that goes leaves its corner to the root bone, and one that was never there does too.
    top->DestroyNow();
    ExpectNear(Drawn(2), {5, 2, 0});
}

TEST_F(SkinTest, AMirroredFigureShowsItsFront) {
    figure->GetTransform().SetLocalScale({-1, 1, 1});
    knee->GetTransform().SetLocalEulerAngles({0, 0, 90});
    ExpectNear(Drawn(2), {1, 1, 0});
    EXPECT_LT(glm::determinant(place), 0);
}

TEST_F(SkinTest, BonesReturnToTheRestOfTheMesh) {
    figure->GetTransform().SetPosition({5, 0, 0});
    figure->GetTransform().SetEulerAngles({0, 70, 0});
    foot->GetTransform().SetLocalPosition({1, 2, 3});
    knee->GetTransform().SetLocalPlace({3, 0, 0}, Euler(10, 20, 30), Vector3(2));
    renderer->ToRest();
    ExpectNear(foot->GetTransform().LocalPosition(), Vector3(0));
    ExpectNear(knee->GetTransform().LocalPosition(), {0, 1, 0});
    ExpectNear(knee->GetTransform().LocalScale(), Vector3(1));
    EXPECT_TRUE(AreEqual(knee->GetTransform().LocalRotation(), NoRotation));
}

TEST_F(SkinTest, DamagedFilesAreRefused) {
    const std::string sound = EncodeSkin(*skin, *skin->mesh);
    for (const std::size_t size : {std::size_t(0), std::size_t(9), sound.size() / 2, sound.size() - 1})
        EXPECT_THROW(DecodeSkin(sound.substr(0, size)), std::exception) << size;
    Mesh wild = *skin->mesh;
    wild.SetUvs(SkinnedMesh::NumbersSet, std::vector<Vector4>(3, {3, 0, 0, 0}));
    EXPECT_THROW(DecodeSkin(EncodeSkin(*skin, wild)), std::exception);
}

TEST_F(SkinTest, AFollowerTakesPlaceAndTurnButNoScale) {
    const Ref<Object> hat = Object::Create("hat");
    const Ref<Follower> follower = hat->AddComponent<Follower>();
    follower->target = top->GetTransform();
    follower->offset = {0, 0.5f, 0};
    figure->GetTransform().SetLocalScale(Vector3(3));
    foot->GetTransform().SetLocalEulerAngles({0, 0, 90});
    Frame::Step(0.1);
    ExpectNear(hat->GetTransform().Position(), {-6.5f, 0, 0});
    ExpectNear(hat->GetTransform().Up(), -Right);
    ExpectNear(hat->GetTransform().LocalScale(), Vector3(1));
}

TEST_F(SkinTest, AStrandLagsSwingsAndSettles) {
    const Ref<SpringBone> spring = knee->AddComponent<SpringBone>();
    spring->lag = 1;
    spring->widest = 180;
    Frame::Step(0.02);
    figure->GetTransform().SetPosition({0.5f, 0, 0});
    Frame::Step(0.02);
    EXPECT_LT(top->GetTransform().Position().x, 0.3f);
    EXPECT_NEAR(Distance(top->GetTransform().Position(), knee->GetTransform().Position()), 1, 1e-3f);
    float farthest = 0;
    for (int i = 0; i < 200; ++i) {
        Frame::Step(0.02);
        farthest = std::max(farthest, top->GetTransform().Position().x);
    }
    EXPECT_GT(farthest, 0.55f);
    ExpectNear(top->GetTransform().Position(), {0.5f, 2, 0});

    // What an animation does to it stays below the swing, and is what remains without it.
    knee->GetTransform().SetLocalEulerAngles({0, 0, 90});
    Frame::Step(0.02);
    EXPECT_GT(top->GetTransform().Position().x, 0);
    spring->SetEnabled(false);
    ExpectNear(top->GetTransform().Position(), {-0.5f, 1, 0});
}

TEST_F(SkinTest, AStrandStaysBehindItsWearer) {
    const Ref<SpringBone> spring = knee->AddComponent<SpringBone>();
    const Ref<Object> back = AddBone("back", foot, 1);
    back->GetTransform().SetLocalEulerAngles({0, 180, 0});
    spring->walls = {back->GetTransform()};
    Transform& wearer = figure->GetTransform();
    const struct {
        const char* name;
        // In each frame.
        Vector3 way;
        float turn, swingsBack;
    } moves[] = {{"a run", {0, 0, 0.12f}, 0, 0.03f},
                 {"standing still", {0, 0, 0}, 0, 0},
                 {"a run backwards", {0, 0, -0.12f}, 0, 0},
                 {"turns on the spot", {0, 0, 0}, 150, 0},
                 {"a jump", {0, 0.2f, 0}, 0, 0},
                 {"leaps elsewhere", {0, 0, -30}, 90, 0}};
    for (const auto& move : moves) {
        Vector3 strand;
        for (int frame = 0; frame < 20; ++frame) {
            wearer.Turn(Up, move.turn);
            wearer.SetPosition(wearer.ToWorld(move.way));
            Frame::Step(0.02);
            strand = wearer.ToLocal(top->GetTransform().Position()) - wearer.ToLocal(knee->GetTransform().Position());
            EXPECT_LT(strand.z, 1e-3f) << move.name;
            EXPECT_LT(AngleBetween(strand, Up), spring->widest + 0.1f) << move.name;
        }
        EXPECT_LE(strand.z, 1e-3f - move.swingsBack) << move.name;
    }
}
