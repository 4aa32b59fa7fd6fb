/*
 * Checks the way of a graphic to the screen: how its mesh is built, how meshes are joined into
 * batches, and which draws the RecordingBackend receives. Tests add graphics to the canvas of the
 * fixture, change them and let a frame pass, since changes take effect in the frame and not in the
 * call. DrawCalls does the last part and returns the number of draws. CountedText and Marker make
 * visible how often, and in which order, meshes are worked on.
 */
#include "tests/support/interface/InterfaceFixture.h"

#include "engine/graphics/RecordingBackend.h"
#include "engine/ui/CanvasParts.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

using namespace engine;

namespace {

// Counts how often its mesh is built.
class CountedText : public Text {
public:
    int builds = 0;

protected:
    void FillMesh(VertexList& mesh) override {
        ++builds;
        Text::FillMesh(mesh);
    }
};

// Adds its digit to the first corner's place.
template <int Digit>
class Marker : public MeshEffect {
public:
    // Shifts the former digits to the left, so the number tells the order of the effects: 0, 1,
    // 12, 123. The digit also goes into the second texture coordinate, which travels only when a
    // canvas asks for it. The mesh needs at least one corner.
    void ModifyMesh(VertexList& mesh) override {
        UiVertex vertex = mesh.Get(0);
        vertex.position.z = vertex.position.z * 10 + Digit;
        vertex.uv[1].x = Digit;
        mesh.Set(0, vertex);
    }
};

class CanvasTest : public InterfaceTest {
protected:
    // Passes a frame first, so that pending changes are in the count. The cast throws if another
    // backend is in use.
    static std::size_t DrawCalls() {
        auto& backend = dynamic_cast<RecordingBackend&>(Graphics::Now());
        Frame::Step(0.02);
        return backend.Draws().size();
    }
};

}

TEST_F(CanvasTest, AMaskAroundACanvasMayGo) {
    const Ref<RectMask> mask = Object::CreateWith<RectTransform>("mask")->AddComponent<RectMask>();
    canvas->GetTransform().SetParent(&mask->GetTransform());
    Add<Image>("image", {0, 0, 50, 50});
    Step();
    // Begins after the set-up, so that only what the vanished mask causes is judged.
    const LogCapture log;
    mask->DestroyNow();
    Step();
    EXPECT_EQ(log.Lines(LogLevel::Error), std::vector<std::string>());
}

TEST_F(CanvasTest, ATextHasFourCornersForEachLetterItShows) {
    const Ref<Text> text = Add<Text>("text", {0, 0, 400, 100});
    text->SetText("a <b>b</b>\n<quad size=20 width=2/>c");
    Step();
    const VertexList& mesh = text->GetMesh();
    // Three letters and the room of the quad make 4 * 4 corners; the space and the line end have
    // none. Each quad is two triangles, hence 6 * 4 indices.
    ASSERT_EQ(mesh.VertexCount(), 16);
    EXPECT_EQ(mesh.Indices().size(), 24u);
    // Upper left, upper right, lower right, lower left.
    const auto& corners = mesh.Positions();
    EXPECT_TRUE(corners[0].x < corners[1].x && corners[0].y == corners[1].y);
    EXPECT_TRUE(corners[2].x == corners[1].x && corners[3].x == corners[0].x && corners[3].y < corners[0].y);
    // Corner 8 is the first of the third quad, the empty room, which has no picture to point at.
    EXPECT_EQ(mesh.Uvs()[8], Vector4(0));
    // The marks count as characters: after "a", the space and the three signs of the opening mark,
    // "b" is number 5. It has the second quad.
    EXPECT_EQ(text->Generator().Characters()[5].quad, 1);
}

TEST_F(CanvasTest, ManyChangesBuildOneMeshOfOneText) {
    const Ref<CountedText> text = Add<CountedText>("text", {0, 0, 400, 100});
    const Ref<CountedText> other = Add<CountedText>("other", {0, 100, 400, 100});
    text->SetText("one");
    other->SetText("other");
    Step();
    text->builds = other->builds = 0;
    std::vector<int> buildsAtNotice;
    text->verticesDirtied.Add(Event<>::Handler([&] { buildsAtNotice.push_back(text->builds); }));
    text->SetText("two");
    text->SetColour({1, 0, 0, 1});
    text->SetText("two");
    // Two notices for three calls, because setting the same text again is no change. Neither
    // notice finds a new build: building waits for the frame, where both changes cost one mesh.
    EXPECT_EQ(buildsAtNotice, (std::vector<int>{0, 0}));
    Step();
    Step();
    EXPECT_EQ(text->builds, 1);
    // A neighbour on the same canvas is not built again.
    EXPECT_EQ(other->builds, 0);
}

