/*
 * Checks small layout components by the numbers they arrive at: the scale for a screen's shape, a
 * rectangle fitted to another, a target's visibility inside a mask, and cells that turn on an
 * ellipse. The fitters answer as soon as a value is set, while the mask check and the ring are
 * read after a step. Some objects are read from JSON that names component types, so these tests
 * register the types first.
 */
#include "client/ui/framework/widgets/layout/SmallWidgets.h"
#include "client/ui/framework/widgets/WidgetTypes.h"
#include "client/ui/framework/widgets/layout/AutoUIScale.h"
#include "client/ui/framework/widgets/layout/OfflineProduceTween.h"
#include "engine/base/Json.h"
#include "engine/object/ObjectContent.h"
#include "tests/support/interface/InterfaceFixture.h"

using namespace engine;
using namespace Ombrin;

using SmallWidgetsTest = InterfaceTest;

TEST_F(SmallWidgetsTest, NarrowScreensGetAHigherInterface) {
    // 1280 by 720 is the reference. 1024 by 768 is narrower in shape, so the width stays and the
    // height becomes 1280 * 768 / 1024 = 960; the wider and the equal shape keep the reference.
    constexpr struct {
        Vector2 screen, adapted;
    } cases[] = {{{1024, 768}, {1280, 960}}, {{2560, 1080}, {1280, 720}}, {{1920, 1080}, {1280, 720}}};
    for (const auto& [screen, adapted] : cases)
        EXPECT_EQ(AutoUIScale::Adapted({1280, 720}, screen), adapted);

    const Ref<AutoUIScale> scale = Object::Create("scale")->AddComponent<AutoUIScale>();
    Step();
    EXPECT_FLOAT_EQ(AutoUIScale::s_HeightScale, 960 / 720.0f);
    EXPECT_FLOAT_EQ(AutoUIScale::s_UIScreenScale, 960 / 600.0f);
    Screen::SetSize(1920, 1080);
    Step();
    EXPECT_FLOAT_EQ(AutoUIScale::s_HeightScale, 1);
    // 0.3 gives half of 1920 and not 576, so half is the least. The full size is remembered, for 1
    // brings back 1280 below.
    scale->SetScreenScale(0.3f);
    EXPECT_EQ(Screen::Width(), 960);
    EXPECT_EQ(Screen::Height(), 540);
    Screen::SetSize(1280, 720);
    Step();
    EXPECT_EQ(Screen::Width(), 640);
    scale->SetScreenScale(1);
    EXPECT_EQ(Screen::Width(), 1280);
}

TEST_F(SmallWidgetsTest, AFitterSizesAnotherRectangle) {
    const Ref<RivexRectFitter> fitter = Add<RivexRectFitter>("text", {0, 0, 60, 30});
    RectTransform& frame = AddRect("frame", {0, 0, 10, 10});
    fitter->m_TargetRect = frame;
    fitter->m_OffSetY = 8;
    fitter->SetHorizontalFit(Fit::PreferredSize);
    fitter->SetVerticalFit(Fit::PreferredSize);
    EXPECT_EQ(frame.Size(), Vector2(60, 38));
    // With the next size of 70 by 40 the width is raised to 100 and the height is 40 + 8 = 48.
    fitter->m_MinWidth = 100;
    fitter->GetRectTransform().SetSizeDelta({70, 40});
    EXPECT_EQ(frame.Size(), Vector2(100, 48));
}

TEST_F(SmallWidgetsTest, FittersDoNotChaseOneAnother) {
    AddWidgetTypes();
    const LogCapture log;
    const auto read = [](const std::string& target) {
        const std::string fitter = R"({"type": "Ombrin.RivexRectFitter", "fields": {"m_TargetRect": ")" + target +
                                   R"(", "m_HorizontalFit": "preferredSize", "m_OffSetX": 8}})";
        const Ref<Object> object =
            ObjectContent::Read(*Json::Parse(R"({"components": [{"type": "engine.RectTransform"}, )" + fitter + "]}"),
                                nullptr)
                ->Copy();
        return object->GetComponent<RivexRectFitter>();
    };
    EXPECT_EQ(read("")->GetRectTransform().Size().x, 100);
    EXPECT_TRUE(log.Contains("\"m_TargetRect\" cannot be"));
    const Ref<RivexRectFitter> left = Add<RivexRectFitter>("left", {0, 0, 60, 30}),
                               right = Add<RivexRectFitter>("right", {});
    right->m_OffSetX = 8;
    right->m_TargetRect = left->GetRectTransform();
    // Now right wants left + 8 and left wants right, so further rounds would add 8 without end.
    // Below 100 allows at most four of them from 60.
    left->m_TargetRect = right->GetRectTransform();
    right->SetHorizontalFit(Fit::PreferredSize);
    left->SetHorizontalFit(Fit::PreferredSize);
    EXPECT_LT(left->GetRectTransform().Size().x, 100);
}

