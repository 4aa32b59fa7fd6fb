/*
 * Checks how the managers are made, updated and destroyed, both the plain singletons and those
 * that are components in the scene. The plain ones record their updates in a shared diary, which
 * shows the order of the fan-out.
 */
#include <gtest/gtest.h>

#include "client/core/base/BaseManager.h"
#include "client/core/base/VessorSingleton.h"
#include "engine/base/Log.h"
#include "engine/frame/Frame.h"

using namespace Ombrin;

namespace {

std::vector<std::string> s_diary;

class Inner : public Singleton<Inner> {
public:
    void OnUpdate(float) override { s_diary.push_back("inner"); }
};

class Late : public Singleton<Late> {
public:
    void OnUpdate(float) override { s_diary.push_back("late"); }
};

class Outer : public Singleton<Outer> {
public:
    void OnInit() override {
        // Inner is made while Outer is still in its own set-up, so it comes first in the update
        // order.
        Inner::GetInstance();
        // The instance must already be known during OnInit, or this call would make another one.
        EXPECT_EQ(&Outer::GetInstance(), this);
    }
    void OnUpdate(float) override {
        s_diary.push_back("outer");
        // Late appears in the middle of the fan-out and is still reached in the same pass.
        Late::GetInstance();
        // The error ends up in the log and does not keep the managers after this one from their
        // update.
        throw std::runtime_error("outer broke");
    }
};

class Signpost : public VessorSingleton<Signpost> {
public:
    int inits = 0;
    float seconds = 0;

    void OnInit() override {
        ++inits;
        EXPECT_EQ(&Signpost::GetInstance(), this);
    }
    void OnUpdate(float frameTime) override { seconds += frameTime; }
};

class ManagerTest : public testing::Test {
protected:
    ManagerTest() { s_diary.clear(); }
    ~ManagerTest() override { engine::EndServices(); }
};

}

TEST_F(ManagerTest, FanOutReachesManagersInTheOrderOfTheirMakingAndThoseThatAppear) {
    const engine::LogCapture log;
    Outer::GetInstance();
    BaseManager::UpdateAll(0.1f);
    EXPECT_EQ(s_diary, (std::vector<std::string>{"inner", "outer", "late"}));
    EXPECT_TRUE(log.Contains("outer broke"));
}

TEST_F(ManagerTest, AComponentServiceSurvivesTheSceneAndIsMadeAgainWhenDestroyed) {
    Signpost& first = Signpost::GetInstance();
    EXPECT_EQ(first.GetObject().Path(), "Manager_Root/Signpost");
    EXPECT_TRUE(first.GetObject().IsPersistent());
    EXPECT_EQ(first.inits, 1);
    engine::Frame::Step(0.25);
    EXPECT_EQ(first.seconds, 0.25f);

    // The number is kept beforehand, because first refers to a destroyed component after the next
    // line.
    const auto number = first.InstanceNumber();
    RootUtility::managerRootTrans().GetObject().DestroyNow();
    EXPECT_FALSE(Signpost::Exists());
    EXPECT_NE(Signpost::GetInstance().InstanceNumber(), number);
}
