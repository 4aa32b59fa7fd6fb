/*
 * Plays effects inside the interface, from packages written for the test, and checks which effect
 * is there, how it is sorted and when it goes. A controller remembers the name it was last given,
 * so that Play with a flag or PreloadFx can work without one. Loading takes time, so tests call
 * world.Step before they look at the loaded object. The later tests cover particles that belong to
 * a panel, an effect started by a click, and scaling.
 */
#include "client/characters/effects/FxManager.h"
#include "client/core/base/OmbrinGame.h"
#include "client/resources/typed/ResourceTypes.h"
#include "client/ui/framework/events/EventTriggerListener.h"
#include "client/ui/framework/widgets/WidgetTypes.h"
#include "client/ui/framework/widgets/effects/UIFxController.h"
#include "engine/base/Json.h"
#include "engine/object/ObjectContent.h"
#include "engine/particles/ParticleTypes.h"
#include "tests/support/interface/InterfaceFixture.h"
#include "tests/support/resources/PackageWorld.h"

using namespace engine;
using namespace Ombrin;
using Common::FxInstance;

namespace {

class FxControllerTest : public InterfaceTest {
protected:
    // The types are registered and the bundles written before the world starts. Spark and smoke do
    // not play on creation, so playing is up to the controller, and their own sorting order of 3
    // is what is added to the canvas's 100.
    FxControllerTest() {
        AddParticleTypes();
        AddResourceTypes();
        for (const char* const name : {"spark", "smoke"})
            world.WriteObject(Format("prefab/fx/{0}.bundle", name),
                              R"({"type": "engine.ParticleSystem", "fields": {"playsOnCreation": false}},
                                 {"type": "engine.ParticleRenderer", "fields": {"sortingOrder": 3}})");
        world.Write(
            "prefab/fx/torch.bundle",
            {{"torch.object", R"({"name": "torch", "children": [{"name": "flame", "scale": [0.5, 0.5, 0.5]}]})"}});
        world.Start();
        canvas->SetSortingOrder(100);
        Step();
    }
    // The flag is static and would otherwise carry over into the next test.
    ~FxControllerTest() override { OmbrinGame::is_playing = false; }

    // Looks at inactive objects too, so the renderer is found whether or not the effect is on
    // show.
    static Ref<ParticleRenderer> RendererOf(const FxInstance& fx) {
        return fx.GetObject().GetComponentInChildren<ParticleRenderer>(Search::WithInactive);
    }

    PackageWorld world;
    const Ref<UIFxController> effect = Add<UIFxController>("effect", {0, 0, 100, 100});
};

}

TEST_F(FxControllerTest, AnEffectIsDrawnAboveItsCanvas) {
    int told = 0;
    effect->OnLoadCompleteEvent = Delegate<void()>([&] { ++told; });
    effect->SetDepth(5);
    // No name has been given yet, so there is nothing to play.
    EXPECT_FALSE(effect->Play(false));
    EXPECT_TRUE(effect->Play("spark"));
    world.Step(20);
    EXPECT_EQ(told, 1);
    const Ref<FxInstance> first = effect->GetFx();
    ASSERT_TRUE(first && first->isLoaded());
    EXPECT_TRUE(first->GetObject().IsActiveInScene());
    const Ref<ParticleRenderer> renderer = RendererOf(*first);
    // The canvas's 100, the depth of 5 and the renderer's own 3 make 108. A new depth replaces the
    // old one and is not added to it, hence 110 for 7.
    EXPECT_EQ(renderer->SortingOrder(), 108);
    effect->ChangeDepth(7);
    EXPECT_EQ(renderer->SortingOrder(), 110);
    EXPECT_TRUE(effect->Play(false));
    EXPECT_EQ(effect->GetFx(), first);
    effect->Stop();
    EXPECT_FALSE(first);
    // The instance is gone while its renderer lives on, with its own order back, so a later use
    // does not start from a raised one.
    EXPECT_EQ(renderer->SortingOrder(), 3);
    EXPECT_TRUE(effect->Play(true));
    world.Step(20);
    EXPECT_TRUE(effect->GetFx()->isLoaded());
    effect->GetObject().SetActive(false);
    EXPECT_FALSE(effect->GetFx());
}

TEST_F(FxControllerTest, AnotherNameIsAnotherEffect) {
    effect->Play("spark");
    effect->Play("smoke");
    world.Step(20);
    EXPECT_EQ(effect->GetFx()->Key(), "smoke");
    // Smoke was asked for before spark had time to load; the one that was overtaken must not stay
    // behind and count.
    EXPECT_EQ(
        Common::FxManager::GetInstance().GetParticleCount(Common::EFxType::EFx_UI, Common::EFxStateType::EFxState_All),
        1);
    effect->Clear();
    EXPECT_FALSE(effect->Play(true));
}

