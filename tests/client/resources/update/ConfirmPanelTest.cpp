/*
 * Checks that UpdateConfirmPanel closes after an answer, with or without an action set, but stays
 * open when the action itself asks a new question.
 */
#include <gtest/gtest.h>

#include "client/resources/update/UpdateConfirmPanel.h"
#include "engine/object/Object.h"

using namespace Ombrin;

// A retry that fails at once asks again from within the answer. The player must see that question.
TEST(ConfirmPanelTest, AQuestionAskedByAnAnswerStays) {
    {
        const auto panel = engine::Object::Create("panel")->AddComponent<UpdateConfirmPanel>();
        int retries = 0;
        const engine::Delegate<void()> done([&] { ++retries; });
        const engine::Delegate<void()> askAgain([&] { panel->Show({.onOk = done}); });
        panel->Show({.onOk = askAgain});
        // The action calls Show from within this click. Hiding the panel after running the action
        // would hide the new question too.
        panel->OnClickOKBtn();
        EXPECT_TRUE(panel->GetObject().IsActive());
        panel->OnClickOKBtn();
        EXPECT_EQ(retries, 1);
        EXPECT_FALSE(panel->GetObject().IsActive());
        panel->Show({.onCancel = done});
        panel->OnClickCancelBtn();
        EXPECT_EQ(retries, 2);
        panel->Show({});
        panel->OnClickCloseBtn();
        EXPECT_FALSE(panel->GetObject().IsActive()) << "also without an action";
    }
    // The block above has released the panel before the services end.
    engine::EndServices();
}
