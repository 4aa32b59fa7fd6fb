/*
 * Drives the bar widgets on a test canvas, where time passes in the steps a test asks for. A test
 * sets a value, lets some seconds go by and compares what shows with what was asked, since the
 * slider and the progress bar may trail behind their target. How a value splits into layers is
 * also checked on its own, through LayerAt, before the bar that shows those layers.
 */
#include "client/ui/framework/widgets/WidgetTypes.h"
#include "client/ui/framework/widgets/bars/RivexDoubleDeckSlider.h"
#include "client/ui/framework/widgets/bars/RivexProgressbar.h"
#include "client/ui/framework/widgets/bars/RivexSlider.h"
#include "client/ui/framework/widgets/bars/RivexSwitchButton.h"
#include "engine/base/Json.h"
#include "engine/object/ObjectContent.h"
#include "tests/support/interface/InterfaceFixture.h"

using namespace engine;
using namespace Ombrin;

namespace {

class BarsTest : public InterfaceTest {
protected:
    // Range and whole-number mode are set before RivexSlider joins, so it meets a finished Slider.
    // isNewSlider decides whether a value is moved to or shown directly.
    Ref<RivexSlider> AddSlider(bool isAnimated, float max = 1, bool isWhole = false) const {
        const Ref<Slider> slider = Add<Slider>("slider", {0, 0, 100, 20});
        slider->SetMax(max);
        slider->SetWholeNumbers(isWhole);
        const Ref<RivexSlider> moving = slider->AddComponent<RivexSlider>();
        moving->isNewSlider = isAnimated;
        return moving;
    }
};

}

TEST_F(BarsTest, AValueShowsAtOnceOrAfterItsDelay) {
    const Ref<RivexSlider> slider = AddSlider(false);
    slider->SetValue(0.5f);
    EXPECT_EQ(slider->SliderValue(), 0.5f);
    slider->m_delayTime = 0.5f;
    slider->SetValue(0.8f);
    Step({}, 0.4);
    EXPECT_EQ(slider->SliderValue(), 0.5f);
    Step({}, 0.2);
    EXPECT_EQ(slider->SliderValue(), 0.8f);
    // One that there was no room for is no old one.
    slider->m_delayTime = 0;
    slider->SetValue(50);
    // The maximum was 1 until here, so 50 could not show. Sent once more it must get through, not
    // be dropped as a value already set.
    slider->SetMaxValue(100);
    slider->SetValue(50);
    EXPECT_EQ(slider->SliderValue(), 50);
}

TEST_F(BarsTest, AnAnimatedSliderMovesToItsValue) {
    const Ref<RivexSlider> slider = AddSlider(true);
    slider->SetSliderValue(0.2f);
    slider->SetValue(0.8f);
    Step({}, 0.1);
    // A third of the way after 0.1 seconds: 0.2 + 0.6 / 3 = 0.4. Value() names the target from the
    // start.
    EXPECT_NEAR(slider->SliderValue(), 0.4f, 1e-5);
    EXPECT_EQ(slider->Value(), 0.8f);
    for (int i = 0; i < 3; ++i)
        Step({}, 0.1);
    EXPECT_EQ(slider->SliderValue(), 0.8f);
    // What the player sets is not taken back.
    slider->GetSlider()->SetValue(0.3f);
    Step({}, 0.1);
    EXPECT_EQ(slider->SliderValue(), 0.3f);
    // Without time for it, and while nobody sees it.
    slider->m_subTime = 0;
    slider->SetValue(1);
    Step();
    EXPECT_EQ(slider->SliderValue(), 1);
    slider->SetEnabled(false);
    slider->SetValue(0.1f);
    EXPECT_EQ(slider->SliderValue(), 0.1f);
}

