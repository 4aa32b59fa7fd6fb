/*
 * Checks that ClickLatest clicks the most recently shown button of the meaning asked for, and
 * returns false when there is none.
 */
#include "client/ui/framework/widgets/buttons/KeyButton.h"

#include "engine/ui/Button.h"
#include "tests/support/interface/InterfaceFixture.h"

using namespace engine;
using Ombrin::KeyButton;

class KeyButtonTest : public InterfaceTest {
protected:
    using enum KeyButton::Meaning;

    Ref<Object> Add(const char* name, KeyButton::Meaning meaning = Leave) {
        const Ref<Object> object = AddRect(name, {0, 0, 100, 100}).GetObject();
        object->AddComponent<Button>()->clicked.Add(Event<>::Handler([this, name] { clicked += name; }));
        object->AddComponent<KeyButton>()->meaning = meaning;
        return object;
    }
    std::string clicked;
};

TEST_F(KeyButtonTest, TheWindowThatCameLastIsLeftFirst) {
    EXPECT_FALSE(KeyButton::ClickLatest(Leave));
    // This one stays alive to the end, yet its other meaning keeps it out of the clicks and lets
    // the last call return false.
    Add("talk", GoOn);
    const Ref<Object> first = Add("a"), second = Add("b");
    EXPECT_TRUE(KeyButton::ClickLatest(Leave));
    second->SetActive(false);
    KeyButton::ClickLatest(Leave);
    second->SetActive(true);
    first->DestroyNow();
    KeyButton::ClickLatest(Leave);
    // The newest, b, comes first, a while b is hidden, and b once more after its return.
    EXPECT_EQ(clicked, "bab");
    second->DestroyNow();
    EXPECT_FALSE(KeyButton::ClickLatest(Leave));
}