TEST_F(FxControllerTest, AnEffectThatComesLaterIsSeenTheNextTime) {
    Common::Resource::ResourceProcessor::s_isPartial = true;
    const auto other = Add<UIFxController>("other", {0, 0, 100, 100});
    for (const auto& one : {effect, other}) {
        one->Play("rain");
        // Nothing is packed under this name yet, and Play still leaves an instance, an empty one.
        EXPECT_TRUE(one->GetFx()->empty());
    }
    world.WriteObject("prefab/fx/rain.bundle");
    world.Start();
    effect->Play("rain");
    // With the flag false a loaded effect would be kept. An empty one is not, so this controller
    // finds the new bundle just like the one that names it again.
    other->Play(false);
    world.Step(20);
    EXPECT_TRUE(effect->GetFx()->particleObj());
    EXPECT_TRUE(other->GetFx()->particleObj());
}

TEST_F(FxControllerTest, AnEffectCanBeThereBeforeItPlays) {
    EXPECT_FALSE(effect->PreloadFx());
    // Preloading works from the remembered name, and Play followed by Stop leaves just that.
    effect->Play("spark");
    effect->Stop();
    EXPECT_TRUE(effect->PreloadFx());
    world.Step(20);
    const Ref<FxInstance> fx = effect->GetFx();
    ASSERT_TRUE(fx && fx->GetObject().IsActiveInScene());
    const auto particles = fx->GetObject().GetComponentInChildren<ParticleSystem>();
    // The preloaded object is active but its particles rest. Play then starts this same instance
    // and loads no second one.
    EXPECT_FALSE(particles->IsPlaying());
    EXPECT_TRUE(effect->PreloadFx());
    effect->Play(false);
    EXPECT_EQ(effect->GetFx(), fx);
    EXPECT_TRUE(particles->IsPlaying());
}

TEST_F(FxControllerTest, ParticlesOfThePanelItselfStandAboveItToo) {
    const Ref<UIStaticFxController> sparks = Add<UIStaticFxController>("sparks", {0, 0, 10, 10});
    sparks->AddComponent<ParticleSystem>();
    const auto renderer = sparks->AddComponent<ParticleRenderer>();
    Step();
    EXPECT_EQ(renderer->SortingOrder(), 100);
    const auto adapter = sparks->AddComponent<RivexParticleAdapterResolution>();
    // Set before the next step, which passes the mask on to the renderer.
    adapter->m_Mask = Add<RectMask>("mask", {0, 0, 10, 10});
    Step();
    EXPECT_EQ(renderer->mask, MaskInteraction::VisibleInside);
    EXPECT_EQ(renderer->maskFrom, adapter->m_Mask);
}

TEST_F(FxControllerTest, AClickSparks) {
    AddWidgetTypes();
    const Ref<Object> button = ObjectContent::Read(*Json::Parse(R"({"components": [
        {"type": "engine.RectTransform"}, {"type": "Ombrin.EventTriggerListener"},
        {"type": "Ombrin.UIPlayEffect", "fields": {"mEffectName": "spark", "mController": "Fx"}}],
        "children": [{"name": "Fx", "components": [{"type": "Ombrin.UIFxController"}]}]})"),
                                                   nullptr)
                                   ->Copy(&canvas->GetTransform());
    // The event is raised directly, with no pointer involved. The effect goes to the child that
    // mController names.
    EventTriggerListener::Get(*button).onClick.Raise();
    world.Step(20);
    const Ref<FxInstance> fx = button->GetComponentInChildren<UIFxController>()->GetFx();
    ASSERT_TRUE(fx);
    EXPECT_EQ(fx->Key(), "spark");
}

TEST_F(FxControllerTest, WhereItIsNotLargerAnEffectHasItsOwnSize) {
    AddWidgetTypes();
    const Ref<Object> place = ObjectContent::Read(*Json::Parse(R"({"components": [{"type": "engine.RectTransform"},
        {"type": "Ombrin.UIFxController", "fields": {"m_FxName": "torch", "m_Scale": 3}}]})"),
                                                  nullptr)
                                  ->Copy(&canvas->GetTransform());
    const auto sizeOfFlame = [this](UIFxController& controller) {
        EXPECT_TRUE(controller.Play("torch"));
        world.Step(20);
        const float size = controller.GetFx()->particleObj()->GetTransform().Find("flame")->LocalScale().x;
        controller.Stop();
        return size;
    };
    // The scale of 3 takes the place of the flame's 0.5; multiplied, it would be 1.5. The second
    // controller was given no scale and has to show 0.5, even if the object just used comes back
    // to it.
    EXPECT_EQ(sizeOfFlame(*place->GetComponent<UIFxController>()), 3);
    EXPECT_EQ(sizeOfFlame(*effect), 0.5f);
}