TEST_F(SmallWidgetsTest, ATargetShowsWhileItIsInsideTheMask) {
    const Ref<RectMask> mask = Add<RectMask>("mask", {100, 100, 200, 200});
    RectTransform& item = AddRect("item", {0, 0, 0, 0}, &mask->GetTransform());
    // Inactive until m_TargetObj is set, so that the component does not wake without its target.
    item.GetObject().SetActive(false);
    const Ref<Object> target = Object::Create("effect", &item);
    const Ref<CheckMaskVisible> check = item.GetObject().AddComponent<CheckMaskVisible>();
    check->m_TargetObj = target;
    item.GetObject().SetActive(true);
    EXPECT_FALSE(target->IsActive());
    // Places count from the mask's corner: 0 and 200 lie on the edge and are shown, -10 and 210
    // are out.
    constexpr struct {
        Vector2 place;
        bool isShown;
    } cases[] = {{{100, 100}, true}, {{0, 200}, true}, {{100, 210}, false}, {{-10, 100}, false}, {{199, 1}, true}};
    for (const auto& [place, isShown] : cases) {
        item.SetAnchoredPosition(place);
        Step({}, 1.1);
        EXPECT_EQ(target->IsActive(), isShown) << place.x << ' ' << place.y;
    }
}

TEST_F(SmallWidgetsTest, CellsOfARingAreSmallAtTheBackAndLargeInFront) {
    // What counts is the difference from the nearest of 0, 180 and 360 degrees: at the back, 90
    // gives 1 - 90 / 300 = 0.7; in front, 270 gives 1 + 90 / 450 = 1.2.
    constexpr std::pair<float, float> cases[] = {{0, 1}, {90, 0.7f}, {180, 1}, {270, 1.2f}, {330, 1 + 30 / 450.0f}};
    for (const auto& [angle, scale] : cases)
        EXPECT_NEAR(OfflineProduceItem::ScaleAt(angle, 450, 300), scale, 0.001f) << angle;
}

TEST_F(SmallWidgetsTest, ARingStandsOnAnEllipseAndSpins) {
    AddWidgetTypes();
    std::string cells, places;
    for (int cell = 0; cell < OfflineProduceTween::Cells; ++cell) {
        const char* const comma = cell > 0 ? ", " : "";
        // The names in m_CellList are those of the children made below, so the two have to match;
        // the comma is left out before the first.
        places += Format(R"({0}"{1}")", comma, cell);
        cells +=
            Format(R"({0}{{"name": "{1}", "components": [{{"type": "Ombrin.OfflineProduceItem"}}]}})", comma, cell);
    }
    const Ref<Object> ring = ObjectContent::Read(*Json::Parse(R"({"name": "Ring", "components": [
        {"type": "Ombrin.OfflineProduceTween", "fields": {"m_Rate": 90, "m_CellList": [)" +
                                                              places + "]}}], \"children\": [" + cells + "]}"),
                                                 nullptr)
                                 ->Copy();
    Step();
    const engine::Transform& first = *ring->GetTransform().Find("0");
    const auto isAt = [&first](Vector3 place) { return Distance(first.LocalPosition(), place) < 0.01f; };
    EXPECT_TRUE(isAt({375, 0, 0}));
    const auto spinning = ring->GetComponent<OfflineProduceTween>();
    spinning->AutoPlayTween();
    Step();
    // One step at m_Rate 90 is a quarter turn: from the end of the wide half axis, 375, to that of
    // the narrow one, 112.5, with the scale of the back.
    EXPECT_TRUE(isAt({0, 112.5f, 0}));
    EXPECT_NEAR(first.LocalScale().x, 0.7f, 0.001f);
    spinning->OnTweenScEnd();
    Step();
    EXPECT_TRUE(isAt({0, 112.5f, 0}));
}
