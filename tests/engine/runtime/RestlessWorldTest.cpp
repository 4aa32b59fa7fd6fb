#include <random>

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Timers.h"
#include "engine/graphics/RecordingBackend.h"
#include "engine/input/Input.h"
#include "engine/object/ObjectWorld.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/runtime/Runtime.h"

using namespace engine;

namespace {

constexpr std::size_t MostObjects = 60;
constexpr int DeepestChange = 3;

constexpr std::string_view TypeNames[] = {
    "Animator",       "AudioListener",  "AudioSource",   "BoxCollider",  "Button",          "Camera",
    "Canvas",         "CanvasGroup",    "CanvasScaler",  "ClipPlayer",   "CapsuleCollider", "CharacterController",
    "Dropdown",       "EventSystem",    "Image",         "InputField",   "CanvasRaycaster", "ContentFitter",
    "Light",          "LineRenderer",   "LodGroup",      "MeshRenderer", "PostProcessing",  "Projector",
    "RawImage",       "RectMask",       "RectTransform", "RigidBody",    "ScrollBar",       "ScrollView",
    "Slider",         "SphereCollider", "Text",          "Toggle",       "TrailRenderer",   "TweenAnimation",
    "VerticalLayout", "VideoPlayer"};

// Changes whatever it finds, at any time: from all hooks, tasks and timers too.
class Chaos {
public:
    explicit Chaos(std::uint32_t seed) : m_chance(seed) {}

    void Change();
    void MayChange() {
        if (m_depth >= DeepestChange || Any(6) != 0)
            return;
        ++m_depth;
        Change();
        --m_depth;
    }
    int Any(int count) { return static_cast<int>(m_chance() % static_cast<std::uint32_t>(count)); }

private:
    void Add(const Ref<Object>& parent);
    void ChangeObject(Object& object, const Ref<Object>& other);
    Ref<Object> AnyObject() {
        std::erase(m_objects, nullptr);
        return m_objects.empty() ? Ref<Object>() : m_objects[static_cast<std::size_t>(Any(int(m_objects.size())))];
    }

    std::mt19937 m_chance;
    std::vector<Ref<Object>> m_objects;
    int m_depth = 0;
};
Chaos* s_chaos = nullptr;

class Troublemaker : public Component {
public:
    void Created() override { s_chaos->MayChange(); }
    void Enabled() override { s_chaos->MayChange(); }
    void Started() override { s_chaos->MayChange(); }
    void FixedStep() override { s_chaos->MayChange(); }
    void EachFrame() override { s_chaos->MayChange(); }
    void LateInFrame() override { s_chaos->MayChange(); }
    void Disabled() override { s_chaos->MayChange(); }
    void Destroyed() override { s_chaos->MayChange(); }
    void TriggerEntered(Collider&) override { s_chaos->MayChange(); }
    void TriggerLeft(Collider&) override { s_chaos->MayChange(); }
    void Ring(float) { s_chaos->MayChange(); }
    void Look(Camera& camera) {
        Screen::SetSize(8 + s_chaos->Any(3), 8);
        EXPECT_EQ(camera.PixelRect().height, 8);
        s_chaos->MayChange();
    }
    void Shown(Camera&, RenderTexture&) { s_chaos->MayChange(); }
    // What runs while cameras draw.
    void WatchDrawing() {
        for (const Ref<Renderer>& renderer : GetObject().GetComponents<Renderer>())
            renderer->aboutToBeDrawn.Add(Bind<&Troublemaker::Look>(this));
        for (const Ref<Camera>& camera : GetObject().GetComponents<Camera>()) {
            camera->beforeDrawing.Add(Bind<&Troublemaker::Look>(this));
            camera->afterDrawing.Add(Bind<&Troublemaker::Shown>(this));
        }
    }
    Task Work() {
        for (int i = 0; i < 5; ++i) {
            s_chaos->MayChange();
            if (s_chaos->Any(2) == 0)
                co_await EndOfFrame();
            else
                co_await Seconds(0.03);
        }
    }
};

void Chaos::Add(const Ref<Object>& parent) {
    Transform* const above = parent && !parent->IsPassedOver() && Any(3) > 0 ? &parent->GetTransform() : nullptr;
    m_objects.push_back(Object::Create("any", above));
    // Its first hook may end it.
    const Ref<Object> added = m_objects.back();
    added->AddComponent<Troublemaker>();
}

void Chaos::Change() {
    const Ref<Object> object = AnyObject(), other = AnyObject();
    if (!object || (m_objects.size() < MostObjects && Any(6) == 0))
        Add(other);
    else
        ChangeObject(*object, other);
}

void Chaos::ChangeObject(Object& object, const Ref<Object>& other) {
    Transform& place = object.GetTransform();
    const auto components = object.GetComponents<Component>();
    const Ref<Component> component =
        components.size() < 2 ? nullptr : components[1 + static_cast<std::size_t>(Any(int(components.size()) - 1))];
    const Ref<Troublemaker> troublemaker = object.GetComponent<Troublemaker>();
    switch (Any(17)) {
    case 0:
        return object.DestroyNow();
    case 1:
        return object.Destroy();
    case 2:
    case 3:
        return object.SetActive(!object.IsActive());
    case 4:
        return place.SetParent(other ? &other->GetTransform() : nullptr);
    case 5:
        return place.DetachChildren();
    case 6:
        if (m_objects.size() < MostObjects)
            m_objects.push_back(object.Copy());
        return;
    case 7:
        return component ? component->DestroyNow() : void();
    case 8:
        return component ? component->SetEnabled(!component->IsEnabled()) : void();
    case 9:
        return troublemaker ? void(troublemaker->StartTask(troublemaker->Work())) : void();
    case 10:
        return troublemaker ? Timers::After(0.03, Bind<&Troublemaker::Ring>(troublemaker.Get())) : void();
    case 11:
        return place.SetPosition({Any(5), Any(5), Any(5)});
    case 12:
        Input::Feed(MouseMove{{Any(800), Any(600)}});
        return Input::Feed(MouseButton{0, Any(2) == 0});
    case 13:
        return troublemaker ? troublemaker->WatchDrawing() : void();
    default:
        if (!object.IsPassedOver())
            object.AddComponent(*Types::Find(Format("engine.{0}", TypeNames[Any(std::size(TypeNames))])));
    }
}

}

// The sanitizers look on.
TEST(RestlessWorld, StaysWhole) {
    const LogCapture log;
    for (std::uint32_t seed = 0; seed < 30; ++seed) {
        SCOPED_TRACE(seed);
        Chaos chaos(seed);
        s_chaos = &chaos;
        Runtime runtime([] { Types::Add<Troublemaker>(); });
        RecordingBackend::Use().KeepNothing();
        for (int frame = 0; frame < 100; ++frame) {
            for (int change = 0; change < 6; ++change)
                chaos.Change();
            Frame::Step(0.02);
        }
        EXPECT_TRUE(runtime.End());
    }
    // One failure there would keep everybody else from their share of the frame.
    EXPECT_FALSE(log.Contains("frame step"));
}
