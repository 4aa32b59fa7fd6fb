/*
 * Tests a text widget that carries links, pictures and colour tags, mostly by setting a marked-up
 * string and looking at what comes of it. Link boxes and picture meshes are read after Step has
 * run a frame, whereas an adaptive size and faded colours are there as soon as the setter returns.
 * Links are used either by a click at their box on the screen or by raising the link event
 * directly.
 */
#include "client/ui/framework/widgets/RivexCamera.h"
#include "client/ui/framework/widgets/text/RivexTextOnClick.h"
#include "tests/support/interface/InterfaceFixture.h"
#include "tests/support/lua/LuaCallRecorder.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace Ombrin;
using testing::ElementsAre;

namespace {

class RichTextTest : public InterfaceTest {
protected:
    RichTextTest() {
        text->onHrefClick.Add(
            Event<const std::string&>::Handler([this](const std::string& name) { clicked.push_back(name); }));
    }

    // The middle of a link's box, on the screen.
    Vector2 PlaceOf(std::size_t link, std::size_t box = 0) const {
        return Vector2(text->GetRectTransform().ToWorld({text->Hrefs().at(link).boxes.at(box).Centre(), 0}));
    }

    const Ref<RivexRichText> text = Add<RivexRichText>("text", {100, 100, 400, 200});
    std::vector<std::string> clicked;
};

}

TEST_F(RichTextTest, LinksAreClickedWhereTheirLabelsStand) {
    text->SetText("<quad name=a size=24 width=1/> <a href=one>first</a> and <b><a href=two>the second</a></b> one");
    Step();
    ASSERT_EQ(text->Hrefs().size(), 2u);
    ClickAt(PlaceOf(0));
    ClickAt(PlaceOf(1));
    // This point lies inside the text, which spans 100 to 500 across and 100 to 300 in height, but
    // on no link, so it adds no name.
    ClickAt({480, 110});
    EXPECT_THAT(clicked, ElementsAre("one", "two"));
    // Who scrolls by a text may let go on a link.
    PointerEvent drag;
    drag.position = PlaceOf(0);
    drag.isDragging = true;
    text->OnPointerClick(drag);
    EXPECT_EQ(clicked.size(), 2u);
    text->SetText("");
    Step();
    EXPECT_TRUE(text->Hrefs().empty());
}

TEST_F(RichTextTest, ALabelThatWrapsHasABoxInEachLine) {
    // At a width of 100 instead of 400 the label no longer fits in one line. Each part has its own
    // box, and both lead to the same link.
    text->GetRectTransform().SetSizeDelta({100, 200});
    text->SetText("<a href=x>a label of many words</a>");
    Step();
    ASSERT_GT(text->Hrefs().at(0).boxes.size(), 1u);
    ClickAt(PlaceOf(0, 0));
    ClickAt(PlaceOf(0, 1));
    EXPECT_THAT(clicked, ElementsAre("x", "x"));
}

TEST_F(RichTextTest, PicturesStandInTheText) {
    const Ref<SpriteGraphic> graphic = Add<SpriteGraphic>("sprites", {0, 0, 10, 10}, &text->GetTransform());
    graphic->m_spriteAsset = MakeAsset<SpriteAsset>();
    const Ref<Texture2D> atlas = MakeAsset<Texture2D>(Picture(100, 50));
    const Ref<Sprite> smile = MakeAsset<Sprite>(atlas, Rect{50, 0, 50, 50});
    smile->SetName("smile");
    // The slot between the two sprites is empty, so the search by name has to get past it to reach
    // smile.
    graphic->m_spriteAsset->sprites = {MakeAsset<Sprite>(atlas, Rect{0, 0, 50, 50}), {}, smile};
    // A picture is size high and size times width across, here 20 by 20 * 1.5 = 30. The unknown
    // name draws nothing, so the mesh holds just the four corners of smile.
    text->SetText("ab <quad name=smile size=20 width=1.5/><quad name=unknown size=20 width=1/>");
    Step();
    const VertexList& mesh = graphic->GetMesh();
    ASSERT_EQ(mesh.VertexCount(), 4);
    const Vector3 size = mesh.Positions()[2] - mesh.Positions()[0];
    EXPECT_EQ(Vector2(size), Vector2(30, 20));
    // smile begins at pixel 50 of an atlas that is 100 wide, hence u = 0.5.
    EXPECT_EQ(Vector2(mesh.Uvs()[0]), Vector2(0.5f, 0));
    // The letters a and b own quads 0 and 1 and the space owns none, so quad 2 is the gap kept for
    // the picture.
    EXPECT_EQ(mesh.Positions()[0].x, text->Generator().Quads()[2].place.x);
    EXPECT_EQ(graphic->ShownTexture(), atlas);
}

TEST_F(RichTextTest, AnAdaptiveTextIsAsLargeAsItsContent) {
    // The 150 is a limit and not a fixed width: a short text stays narrower, and a longer one
    // wraps at 150 and grows in height.
    text->SetAdaptive(true, 150);
    text->SetText("short");
    const Vector2 small = text->GetRectTransform().SizeDelta();
    EXPECT_LT(small.x, 150);
    text->SetText("a text that takes more room than there is in one line");
    const Vector2 large = text->GetRectTransform().SizeDelta();
    EXPECT_EQ(large.x, 150);
    EXPECT_GT(large.y, 2 * small.y);
    // Scripts measure texts that are still hidden.
    text->GetObject().SetActive(false);
    text->SetText("short");
    EXPECT_EQ(text->GetRectTransform().SizeDelta(), small);
}

TEST_F(RichTextTest, ScriptsHearOfLinksThatAreNoPages) {
    LuaCallRecorder lua;
    const Ref<RivexTextOnClick> links = text->AddComponent<RivexTextOnClick>();
    const Ref<Camera> camera = Object::Create("uiCamera")->AddComponent<Camera>();
    // The camera faces the text from 100 units away, so the script is given the middle of the 800
    // by 600 screen, 400 and 300, and the depth 100.
    camera->GetTransform().SetPosition(text->GetTransform().Position() - Vector3(0, 0, 100));
    RivexCamera::uiCamera = camera;
    text->onHrefClick.Raise("item:http://5");
    EXPECT_THAT(lua.TakeCalls(), ElementsAre(R"(CallMethodFromCS.OnClickTextEvent("item:http://5", 400, 300, 100))"));
    links->SetEnabled(false);
    text->onHrefClick.Raise("item:5");
    EXPECT_TRUE(lua.TakeCalls().empty());
}

TEST_F(RichTextTest, ColoursFadeWithTheText) {
    text->AddComponent<RivexRichTextAlphaUpdater>();
    text->SetText("<color=#102030FF>a</color><COLOR=#ffffff00>b</color><color=#fff>c</color><color=#12345>");
    // Alpha becomes two hex digits with the fraction cut off: 0.5 * 255 = 127.5 gives 7f, 0.04 *
    // 255 = 10.2 gives 0a. Only the colours with eight digits change, and each round replaces the
    // digits that the round before wrote.
    for (const auto& [alpha, digits] : {std::pair(0.5f, "7f"), {0.04f, "0a"}, {1.0f, "ff"}}) {
        text->SetColour({1, 1, 1, alpha});
        const std::string expected = std::string("<color=#102030") + digits + ">a</color><COLOR=#ffffff" + digits +
                                     ">b</color><color=#fff>c</color><color=#12345>";
        EXPECT_EQ(text->GetText(), expected);
    }
}
