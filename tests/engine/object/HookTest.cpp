/*
 * Tries out what a component may do to the scene from inside its own hooks. A table of acts is run
 * in each of eight hooks on two objects of a small tree, 320 cases in all. Each case builds the
 * tree from content, drives it through frames, switching and destruction, and then ends the
 * services, so that the next case starts from an empty world. The act and the moment for it are
 * static members of Actor, set before the tree exists. A second test covers objects that create
 * new ones while they are being destroyed.
 */
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/object/ObjectContent.h"
#include "engine/object/ObjectWorld.h"

using namespace engine;

namespace {

using Act = std::function<void(Component&)>;

// Does in one of its hooks, once, what the test wants.
class Actor : public Component {
public:
    // Object name and hook, as in "middle late". Both members are static because the actors come
    // from content and copies, and the first one to match takes the act.
    static inline std::string s_when;
    static inline Act s_act;

    void Created() override { Reach("created"); }
    void Enabled() override { Reach("enabled"); }
    void Started() override { Reach("started"); }
    void FixedStep() override { Reach("fixed"); }
    void EachFrame() override { Reach("frame"); }
    void LateInFrame() override { Reach("late"); }
    void Disabled() override { Reach("disabled"); }
    void Destroyed() override { Reach("destroyed"); }

private:
    // The act is taken out before it runs. It may trigger further hooks, or destroy this
    // component, and must neither run twice nor vanish while it is running.
    void Reach(std::string_view hook) {
        if (s_act && s_when == GetObject().Name() + " " + std::string(hook))
            std::exchange(s_act, nullptr)(*this);
    }
};

// Waits for the next frame, so the task is still under way when StopTasks follows directly.
Task Idle() {
    co_await NextFrame();
}

Object& RootOf(const Component& component) {
    return component.GetTransform().Root().GetObject();
}

// The middle object has siblings on both sides, two components and a child, so that an act can
// disturb what was visited before it, what comes after it and what lies below. Type names carry
// the unnamed namespace, since that is how the class is registered.
constexpr std::string_view Tree =
    R"({"name": "root", "components": [{"type": "(anonymous namespace).Actor"}], "children": [
    {"name": "first", "components": [{"type": "(anonymous namespace).Actor"}]},
    {"name": "middle", "components": [{"type": "(anonymous namespace).Actor"}, {"type": "(anonymous namespace).Actor"}],
     "children": [{"name": "leaf", "components": [{"type": "(anonymous namespace).Actor"}]}]},
    {"name": "last", "components": [{"type": "(anonymous namespace).Actor"}]}]})";

}

// The sanitizers look on.
TEST(Hooks, AnyOfThemMayDoAnything) {
    const std::pair<const char*, Act> acts[] = {
        {"end itself", [](Component& self) { self.DestroyNow(); }},
        {"end its object", [](Component& self) { self.GetObject().DestroyNow(); }},
        {"end its object with the frame", [](Component& self) { self.GetObject().Destroy(); }},
        {"end the tree", [](Component& self) { RootOf(self).DestroyNow(); }},
        {"end the scene", [](Component&) { ObjectWorld::ClearScene(); }},
        {"end who came before", [](Component&) { Object::Find("root/first")->DestroyNow(); }},
        {"end who comes next", [](Component&) { Object::Find("root/last")->DestroyNow(); }},
        {"switch itself", [](Component& self) { self.SetEnabled(false), self.SetEnabled(true); }},
        {"switch its object off", [](Component& self) { self.GetObject().SetActive(false); }},
        {"switch the tree", [](Component& self) { RootOf(self).SetActive(false), RootOf(self).SetActive(true); }},
        {"add a component", [](Component& self) { self.AddComponent<Actor>(); }},
        {"add a child", [](Component& self) { Object::Create("new", &self.GetTransform())->AddComponent<Actor>(); }},
        {"make something brief",
         [](Component&) {
             // Lives and ends within a single hook, without ever seeing a frame.
             const Ref<Object> brief = Object::Create("brief");
             brief->AddComponent<Actor>();
             brief->DestroyNow();
         }},
        {"copy the tree", [](Component& self) { RootOf(self).Copy(); }},
        {"leave the tree", [](Component& self) { self.GetTransform().SetParent(nullptr); }},
        {"take the tree apart", [](Component& self) { RootOf(self).GetTransform().DetachChildren(); }},
        {"change places", [](Component& self) { self.GetTransform().SetSiblingIndex(0); }},
        {"move", [](Component& self) { self.GetTransform().SetPosition(Up); }},
        {"start and stop tasks", [](Component& self) { self.StartTask(Idle()), self.StopTasks(); }},
        {"fail", [](Component&) { throw std::runtime_error("tripped"); }},
    };
    // These must match the words passed to Reach; with any other word the act would stay unused
    // and fail the check below.
    const char* const hooks[] = {"created", "enabled", "started", "fixed", "frame", "late", "disabled", "destroyed"};
    Types::Add<Actor>();
    const LogCapture log;
    for (const char* const who : {"root", "middle"}) {
        for (const char* const hook : hooks) {
            for (const auto& [name, act] : acts) {
                SCOPED_TRACE(Format("{0} {1}: {2}", who, hook, name));
                Actor::s_when = Format("{0} {1}", who, hook);
                Actor::s_act = act;
                // The copy is inactive so that no hook runs before the name is set. A copy gets a
                // name of its own, and "root created" would otherwise never match.
                const Ref<Object> root = ObjectContent::Read(*Json::Parse(Tree), {})->CopyInactive();
                root->SetName("root");
                root->SetActive(true);
                // Long enough for a fixed step, which the "fixed" cases need.
                Frame::Step(0.02);
                for (const bool isActive : {false, true}) {
                    // The act may have destroyed the tree already, in which case the reference
                    // reads as empty.
                    if (root)
                        root->SetActive(isActive);
                }
                Frame::Step(0.02);
                if (root)
                    root->Destroy();
                Frame::Step(0.02);
                // An act that is still here means that the hook was never reached.
                EXPECT_FALSE(Actor::s_act);
                EXPECT_FALSE(root);
                // Also clears what the acts left behind, such as copies and detached children; the
                // count proves that none of it remains.
                EndServices();
                EXPECT_EQ(ObjectWorld::ObjectCount(), 0u);
            }
        }
    }
}

TEST(Hooks, WhatAlwaysMakesItselfAnewEndsWithTheWorld) {
    // Each end plants a successor, so clearing until nothing is left would never finish.
    struct Weed : Component {
        void Destroyed() override { Object::Create("weed")->AddComponent<Weed>(); }
    };
    // Creates an object while the scene is being cleared; that one must not slip into the next
    // scene.
    struct Heir : Component {
        void Destroyed() override { Object::Create("of the old scene"); }
    };
    Object::Create("heir")->AddComponent<Heir>();
    ObjectWorld::ClearScene();
    EXPECT_TRUE(Object::Roots().empty());
    Object::Create("weed")->AddComponent<Weed>();
    ObjectWorld::ClearScene();
    // Ending the world has to get rid of the weed for good, even though its hook keeps making new
    // ones.
    EndServices();
    EXPECT_EQ(ObjectWorld::ObjectCount(), 0u);
}