TEST_F(CanvasTest, EffectsChangeTheMeshInTheirOrder) {
    const Ref<Image> image = Add<Image>("image", {0, 0, 10, 10});
    image->AddComponent<Marker<1>>();
    const auto second = image->AddComponent<Marker<2>>();
    image->AddComponent<Marker<3>>();
    Step();
    EXPECT_EQ(image->GetMesh().Positions()[0].z, 123);
    second->SetEnabled(false);
    Step();
    // A disabled effect is left out and the others keep their order: 0, 1, 13.
    EXPECT_EQ(image->GetMesh().Positions()[0].z, 13);
}

TEST_F(CanvasTest, AMeshCanBeReadAsTrianglesAndFilledFromThem) {
    VertexList mesh;
    mesh.AddQuad({0, 0, 2, 2}, {0, 0, 1, 1}, {});
    // The quad has corners 0 to 3, so a triangle that names corner 4 is refused.
    EXPECT_FALSE(mesh.AddTriangle(0, 1, 4));
    std::vector<UiVertex> corners = mesh.Triangles();
    ASSERT_EQ(corners.size(), 6u);
    // A seventh corner begins a triangle that is never completed. It is kept as a corner but gets
    // no indices.
    corners.push_back(corners[0]);
    mesh.SetTriangles(corners);
    EXPECT_EQ(mesh.VertexCount(), 7);
    EXPECT_EQ(mesh.Indices().size(), 6u);
}

TEST_F(CanvasTest, ThingsJoinTheLastBatchThatNothingCovers) {
    // These addresses serve only to tell textures apart; nothing may read through them.
    const auto* const red = reinterpret_cast<const Texture*>(1);
    const auto* const blue = reinterpret_cast<const Texture*>(2);
    // The two halves touch at x = 10 without overlapping, so neither covers the other.
    constexpr Rect left{0, 0, 10, 10}, right{10, 0, 10, 10}, wide{0, 0, 20, 10};
    const struct {
        std::vector<std::pair<const Texture*, Rect>> things;
        std::vector<int> batches;
    } cases[] = {
        {{{red, left}, {blue, right}, {red, left}}, {0, 1, 0}},
        {{{red, left}, {blue, left}, {red, left}}, {0, 1, 2}},
        {{{red, left}, {blue, left}, {red, right}}, {0, 1, 0}},
        {{{red, left}, {blue, right}, {red, wide}, {blue, left}}, {0, 1, 2, 3}},
        {{{red, left}, {blue, left}, {red, right}, {blue, right}}, {0, 1, 0, 1}},
    };
    for (const auto& one : cases) {
        std::vector<Batched> things;
        for (const auto& [texture, bounds] : one.things)
            things.push_back({{nullptr, texture, -1}, bounds});
        EXPECT_EQ(AssignBatches(things), one.batches);
    }
}

TEST_F(CanvasTest, AHeadUpDisplayTakesFewDrawCalls) {
    const Ref<Texture> icons = MakeAsset<Texture2D>(Picture(64, 64));
    const Ref<Sprite> icon = MakeAsset<Sprite>(icons, Rect{0, 0, 32, 32});
    for (int i = 0; i < 100; ++i) {
        // Slots are 78 by 58 at distances of 80 by 60, so they do not overlap. That lets 300
        // graphics fall into three batches: slots, icons and letters.
        const Rect place{static_cast<float>(i % 10) * 80, static_cast<float>(i / 10) * 60, 78, 58};
        const Ref<Image> slot = Add<Image>("slot", place);
        Add<Image>("icon", {5, 5, 40, 40}, &slot->GetTransform())->SetSprite(icon);
        Add<Text>("count", {5, 5, 70, 40}, &slot->GetTransform())->SetText(std::to_string(i));
    }
    EXPECT_LE(DrawCalls(), 3u);
    const auto group = canvas->AddComponent<CanvasGroup>();
    // What is fully transparent is not drawn at all.
    group->SetAlpha(0);
    EXPECT_EQ(DrawCalls(), 0u);
}

