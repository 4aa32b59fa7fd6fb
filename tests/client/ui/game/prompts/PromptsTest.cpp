/*
 * Checks how prompts follow one another in time: the count of blows, effects in the world, effects
 * on the screen, and the text that names an effect. The fixture registers the types, writes two
 * short effects as packages and then starts the world. Tests ask for something through the prompt
 * manager or a client event, let time pass in small steps, and look at the effects that the effect
 * manager lists or at the calls that reached Lua. The test of the effect text needs none of this.
 */
#include "client/characters/effects/FxManager.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/base/ComponentPoolManager.h"
#include "client/resources/typed/ResourceTypes.h"
#include "client/ui/game/prompts/EffectText.h"
#include "client/ui/game/prompts/ScreenPromptManager.h"
#include "client/ui/game/prompts/UIScreenFxPanel.h"
#include "engine/particles/ParticleTypes.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"
#include "tests/support/entities/EntityWorld.h"

#include <gmock/gmock.h>

namespace Ombrin {

using namespace Common::ClientEvent;
using Common::FxInstance;
using engine::Ref;
using testing::ElementsAre;
using testing::IsEmpty;

// Knows the effects "spark" and "smoke", which last for a second.
class PromptsTest : public testing::Test {
protected:
    // The types are registered and the bundles written before the world starts. Taking the calls
    // at the end drops what starting has sent to Lua, so that a test hears just its own.
    PromptsTest() {
        engine::AddInterfaceTypes();
        engine::AddParticleTypes();
        AddResourceTypes();
        for (const char* const name : {"spark", "smoke"})
            world.WriteObject(engine::Format("prefab/fx/{0}.bundle", name),
                              R"({"type": "engine.ParticleSystem", "fields": {"plan": {"duration": 1, "loops": false}}},
                                 {"type": "engine.ParticleRenderer"})");
        world.Start();
        world.lua().TakeCalls();
    }

    // Keeps the order of the manager's list, which ElementsAre then compares as well.
    static std::vector<std::string> Shown(Common::EFxType type) {
        std::vector<std::string> names;
        for (const Ref<FxInstance>& effect : Common::FxManager::GetInstance().GetFxInstanceList(type))
            names.push_back(effect->Key());
        return names;
    }
    // The prompt manager, the pools and the world are moved on side by side, a tenth of a second
    // each, since effects depend on more than one of them. The sum of tenths is rounded, so a call
    // may take one step more than its seconds suggest. The checks keep clear of the exact moment.
    void Pass(double seconds) {
        for (double passed = 0; passed < seconds; passed += 0.1) {
            ScreenPromptManager::GetInstance().OnUpdate(0.1f);
            ComponentPoolManager::GetInstance().DoUpdate(0.1f);
            world.Pass(0.1, 0.1);
        }
    }