TEST_F(BarsTest, AnotherLevelFillsTheBarAndStartsOver) {
    const Ref<RivexSlider> slider = AddSlider(true, 100);
    slider->SetSliderValue(80);
    slider->SetTaskSlider(30, false);
    float highest = 0, last = 0;
    int turns = 0;
    for (int i = 0; i < 40; ++i) {
        Step({}, 0.02);
        // Counts the steps on which the value fell. As last starts at 0 the first step cannot
        // count, and the way from 80 over the top to 30 has one fall.
        turns += slider->SliderValue() < last;
        last = slider->SliderValue();
        highest = std::max(highest, last);
    }
    EXPECT_GT(highest, 95);
    EXPECT_EQ(turns, 1);
    EXPECT_EQ(last, 30);
    // Hidden on its way, it has arrived.
    slider->SetTaskSlider(10, false);
    Step({}, 0.02);
    slider->SetEnabled(false);
    slider->SetEnabled(true);
    Step({}, 0.02);
    EXPECT_EQ(slider->SliderValue(), 10);
}

TEST_F(BarsTest, WholeNumbersAreStepped) {
    const Ref<RivexSlider> slider = AddSlider(true, 10, true);
    slider->SetSliderValue(5);
    slider->SetValue(3);
    // Each whole number takes 0.3 seconds: the third step, at 0.3003, shows 4 and the sixth shows
    // 3. The extra 0.0001 a step keeps rounding from leaving the sum just short.
    for (const float value : {5, 5, 4, 4, 4, 3, 3, 3, 3}) {
        Step({}, 0.1001);
        EXPECT_EQ(slider->SliderValue(), value);
    }
}

TEST_F(BarsTest, LayersAreCountedFromBelow) {
    // The number is value times count rounded up, the share how full that layer is: 0.9 of 3 is
    // 2.7, so layer 3 at 0.7. Exactly 1, from 0.5 of 2, is layer 1 full and not layer 2 empty. A
    // count of 0 gives the number 0.
    constexpr struct {
        float value;
        int count, layer;
        float share;
    } cases[] = {
        {0.5f, 3, 2, 0.5f}, {0.9f, 3, 3, 0.7f}, {0.2f, 3, 1, 0.6f}, {1, 1, 1, 1}, {1, 3, 3, 1},
        {0.5f, 2, 1, 1},    {0, 3, 0, 0},       {0.5f, 0, 0, 0},    {1, 0, 0, 1},
    };
    for (const auto& [value, count, layer, share] : cases) {
        EXPECT_EQ(LayerAt(value, count).number, layer) << value;
        EXPECT_NEAR(LayerAt(value, count).share, share, 1e-5) << value;
    }
}

TEST_F(BarsTest, EachLayerHasItsColour) {
    AddWidgetTypes();
    const Ref<Object> bar = ObjectContent::Read(*Json::Parse(R"({"name": "Life", "components": [
        {"type": "engine.RectTransform"}, {"type": "Ombrin.RivexProgressbar", "fields": {
            "m_fristSlider": "Front", "m_background": "Behind", "m_FristFill": "Fill",
            "m_bloodNumText": "Number", "m_Count": 3, "m_bloodColor": [[1, 0, 0, 1], [0, 1, 0, 1]]}}],
        "children": [
            {"name": "Front", "components": [{"type": "engine.Slider"}]},
            {"name": "Behind", "components": [{"type": "engine.Image"}]},
            {"name": "Fill", "components": [{"type": "engine.Image"}]},
            {"name": "Number", "components": [{"type": "engine.Text"}]}]})"),
                                                nullptr)
                                ->Copy(&canvas->GetTransform());
    // Nothing here hands this object to the bar, yet it is to be active just while a layer lies
    // behind the front one.
    Object& next = AddRect("Background", {}, &AddRect("root_bg", {})).GetObject();
    const auto life = bar->GetComponent<RivexProgressbar>();
    const auto part = [&bar](const char* name) { return bar->GetTransform().Find(name); };
    const Colour red{1, 0, 0, 1}, green{0, 1, 0, 1};
    // Two colours take turns over three layers: red, green, red. At 0.9 the third is in front, so
    // red covers green.
    const struct {
        float value;
        const char* number;
        Colour fill;
        std::optional<Colour> behind;
    } cases[] = {{0.9f, "3", red, green}, {0.5f, "2", green, red}, {0.2f, "1", red, {}}, {0, "0", red, {}}};
    for (const auto& [value, number, fill, behind] : cases) {
        SCOPED_TRACE(value);
        life->SetValue(value);
        EXPECT_EQ(part("Number")->GetComponent<Text>()->GetText(), number);
        EXPECT_EQ(part("Fill")->GetComponent<Image>()->GetColour(), fill);
        EXPECT_EQ(next.IsActive(), behind.has_value());
        // With no layer behind, the colour is compared with itself, so those cases rest on whether
        // the object is active.
        const Colour seen = part("Behind")->GetComponent<Image>()->GetColour();
        EXPECT_EQ(seen, behind.value_or(seen));
    }
    life->SetWidth(300);
    life->SetHeight(20);
    EXPECT_EQ(part("Front")->GetComponent<RectTransform>()->SizeDelta(), Vector2(300, 40));
    EXPECT_EQ(part("Behind")->GetComponent<RectTransform>()->SizeDelta(), Vector2(300, 20));
}