TEST_F(CanvasTest, MasksCutAndHideWhatIsOutside) {
    RectTransform& view = AddRect("view", {100, 100, 100, 100});
    view.AddComponent<RectMask>();
    Add<Image>("inside", {10, 10, 10, 10}, &view);
    Add<Image>("cut", {50, 50, 100, 100}, &view);
    Add<Image>("outside", {200, 0, 10, 10}, &view);
    // The third image begins at 200 in a view that is 100 wide, so it is not drawn. The 12 indices
    // below are the two quads that remain.
    ASSERT_EQ(DrawCalls(), 2u);
    const auto& draws = dynamic_cast<RecordingBackend&>(Graphics::Now()).Draws();
    EXPECT_EQ(draws[0].indexCount + draws[1].indexCount, 12u);
    const auto clip = draws[1].Get<Vector4>("_ClipRect");
    // The clip rectangle counts from the middle of the 800 by 600 screen: the view's corner at
    // (100, 100) becomes (-300, -200), and the opposite one (-200, -100).
    EXPECT_TRUE(AreEqual(Vector2(clip.x, clip.y), Vector2(-300, -200))) << clip.x;
    EXPECT_TRUE(AreEqual(Vector2(clip.z, clip.w), Vector2(-200, -100)));

    // What stands above everything, like the list of a dropdown, is not cut by the panel that it belongs to.
    const Ref<Canvas> above = Add<Image>("above", {200, 0, 10, 10}, &view)->AddComponent<Canvas>();
    // A canvas of its own does not free the image from the mask; only sorting on its own does.
    EXPECT_EQ(DrawCalls(), 2u);
    above->SetOverridesSorting(true);
    EXPECT_EQ(DrawCalls(), 3u);
}

TEST_F(CanvasTest, ImagesFillTheirRectangleInFourWays) {
    const Ref<Texture> texture = MakeAsset<Texture2D>(Picture(30, 30));
    const Ref<Sprite> sprite = MakeAsset<Sprite>(texture, Rect{0, 0, 30, 30}, Vector4(10));
    const Ref<Image> image = Add<Image>("image", {0, 0, 100, 50});
    image->SetSprite(sprite);
    // Builds at once, without a frame. It returns the image's own mesh, which the next call
    // overwrites, so results that are needed longer are copied.
    const auto build = [&](ImageType type, ImageFill fill = {}) -> const VertexList& {
        image->SetType(type);
        image->SetFill(fill);
        image->RebuildNow();
        return image->GetMesh();
    };
    // Takes the corners three at a time. Half the length of the cross product of two sides is the
    // area of a triangle.
    const auto areaOf = [](const VertexList& mesh) {
        float area = 0;
        const auto corners = mesh.Triangles();
        for (std::size_t i = 0; i < corners.size(); i += 3)
            area += Length(Cross(corners[i + 1].position - corners[i].position,
                                 corners[i + 2].position - corners[i].position)) /
                    2;
        return area;
    };
    const VertexList simple = build(ImageType::Simple);
    EXPECT_EQ(simple.VertexCount(), 4);
    EXPECT_EQ(simple.Positions()[0], Vector3(-50, -25, 0));
    EXPECT_EQ(simple.Positions()[2], Vector3(50, 25, 0));
    const VertexList sliced = build(ImageType::Sliced);
    // Nine parts of four corners. The first part is the corner piece of 10 by 10, so its far
    // corner lies at (-50 + 10, -25 + 10), and 10 of the 30 pixels are a third of the texture.
    EXPECT_EQ(sliced.VertexCount(), 36);
    EXPECT_EQ(sliced.Positions()[2], Vector3(-40, -15, 0));
    EXPECT_NEAR(sliced.Uvs()[2].x, 1 / 3.0f, 1e-5f);
    // Tiles of 30 by 30 need four columns for a width of 100 and two rows for a height of 50, with
    // the last of each cut.
    EXPECT_EQ(build(ImageType::Tiled).VertexCount(), 4 * 4 * 2);
    for (const FillMethod method : {FillMethod::Horizontal, FillMethod::Vertical, FillMethod::Radial}) {
        // The rectangle has an area of 100 * 50, and the filled part must be the given share of it
        // whichever way it is filled: 1250 for a quarter.
        for (const float amount : {0.0f, 0.25f, 0.5f, 1.0f})
            EXPECT_NEAR(areaOf(build(ImageType::Filled, {method, true, 0, amount})), 5000 * amount, 1) << amount;
    }
    // The middle of an image that is too small for its edges goes.
    image->GetRectTransform().SetSizeDelta({10, 10});
    // Edges of 10 on both sides need 20, but there are just 10. Only the four corner pieces are
    // left.
    EXPECT_EQ(build(ImageType::Sliced).VertexCount(), 16);
    image->SetNativeSize();
    EXPECT_EQ(image->GetRectTransform().Size(), Vector2(30, 30));
}