    EntityWorld world;
};

TEST_F(PromptsTest, BlowsInARowAreCountedUntilNoneFollows) {
    ScreenPromptManager& prompts = ScreenPromptManager::GetInstance();
    const auto told = [this](int count) {
        return world.lua().Heard(engine::Format("CallMethodFromCS.PushClientEvent(70, true, 0, {{{0}}})", count));
    };
    prompts.AddAttackCount(1);
    prompts.AddAttackCount(1);
    Pass(0.1);
    // Two blows before the next update reach Lua as one message with the total, not as 1 and then
    // 2.
    EXPECT_TRUE(told(2));
    EXPECT_FALSE(told(1));
    Pass(2);
    prompts.AddAttackCount(1);
    // The third blow comes two seconds after the others and still adds to them. Four seconds after
    // it the count holds, and after five and a half it is gone, so each blow starts the wait anew.
    Pass(4);
    EXPECT_EQ(prompts.GetAttackCount(), 3);
    Pass(1.5);
    EXPECT_EQ(prompts.GetAttackCount(), 0);
    EXPECT_TRUE(told(0));
}

TEST_F(PromptsTest, EffectsInTheWorldWaitForOneAnother) {
    constexpr auto Scene = Common::EFxType::EFx_Scene;
    world.AnnounceWolf(5, "pos { x: 4 y: 0 z: 0 }");
    ScreenPromptManager& prompts = ScreenPromptManager::GetInstance();
    prompts.PlaySceneFx("spark", 5, true);
    // The effect stands one step in front of the wolf: his position plus his forward direction.
    EXPECT_EQ(Common::FxManager::GetInstance().GetFxInstanceList(Scene)[0]->GetTransform().LocalPosition(),
              engine::Vector3(4, 0, 0) + world.entities().GetEntity(5)->forward());
    Pass(0.5);
    // An unknown name and an empty one are put around "smoke" to show that they don't block the
    // queue. Spark is over after about one second, and 2.3 seconds from the start smoke is already
    // there.
    prompts.PlaySceneFx("nothing of the sort", 0, true);
    prompts.PlaySceneFx("smoke", 0, true);
    prompts.PlaySceneFx("", 0, true);
    EXPECT_THAT(Shown(Scene), ElementsAre("spark"));
    Pass(1.8);
    EXPECT_THAT(Shown(Scene), ElementsAre("smoke"));
    Pass(2);
    EXPECT_THAT(Shown(Scene), IsEmpty());
}

TEST_F(PromptsTest, EffectsOnTheScreenWaitForOneAnotherAndGoWithTheirPanel) {
    constexpr auto Screen = Common::EFxType::EFx_UI;
    const Ref<engine::Object> canvas = engine::Object::CreateWith<engine::RectTransform>("Canvas");
    canvas->AddComponent<engine::Canvas>();
    const Ref<engine::Object> panel =
        engine::Object::CreateWith<engine::RectTransform>("ScreenFxPanel", &canvas->GetTransform());
    engine::Object::CreateWith<engine::RectTransform>("ui_effect", &panel->GetTransform());
    panel->AddComponent<UIScreenFxPanel>();
    Pass(0.1);
    // Asked for twice, a permanent effect is shown once, and a single removal takes it away. It
    // also outlasts the one second of its particles. Spark waits all that time and appears as soon
    // as smoke is removed.
    ClientEventManager::Raise(CE_ScreenAddPermanent, {"smoke"});
    ClientEventManager::Raise(CE_ScreenAddPermanent, {"smoke"});
    ClientEventManager::Raise(CE_ScreenUIEffect, {"spark", true});
    Pass(4);
    EXPECT_THAT(Shown(Screen), ElementsAre("smoke"));
    ClientEventManager::Raise(CE_ScreenRemovePermanent, {"smoke"});
    EXPECT_THAT(Shown(Screen), ElementsAre("spark"));
    // The flag is static and outlives the panel, so it has to be set back before the test goes on,
    // or later effects would be kept from the screen too.
    UIScreenFxPanel::s_DisableScreenFx = true;
    ClientEventManager::Raise(CE_ScreenUIEffect, {"smoke", false, true});
    ClientEventManager::Raise(CE_ScreenUIEffect, {"smoke", true, false});
    EXPECT_THAT(Shown(Screen), ElementsAre("spark"));
    UIScreenFxPanel::s_DisableScreenFx = false;
    // One that doesn't exist holds up the next for three seconds.
    Pass(3);
    ClientEventManager::Raise(CE_ScreenUIEffect, {"nothing of the sort", true});
    ClientEventManager::Raise(CE_ScreenUIEffect, {"smoke", true});
    // The missing effect takes three of these 3.5 seconds, which leaves smoke about half a second
    // into its one second.
    Pass(3.5);
    EXPECT_THAT(Shown(Screen), ElementsAre("smoke"));
    panel->SetActive(false);
    Pass(2);
    EXPECT_THAT(Shown(Screen), IsEmpty());
}

TEST(EffectTextTest, WhatIsMissingOrNoNumberIsZero) {
    const struct {
        const char* text;
        EffectText effect;
    } cases[] = {
        {"spark", {"spark", 0, 0}},
        {"spark:304", {"spark", 304, 0}},
        {"spark:0:5", {"spark", 0, 5}},
        {"spark:loud:5", {"spark", 0, 5}},
        {"", {"", 0, 0}},
    };
    // The parts are split at colons and read independently: in "spark:loud:5" the sound becomes 0,
    // yet the depth is still 5.
    for (const auto& [text, effect] : cases) {
        const EffectText parsed = EffectText::Parse(text);
        EXPECT_EQ(std::tie(parsed.name, parsed.sound, parsed.depth), std::tie(effect.name, effect.sound, effect.depth));
    }
}

}
