/*
 * Tests how a text is revealed letter by letter and how its outline is built. The typewriter
 * raises the visible count of the limiter on the same object as time passes, and the limiter cuts
 * the mesh that the text draws, so the tests count quads after a Step. The outline is checked both
 * together with the limiter and alone, on corners whose new places can be worked out by hand.
 */
#include "client/ui/framework/widgets/text/Typewriter.h"
#include "client/ui/framework/widgets/text/Outline.h"
#include "tests/support/interface/InterfaceFixture.h"
#include "tests/support/lua/LuaCallRecorder.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace Ombrin;

namespace {

class TypewriterTest : public InterfaceTest {
protected:
    // A letter is one quad of two triangles, which takes six indices.
    int Letters() const { return static_cast<int>(text->GetMesh().Indices().size()) / 6; }

    const Ref<Text> text = Add<Text>("text", {0, 0, 400, 100});
    const Ref<LimitVisibleCharacters> limit = text->AddComponent<LimitVisibleCharacters>();
};

}

TEST_F(TypewriterTest, OnlyTheFirstCharactersAreShown) {
    text->SetText("<b>你 b</b>c");
    // Tags do not count, but the space does although it draws nothing: a count of 2 still shows
    // one letter. The Chinese character counts once despite its several bytes, and a count of 5,
    // beyond the four characters, shows everything.
    constexpr int letters[] = {0, 1, 1, 2, 3, 3};
    for (int count = 0; count < 6; ++count) {
        limit->SetVisibleCharacterCount(count);
        Step();
        EXPECT_EQ(Letters(), letters[count]) << count;
    }
}

TEST_F(TypewriterTest, AnOutlinedLetterIsShownWithItsLine) {
    const Ref<Text> outlined = Add<Text>("outlined", {0, 0, 400, 100});
    outlined->AddComponent<Xj::UI::Outline>();
    outlined->AddComponent<LimitVisibleCharacters>()->SetVisibleCharacterCount(2);
    outlined->SetText("abc");
    Step();
    const VertexList& mesh = outlined->GetMesh();
    int lines = 0, letters = 0;
    for (int i = 0; i < mesh.VertexCount(); ++i)
        ++(mesh.Get(i).uv[2].z == 1 ? letters : lines);
    EXPECT_EQ(lines, 2 * 6);
    EXPECT_EQ(letters, 2 * 6);
}

TEST_F(TypewriterTest, TypesATextAndTellsTheScripts) {
    LuaCallRecorder lua;
    text->SetText("abc");
    const Ref<Typewriter> typewriter = text->AddComponent<Typewriter>();
    int finished = 0;
    typewriter->finished.Add(Event<>::Handler([&] { ++finished; }));
    // Half a delay is too short for the first letter. After that each step of 0.101 seconds brings
    // one more.
    Step({}, 0.05);
    EXPECT_EQ(Letters(), 0);
    for (const int letters : {1, 2, 3}) {
        Step({}, 0.101);
        EXPECT_EQ(Letters(), letters);
        // The end is not told in the frame that shows the last letter but in a later one.
        EXPECT_EQ(finished, 0);
    }
    Step({}, 0.101);
    Step({}, 0.101);
    EXPECT_EQ(finished, 1);
    EXPECT_TRUE(lua.Heard("CallMethodFromCS.CurContextPlayEnd()"));

    // Again from the start, and without any delay.
    typewriter->SetEnabled(false);
    typewriter->delayBetweenSymbols = 0;
    typewriter->SetEnabled(true);
    EXPECT_EQ(limit->VisibleCharacterCount(), 0);
    for (int i = 0; i < 3; ++i)
        Step();
    EXPECT_EQ(Letters(), 3);
    EXPECT_EQ(finished, 2);
}

TEST_F(TypewriterTest, AnOutlineReachesFurtherThanTheLetter) {
    VertexList mesh;
    // The quad spans 10 to 18 and 20 to 24. Enlarging by 2 moves each side out by 2, and the uvs
    // follow at the same scale: 0.25 / 8 * 2 = 0.0625, so 0.25 becomes 0.1875. The other two uv
    // sets keep the limits of the letter's own area in the atlas.
    mesh.AddQuad({10, 20, 8, 4}, {0.25f, 0.5f, 0.25f, 0.125f}, {});
    std::vector<UiVertex> corners = mesh.Triangles();
    // A seventh corner makes no whole quad, so it has to stay where it is.
    corners.push_back(corners[0]);
    Xj::UI::Enlarge(corners, 2);
    for (std::size_t i = 0; i < 6; ++i) {
        const UiVertex& corner = corners[i];
        const bool isRight = corner.position.x > 14, isTop = corner.position.y > 22;
        EXPECT_EQ(Vector2(corner.position), Vector2(isRight ? 20 : 8, isTop ? 26 : 18));
        EXPECT_EQ(Vector2(corner.uv[0]), Vector2(isRight ? 0.5625f : 0.1875f, isTop ? 0.6875f : 0.4375f));
        EXPECT_EQ(Vector2(corner.uv[1]), Vector2(0.25f, 0.5f));
        EXPECT_EQ(Vector2(corner.uv[2]), Vector2(0.5f, 0.625f));
    }
    EXPECT_EQ(Vector2(corners[6].position), Vector2(10, 20));

    using Xj::UI::Outline;
    // Materials are shared between outlines of nearly the same colour: 0.505 finds the one made
    // for 0.5, while 0.52 or another first argument gets its own.
    EXPECT_EQ(Outline::GetMaterial(1, {0.5f, 0, 0, 1}), Outline::GetMaterial(1, {0.505f, 0, 0, 1}));
    EXPECT_NE(Outline::GetMaterial(1, {0.5f, 0, 0, 1}), Outline::GetMaterial(1, {0.52f, 0, 0, 1}));
    EXPECT_NE(Outline::GetMaterial(1, {0.5f, 0, 0, 1}), Outline::GetMaterial(2, {0.5f, 0, 0, 1}));
    EXPECT_TRUE(text->AddComponent<Outline>()->GetGraphic()->GetMaterial());
}