TEST_F(CanvasTest, ACanvasFillsTheScreenAtItsScale) {
    const auto scaler = canvas->AddComponent<CanvasScaler>();
    scaler->mode = ScaleMode::ScaleWithScreenSize;
    scaler->referenceResolution = {1280, 720};
    auto& rect = static_cast<RectTransform&>(canvas->GetTransform());
    const struct {
        float match;
        Vector2 size;
    } cases[] = {{0, {1280, 960}}, {1, {960, 720}}};
    for (const auto& [match, size] : cases) {
        scaler->matchWidthOrHeight = match;
        Step();
        EXPECT_NEAR(rect.Size().x, size.x, 0.01f);
        EXPECT_NEAR(rect.Size().y, size.y, 0.01f);
        // However large the canvas is in its own units, its scale must bring its far corner back
        // to that of the screen.
        EXPECT_TRUE(Distance(rect.WorldCorners()[2], Vector3(800, 600, 0)) < 0.01f);
    }
}

// Their letters are as many pixels high as the screen shows.
TEST_F(CanvasTest, TextsAreBuiltForTheScaleOfTheScreenWhereverTheyAre) {
    canvas->AddComponent<CanvasScaler>()->mode = ScaleMode::ScaleWithScreenSize;
    const Ref<Canvas> panel = AddRect("panel", {0, 0, 500, 500}).AddComponent<Canvas>();
    panel->SetOverridesSorting(true);
    const Ref<CountedText> text = Add<CountedText>("text", {0, 0, 400, 100}, &panel->GetTransform());
    text->SetText("one");
    Step();
    // First the screen changes while the panel is shown, then while it is disabled. Either way the
    // text is built once: the second frame must not build it again, and a text that was away must
    // catch up when its panel returns.
    for (const bool wasAway : {false, true}) {
        text->builds = 0;
        panel->SetEnabled(!wasAway);
        Screen::SetSize(400, wasAway ? 200 : 300);
        Step();
        panel->SetEnabled(true);
        Step();
        EXPECT_EQ(text->builds, 1) << wasAway;
    }
}

TEST_F(CanvasTest, ACameraCanvasStandsBeforeItsCamera) {
    const Ref<Camera> camera = Object::Create("camera")->AddComponent<Camera>();
    camera->GetTransform().SetPosition({10, 20, 30});
    // The camera is moved and turned, so the canvas can only land on the right pixels if it
    // follows the camera.
    camera->GetTransform().SetEulerAngles({20, 90, 0});
    canvas->SetCamera(camera);
    canvas->SetMode(CanvasMode::Camera);
    const Ref<Image> image = Add<Image>("image", {100, 100, 50, 50});
    for (const bool isOrthographic : {false, true}) {
        camera->isOrthographic = isOrthographic;
        EXPECT_EQ(DrawCalls(), 1u);
        // Goes the whole way back: the far corner of an image of 50 at 100 must show at pixel 150,
        // in front of the camera at a depth of 100. Both kinds of projection have to agree on
        // this.
        const Vector3 corner = camera->WorldToScreen(image->GetRectTransform().WorldCorners()[2]);
        EXPECT_NEAR(corner.x, 150, 0.05f);
        EXPECT_NEAR(corner.y, 150, 0.05f);
        EXPECT_NEAR(corner.z, 100, 0.05f);
        const std::vector<PointerHit> hits = Raycaster::CastAll({120, 120});
        ASSERT_EQ(hits.size(), 1u);
        // Pixel 125 is the middle of the image, which is the origin of its own coordinates.
        EXPECT_TRUE(AreEqual(*ScreenToLocal(image->GetRectTransform(), {125, 125}, camera.Get()), Vector2(0)) ||
                    Length(*ScreenToLocal(image->GetRectTransform(), {125, 125}, camera.Get())) < 0.05f);
    }
}

