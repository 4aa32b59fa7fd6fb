/*
 * Checks that a background fits its width to a short text and stops at MaxWidth for a long one.
 */
#include "client/ui/game/hud/AutoTextBg.h"
#include "tests/support/interface/InterfaceFixture.h"

namespace Ombrin {

using engine::Text;

using AutoTextBgTest = engine::InterfaceTest;

TEST_F(AutoTextBgTest, ATextGoesOnInTheNextLineWhenItIsTooWide) {
    const auto ground = Add<engine::ContentFitter>("ground", {0, 0, 10, 40});
    const auto text = Add<Text>("content", {0, 0, 10, 40}, &ground->GetTransform());
    ground->AddComponent<AutoTextBg>()->MaxWidth = 200;
    // The answer is read from the fitter, after two frames in which the new words can be measured
    // and the fit changed.
    const auto shows = [&](const std::string& words) {
        text->SetText(words);
        Step();
        Step();
        return ground->FitOf(engine::Axis::Horizontal) == engine::Fit::PreferredSize ? "one line" : "several lines";
    };
    EXPECT_EQ(shows("Hello"), "one line");
    EXPECT_EQ(shows("The heron looked at me, and then it flew away over the lake"), "several lines");
    EXPECT_EQ(text->GetRectTransform().Size().x, 200);
}

}
