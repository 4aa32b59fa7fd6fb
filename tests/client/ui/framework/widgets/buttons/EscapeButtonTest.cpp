/*
 * Checks that ClickLatest clicks the button shown most recently, passes over hidden and destroyed
 * ones, and returns false when none is left.
 */
#include "client/ui/framework/widgets/buttons/EscapeButton.h"

#include "engine/ui/Button.h"
#include "tests/support/interface/InterfaceFixture.h"

using namespace engine;
using Ombrin::EscapeButton;

class EscapeButtonTest : public InterfaceTest {
protected:
    Ref<Object> Add(const char* name) {
        const Ref<Object> object = AddRect(name, {0, 0, 100, 100}).GetObject();
        object->AddComponent<Button>()->clicked.Add(Event<>::Handler([this, name] { clicked += name; }));
        object->AddComponent<EscapeButton>();
        return object;
    }
    std::string clicked;
};

TEST_F(EscapeButtonTest, TheWindowThatCameLastIsLeftFirst) {
    EXPECT_FALSE(EscapeButton::ClickLatest());
    const Ref<Object> first = Add("a"), second = Add("b");
    EXPECT_TRUE(EscapeButton::ClickLatest());
    second->SetActive(false);
    EscapeButton::ClickLatest();
    second->SetActive(true);
    first->DestroyNow();
    EscapeButton::ClickLatest();
    // First b as the newest, then a while b is hidden, then b again, which is back in front and
    // alone after a is destroyed.
    EXPECT_EQ(clicked, "bab");
    second->DestroyNow();
    EXPECT_FALSE(EscapeButton::ClickLatest());
}