TEST_F(CanvasTest, ACanvasInTheWorldIsSeenWhereItsGraphicsAre) {
    const Ref<Camera> camera = Object::Create("camera")->AddComponent<Camera>();
    camera->GetTransform().SetPosition({1000, 0, -10});
    canvas->SetMode(CanvasMode::World);
    const Ref<Image> image = Add<Image>("image", {0, 0, 4, 4});
    EXPECT_EQ(DrawCalls(), 0u);
    // Only the image moves into view; the canvas stays where it was. Were the place of the canvas
    // decisive, nothing would be drawn.
    image->GetTransform().SetPosition({1000, 0, 0});
    EXPECT_EQ(DrawCalls(), 1u);
    camera->GetTransform().SetEulerAngles({0, 180, 0});
    EXPECT_EQ(DrawCalls(), 0u);
}

TEST_F(CanvasTest, ExtraChannelsTravelWhenTheCanvasWantsThem) {
    Add<Image>("image", {0, 0, 10, 10})->AddComponent<Marker<7>>();
    canvas->SetChannels(VertexChannels::Uv1);
    EXPECT_EQ(DrawCalls(), 1u);
    canvas->SetChannels(0);
    EXPECT_EQ(DrawCalls(), 1u);
    // Of a canvas that this one draws.
    AddRect("inner", {0, 0, 10, 10}).AddComponent<Canvas>()->SetChannels(VertexChannels::Uv2);
    // This canvas was set to no channels, so what it reports comes from the inner one whose
    // graphics it draws.
    EXPECT_EQ(canvas->Channels(), VertexChannels::Uv2);
}

TEST_F(CanvasTest, ACanvasLosesWhatIsTakenAway) {
    // Lies between canvas and image without being a graphic itself. When it is moved, the image
    // below has to notice, though its own parent stays the same.
    const Ref<Object> plain = Object::Create("plain", &canvas->GetTransform());
    const Ref<Image> image = Add<Image>("image", {0, 0, 10, 10}, &plain->GetTransform());
    EXPECT_EQ(DrawCalls(), 1u);
    image->GetObject().SetActive(false);
    EXPECT_EQ(DrawCalls(), 0u);
    image->GetObject().SetActive(true);
    EXPECT_EQ(DrawCalls(), 1u);
    plain->GetTransform().SetParent(nullptr);
    EXPECT_EQ(DrawCalls(), 0u);
    plain->GetTransform().SetParent(&canvas->GetTransform());
    EXPECT_EQ(DrawCalls(), 1u);
    const Ref<Image> second = Add<Image>("second", {0, 0, 10, 10}, &plain->GetTransform());
    Step();
    // Later siblings are drawn above earlier ones, and a new sibling index has to change the depth
    // without anything being added or removed.
    EXPECT_GT(second->Depth(), image->Depth());
    second->GetTransform().SetSiblingIndex(0);
    Step();
    EXPECT_LT(second->Depth(), image->Depth());
    second->GetObject().DestroyNow();
    image->GetTransform().SetParent(nullptr);
    EXPECT_EQ(DrawCalls(), 0u);
    image->GetTransform().SetParent(&canvas->GetTransform());
    EXPECT_EQ(DrawCalls(), 1u);
    // The image now belongs to its own canvas but must still be drawn exactly once.
    const Ref<Canvas> own = image->AddComponent<Canvas>();
    EXPECT_EQ(DrawCalls(), 1u);
    // A disabled canvas hides its graphics; they do not fall back to the canvas around it.
    own->SetEnabled(false);
    EXPECT_EQ(DrawCalls(), 0u);
    own->SetEnabled(true);
    own->SetOverridesSorting(true);
    EXPECT_EQ(DrawCalls(), 1u);
    // Disabling the outer canvas also hides an inner one that sorts on its own.
    canvas->SetEnabled(false);
    EXPECT_EQ(DrawCalls(), 0u);
    canvas->SetEnabled(true);
    EXPECT_EQ(DrawCalls(), 1u);
    // Moving between parents and canvases has left the size as it was.
    EXPECT_EQ(image->GetRectTransform().Size(), Vector2(10, 10));
    own->SetEnabled(false);
    EXPECT_EQ(DrawCalls(), 0u);
    // Once the disabled canvas is gone and not merely off, the image belongs to the outer canvas
    // again and reappears.
    own->DestroyNow();
    EXPECT_EQ(DrawCalls(), 1u);
    image->GetObject().DestroyNow();
    EXPECT_EQ(DrawCalls(), 0u);
}
