/*
 * Writes down a player's look as a line of text and compares such lines, to show that a state
 * leaves nothing behind when it ends. Arrive brings a fresh player, the function of a State
 * switches something on or off, Look describes his visible bodies, what they are on, their size,
 * his animation state and the shadows in the world, and Leave removes him. The long test first
 * records each state alone and then tries the allowed pairs in each order of beginning and ending.
 * The short one is about entities without a body.
 */
#include "client/characters/actors/CharacterInstance.h"
#include "client/characters/shadows/SimpleShadowMgr.h"
#include "client/characters/states/StateManager.h"
#include "client/entities/kinds/NPCEntity.h"
#include "client/entities/modules/DeathModule.h"
#include "client/entities/modules/LookModule.h"
#include "client/entities/modules/MountModule.h"
#include "engine/render/MeshRenderer.h"
#include "schema/config/creature.pb.h"
#include "schema/config/mount.pb.h"
#include "schema/config/state_machine.pb.h"
#include "tests/support/entities/EntityWorld.h"

namespace Ombrin {

using engine::Ref;

// How somebody looks follows from what holds for him, not from how it came about.
class LookTest : public testing::Test {
protected:
    // Player is the one observed; Driver and Carrier stay in the world throughout, for the states
    // that need somebody else.
    static constexpr std::int32_t Driver = 5, Carrier = 6, Player = 60;

    struct State {
        std::string name;
        // Called with true when the state begins and with false when it ends. Both calls must also
        // work while another state holds.
        std::function<void(PlayerEntity&, bool begins)> change;
    };

    LookTest() {
        m_world.AddSheet<Common::Config::CfgMountSheet>(R"(id: 1 client_info { prefab_name: "wolf" ride_type: 1 })");
        // Each state here but 11 leads back to itself, so a pose lasts until something changes it;
        // 11, the rising, leads on to 5, the standing.
        m_world.AddSheet<Common::Config::ConfFSMInfo>(R"(id: 503010001
            stateList { stateType: 5 animation: "stand" nextStateType: 5 }
            stateList { stateType: 10 animation: "lie" nextStateType: 10 }
            stateList { stateType: 11 animation: "rise" nextStateType: 5 }
            stateList { stateType: 202 animation: "sit" nextStateType: 202 })");
        // The others are put at -20, well away from the observed player at 3.
        m_world.AnnounceDressedUser("pos { x: -20 }");
        m_world.AnnounceWolf(Driver, "pos { x: -20 }")->mountModule().SetRiding(1);
        m_world.AnnounceWolf(Carrier, "pos { x: -20 }");
    }

    PlayerEntity& Arrive() {
        const auto clothes = "role_main_data { occup_type: 1 } fashion_view { show_data { id: 10 } } pos { x: 3 }";
        auto* const player = m_world.Announce<PlayerEntity>(Player, EEntityType::Player, clothes);
        // Everybody starts from the same pose, because the number of the state is part of the text
        // that is compared.
        player->stateManager().animator().SetState(EAniStateType::ZhanLi);
        m_world.Pass(0.3);
        return *player;
    }
    void Leave() {
        m_world.entities().RemoveEntity(Player);
        // Gives the removal time to take effect, since the next player arrives under the same id.
        m_world.Pass(0.1);
    }

    // What a player sees of him.
    std::string Look(const PlayerEntity& player) {
        m_world.Pass(0.3);
        std::string look;
        for (const Ref<Common::CharacterInstance>& body : engine::Object::FindComponents<Common::CharacterInstance>()) {
            // Bodies that cannot be seen are left out. If none remains the whole look is
            // "nothing", without state or shadows, so a hidden player looks the same whatever else
            // holds for him.
            if (body->m_EntityID != Player || !body->actorObj() || !body->actorObj()->IsActiveInScene())
                continue;
            // Climbs from the parent to the nearest object with a character body, such as a mount
            // or a carrier, or to the root if there is none. Its name tells what he is on.
            const engine::Transform* below = body->GetTransform().Parent();
            while (below->Parent() && !below->GetObject().GetComponent<Common::CharacterInstance>())
                below = below->Parent();
            const std::string name = body->GetObject().Name();
            look += engine::Format("{0} on {1} as {2} of size {3:.1f}, ", name, below->GetObject().Name(),
                                   body->actorObj()->Name(), body->actorObj()->GetTransform().WorldScale().x);
        }
        const int state = static_cast<int>(player.stateManager().animator().curStateID());
        return look.empty() ? "nothing" : engine::Format("{0}in state {1}, shadows {2}", look, state, Shadows());
    }
    static std::size_t Shadows() {
        const auto all = SimpleShadowMgr::GetInstance().GetTransform().Find("_ShadowMesh");
        // A shadow takes up four corners in the one shared mesh, so 12 positions are 3 shadows.
        return all->GetObject().GetComponent<engine::MeshRenderer>()->GetMesh()->Positions().size() / 4;
    }

