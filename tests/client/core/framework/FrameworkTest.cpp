/*
 * Sends messages through the facade to commands and views, and adds managers by name. Commands and
 * views write to a shared diary, so one comparison shows who received which message.
 */
#include <gtest/gtest.h>

#include "client/core/framework/Facade.h"
#include "engine/object/ObjectWorld.h"

using namespace Voltis::Core;
using engine::Object;

namespace {

std::vector<std::string> s_diary;

class Greet : public ControllerCommand {
public:
    void Execute(const Message& message) override { s_diary.push_back("greet " + message.Body.To<std::string>()); }
};

class Listener : public View {
public:
    void OnMessage(const Message& message) override { s_diary.push_back(message.Text()); }
};

class Cook : public Manager {};
class Waiter : public Manager {};

class FrameworkTest : public testing::Test {
protected:
    FrameworkTest() { s_diary.clear(); }
    ~FrameworkTest() override { engine::EndServices(); }

    Facade facade;
};

}

TEST_F(FrameworkTest, ACommandKeepsItsMessageFromTheViews) {
    const auto view = Object::Create("hall")->AddComponent<Listener>();
    view->RegisterMessage(*view, {"Hello", "Bye"});
    // Registering for the same message twice must not deliver it twice.
    view->RegisterMessage(*view, {"Hello"});
    facade.SendMessageCommand("Hello", "Ann");
    // From here the command takes the message, and the view gets none until the command is
    // removed.
    facade.RegisterCommand<Greet>("Hello");
    facade.SendMessageCommand("Hello", "Ben");
    facade.RemoveMultiCommand({"Hello"});
    EXPECT_FALSE(facade.HasCommand("Hello"));
    // Removing one message leaves the other registered, so "Bye" still arrives, with null for the
    // body that was not given.
    view->RemoveMessage(*view, {"Hello"});
    facade.SendMessageCommand("Hello", "nobody");
    facade.SendMessageCommand("Bye");
    EXPECT_EQ(s_diary, (std::vector<std::string>{"Notification Name: Hello\nBody:Ann\nType:null", "greet Ben",
                                                 "Notification Name: Bye\nBody:null\nType:null"}));
}

TEST_F(FrameworkTest, ManagersStandOnTheGameManagerUnderTheirNames) {
    // Managers are components of the object named GameManager, so adding one throws while that
    // object is absent.
    EXPECT_THROW(facade.AddManager<Cook>("Cook"), std::runtime_error);
    const auto place = Object::Create("GameManager");
    const auto cook = facade.AddManager<Cook>("Cook");
    EXPECT_EQ(facade.AddManager<Cook>("Cook"), cook);
    // The name is taken by another type: the result is empty and no second component is added.
    EXPECT_FALSE(facade.AddManager<Waiter>("Cook"));
    EXPECT_EQ(place->GetComponents<Manager>().size(), 1u);
    EXPECT_EQ(facade.GetManager<Cook>("Cook"), cook);
    facade.RemoveManager("Cook");
    EXPECT_FALSE(facade.GetManager<Cook>("Cook"));
}