TEST_F(BarsTest, TheSecondBarFollowsALoss) {
    const auto add = [&] {
        const Ref<RivexProgressbar> bar = Add<RivexProgressbar>("bar", {0, 0, 100, 20});
        bar->SetCount(3);
        bar->SetValue(0.9f);
        return bar;
    };
    const Ref<RivexProgressbar> bar = add(), other = add();
    Step();
    EXPECT_EQ(bar->LastValue(), 0.9f);
    bar->SetValue(0.2f);
    other->SetValue(0.85f);
    // From 0.9 to 0.2 is from layer 3 to layer 1. Two layers of a third each go at once, which
    // leaves 0.2333; the last 0.0333 is followed over time and is half gone after 0.15 seconds.
    EXPECT_NEAR(bar->LastValue(), 0.9f - 2 / 3.0f, 1e-5);
    Step({}, 0.15);
    EXPECT_NEAR(bar->LastValue(), 0.2f + (0.9f - 2 / 3.0f - 0.2f) / 2, 1e-5);
    Step({}, 0.2);
    EXPECT_EQ(bar->LastValue(), 0.2f);
    EXPECT_EQ(other->LastValue(), 0.85f);
    bar->SetValue(0.5f);
    Step();
    EXPECT_EQ(bar->LastValue(), 0.5f);
    // A whole layer is gone at once, and what comes back is no loss.
    bar->SetCount(2);
    // With two layers, 0.85 to 0.35 is exactly one layer, so no rest remains that would take time.
    for (const float value : {0.85f, 0.35f, 0.8f}) {
        bar->SetValue(value);
        Step();
        EXPECT_EQ(bar->LastValue(), value);
    }
    bar->SetColorNum(3);
    bar->SetColor({1, 0, 0, 1}, 2);
    EXPECT_THROW(bar->SetColor({}, 3), std::out_of_range);
}

TEST_F(BarsTest, ASwitchIsTappedOrDrawn) {
    const Ref<RivexSwitchButton> button = Add<RivexSwitchButton>("switch", {100, 100, 100, 40});
    button->AddComponent<Image>();
    RectTransform& knob = AddRect("knob", {0, 0, 40, 40}, &button->GetTransform());
    button->SetParts({}, knob);
    Step();
    ClickAt({190, 120});
    EXPECT_TRUE(button->IsOn());
    ClickAt({190, 120});
    EXPECT_FALSE(button->IsOn());
    Step({MouseMove{{100, 120}}, MouseButton{0, true}});
    Step({MouseMove{{180, 120}}});
    Step({MouseButton{0, false}});
    // The knob was drawn over 80 of the 100 units and stays there when let go; at that value the
    // switch is still off.
    EXPECT_NEAR(button->Value(), 0.8f, 0.01);
    EXPECT_FALSE(button->IsOn());
}