    EntityWorld m_world;
};

TEST_F(LookTest, AShadowNeedsABody) {
    m_world.AddSheet<Common::Config::CfgCreatureArtSheet>(R"(id: 21 prefab_name: "ghost" layer: -1)");
    m_world.AddSheet<Common::Config::CfgCreatureSheet>("id: 3 creature_type: 2 client_info { art_id: 21 }");
    // Lets the entities of the fixture get their shadows first, so that the count does not rise
    // later for their sake.
    m_world.Pass(1);
    const std::size_t before = Shadows();
    m_world.Announce(Player, EEntityType::NPC, "sheet_id: 3");
    m_world.Pass(0.3);
    EXPECT_EQ(Shadows(), before);
    // Nor does a player without one keep anybody from choosing shadows.
    m_world.entities().RemoveEntity(EntityWorld::User);
    // Makes sure of the case that the next call has to bear: announced without clothes, the player
    // has no body.
    ASSERT_FALSE(m_world.AnnounceUser()->entityDisplay().isReady());
    EXPECT_NO_THROW(m_world.entities().SetShowRuntimeShadow(1));
}

TEST_F(LookTest, TwoStatesLeaveNothingBehind) {
    const std::vector<State> states = {
        {"rides", [](PlayerEntity& he, bool on) { he.mountModule().SetRiding(on ? 1 : 0); }},
        {"rides along", [](PlayerEntity& he, bool on) { he.mountModule().RideWith(on ? Driver : 0, "Hand"); }},
        {"is carried",
         [this](PlayerEntity&, bool on) {
             LookModule& carrier = m_world.entities().GetEntity<CharacterEntity>(Carrier)->lookModule();
             on ? carrier.Carry(Player, "Hand", "") : carrier.PutDown();
         }},
        {"is a wolf",
         [](PlayerEntity& he, bool on) { on ? he.Transform2Npc(EntityWorld::Wolf, 0) : he.RevertTransform(); }},
        {"is hidden",
         [](PlayerEntity& he, bool on) { he.Show(on ? EEntityShowState::None : EEntityShowState::ShowFull); }},
        {"is far away", [](PlayerEntity& he, bool on) { he.OnChangeShowState(on); }},
        {"lies dead",
         [](PlayerEntity& he, bool on) {
             // Reviving is only half of the way back; the entity state has to be set to normal as
             // well for the look to be as before.
             on ? he.deathModule().SetDeathState() : he.deathModule().SetReviveState();
             if (!on)
                 he.SetEntityState(EEntityStateType::EEntityState_Normal);
         }},
        {"sits",
         [](PlayerEntity& he, bool on) {
             he.stateManager().animator().ForceState(on ? EAniStateType::DaZuo : EAniStateType::ZhanLi);
         }},
        {"has no shadow", [this](PlayerEntity&, bool on) { m_world.entities().ChangeAllShadowShowState(!on); }},
    };
    // Leaves out pairs that contend for the same thing: the first three each settle where he sits,
    // and sitting and lying dead both settle the pose. A count above 1 means that both names are
    // in the group.
    const auto together = [](const State& a, const State& b) {
        const auto isAnyOf = [&](std::initializer_list<std::string_view> names) {
            return std::ranges::count(names, a.name) + std::ranges::count(names, b.name) > 1;
        };
        return !isAnyOf({"rides", "rides along", "is carried"}) && !isAnyOf({"sits", "lies dead"});
    };
    // Holds the look by the name of the state. The entry without a name is the look with no state
    // at all, taken afresh from each new player in the first loop.
    std::map<std::string, std::string> alone;
    for (const State& state : states) {
        PlayerEntity& he = Arrive();
        alone[""] = Look(he);
        state.change(he, true);
        alone[state.name] = Look(he);
        state.change(he, false);
        EXPECT_EQ(Look(he), alone[""]) << state.name;
        Leave();
    }
    for (const State& first : states) {
        // The pairs are ordered, so each two states begin in both orders: 9 * 8 = 72, less 6 and 2
        // that are left out, makes 64, and each of them runs twice.
        for (const State& second : states) {
            if (&first == &second || !together(first, second))
                continue;
            // In order, the state that began first also ends first; otherwise the later one does.
            // If he rides, turns into a wolf and then gets off, he must look like somebody who
            // only turned into a wolf.
            for (const bool inOrder : {true, false}) {
                const State& ends = inOrder ? first : second;
                const State& stays = inOrder ? second : first;
                PlayerEntity& he = Arrive();
                first.change(he, true);
                m_world.Pass(0.1);
                second.change(he, true);
                m_world.Pass(0.1);
                ends.change(he, false);
                EXPECT_EQ(Look(he), alone[stays.name])
                    << first.name << ", then " << second.name << "; no longer " << ends.name;
                // Also ends what is not bound to the player, such as shadows switched off for the
                // whole world, which would otherwise outlast Leave and spoil the next round.
                stays.change(he, false);
                EXPECT_EQ(Look(he), alone[""]) << first.name << ", then " << second.name;
                Leave();
            }
        }
    }
}

}
