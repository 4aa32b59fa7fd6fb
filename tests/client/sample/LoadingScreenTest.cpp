/*
 * Takes a loading screen through its questions: calls made before its panel exists must leave no
 * error in the log, and after InitLoadingPanel each confirmation is answered by clicking the
 * button with a given label. The callbacks write into one string, so the last comparison covers
 * which of them ran and in what order.
 */
#include "client/sample/LoadingScreen.h"

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/runtime/Runtime.h"

using namespace engine;

// The start waits for these answers: a button that does nothing would stop it for good.
TEST(LoadingScreen, AsksWhatTheStartWantsToKnow) {
    LogCapture log;
    Runtime runtime;
    {
        Ombrin::Sample::LoadingScreen screen;
        // Before there is anything to see.
        screen.SetLoadingText("Starting");
        screen.ShowUpdateConfirm({.title = "Lost"});
        screen.InitLoadingPanel();
        screen.SetLoadingProgress(0.5f);

        std::string answers;
        const Delegate<void()> yes([&] { answers += "yes "; }), no([&] { answers += "no "; });
        const auto press = [](std::string_view label) {
            for (const Ref<Button>& button : Object::FindComponents<Button>()) {
                if (button->GetObject().GetComponentInChildren<Text>()->GetText() == label)
                    return button->Click();
            }
            ADD_FAILURE() << "no button " << label;
        };
        screen.ShowUpdateConfirm(
            {.title = "Update", .content = "Now?", .ok = "Yes", .cancel = "No", .onOk = yes, .onCancel = no});
        press("No");
        EXPECT_TRUE(Object::FindComponents<Button>().empty());
        // Without a cancel label there is a single button, although onCancel is still given.
        screen.ShowUpdateConfirm({.title = "Update", .content = "Now.", .ok = "Yes", .onOk = yes, .onCancel = no});
        EXPECT_EQ(Object::FindComponents<Button>().size(), 1u);
        press("Yes");
        EXPECT_EQ(answers, "no yes ");
    }
    // The inner block has ended, so the screen is gone before the runtime is taken down.
    EXPECT_TRUE(runtime.End());
    EXPECT_EQ(log.Lines(LogLevel::Error), std::vector<std::string>());
}
