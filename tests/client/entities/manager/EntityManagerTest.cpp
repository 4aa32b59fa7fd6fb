/*
 * Checks how the entity manager keeps its list: who is added, in what order they are visited, what
 * an id refers to, and who survives each kind of removal. The fixture records client events as
 * text next to the list itself, so a test can compare what happened with what was announced.
 * Further tests cover objects reused from the pool, slow motion at a death and the drawing of
 * crowds in one batch. Events may wait in a queue, which is why they are read through a helper
 * that delivers them first.
 */
#include "client/entities/manager/EntityManager.h"

#include "client/characters/actors/ActorInstance.h"
#include "client/entities/kinds/NPCEntity.h"
#include "client/entities/kinds/PetEntity.h"
#include "client/entities/manager/ClientEntity.h"
#include "client/entities/manager/EntityBatches.h"
#include "client/entities/manager/EntityPoolManager.h"
#include "client/entities/modules/DeathModule.h"
#include "engine/frame/Clock.h"
#include "engine/graphics/RecordingBackend.h"
#include "engine/render/Camera.h"
#include "schema/config/creature.pb.h"
#include "schema/config/npc_behaviour.pb.h"
#include "tests/support/entities/EntityWorld.h"

namespace Ombrin {

using testing::ElementsAre;
using testing::IsEmpty;

class EntityManagerTest : public testing::Test {
protected:
    // In the tests below 1401 comes with an entity that is added and 1402 with one that is
    // removed. 1403 and 1405 are recorded as well, so an unexpected one would break the exact
    // lists.
    EntityManagerTest() {
        for (const std::int32_t event : {1401, 1402, 1403, 1405})
            Common::ClientEvent::ClientEventManager::GetInstance().RegisterEvent(
                event, engine::Delegate<void(const Common::ClientEvent::ClientEvent&)>([this](const auto& told) {
                    m_events.push_back(engine::Format("{0}: {1}", told.eventID(), told.template GetParameter<int>(0)));
                }));
    }
    // Update delivers what is still queued before the record is handed over. The exchange leaves
    // the record empty, so each call reports what came since the one before.
    std::vector<std::string> Events() {
        Common::ClientEvent::ClientEventManager::GetInstance().Update(0);
        return std::exchange(m_events, {});
    }
    // Keeps the order in which ForEach visits, which several tests rely on.
    std::vector<std::int32_t> Listed() {
        std::vector<std::int32_t> ids;
        m_world.entities().ForEach([&](const BaseEntity& entity) { ids.push_back(entity.entityID()); });
        return ids;
    }

    // Has to stay above m_entities, whose initialiser already uses it.
    EntityWorld m_world;
    EntityManager& m_entities = m_world.entities();
    std::vector<std::string> m_events;
};

TEST_F(EntityManagerTest, OnlyCompanionsAreSeenAtAnyDistance) {
    using namespace Common::Config;
    m_world.SetConfig<CfgNPCBehaviourConfig>(
        "npc_behaviour_config", R"(npc_info { npc_sheet_id: 5 map_id_list: "1,2" } npc_info { npc_sheet_id: 6 })");
    // The three sheets alike ask to be shown always. 5 has a list of maps that includes scene 1, 6
    // has an entry without maps, and 7 has no entry, so 5 alone qualifies.
    for (const std::int32_t id : {5, 6, 7}) {
        m_world.AddSheet<CfgCreatureSheet>(engine::Format("id: {0} client_info {{ always_show: 1 }}", id));
        EXPECT_EQ(ClientEntity(1, id, /*sceneId=*/1, {}, 0).alwaysVisible, id == 5) << id;
    }
}

TEST_F(EntityManagerTest, AnAnnouncedWolfIsListedAndStandsInTheSceneUntilItGoes) {
    // The Ref does not keep the wolf alive: it turns false once the entity is removed, as checked
    // below.
    const engine::Ref<NPCEntity> wolf = m_world.AnnounceWolf(5, "pos { x: 3 y: 0 z: 4 } angle: 0");
    ASSERT_TRUE(wolf);
    EXPECT_EQ(m_entities.GetEntity(5), wolf.Get());
    EXPECT_THAT(Events(), ElementsAre("1401: 5"));
    // Gives the body time to be built before it is examined.
    m_world.Pass(2);
    const engine::Ref<Common::ActorInstance> body = wolf->entityDisplay().ActorInstance();
    ASSERT_TRUE(body);
    EXPECT_TRUE(body->actorObj());
    EXPECT_EQ(body->GetTransform().Position(), engine::Vector3(3, 0, 4));
    // Angle 0 looks along x, not along z.
    EXPECT_NEAR(body->GetTransform().Forward().x, 1, 1e-4);

    m_entities.RemoveEntity(5);
    EXPECT_FALSE(wolf);
    EXPECT_FALSE(m_entities.GetEntity(5));
    // The entity is gone as soon as RemoveEntity returns; its body is checked after another step.
    m_world.Pass(0.1);
    EXPECT_FALSE(body);
    EXPECT_THAT(Events(), ElementsAre("1402: 5"));
}

TEST_F(EntityManagerTest, ThePlayerComesFirst) {
    m_world.AnnounceWolf(5);
    m_world.AnnounceUser();
    m_world.AnnounceWolf(6);
    EXPECT_THAT(Listed(), ElementsAre(EntityWorld::User, 5, 6));
    m_entities.RemoveEntity(EntityWorld::User);
    // Without a player the id reads 0, and the others keep their order.
    EXPECT_EQ(m_entities.userEntityID(), 0);
    EXPECT_THAT(Listed(), ElementsAre(5, 6));

    // After a login whoever comes first takes the place for as long as nobody claims it.
    m_entities.RemoveAllEntity();
    m_world.AnnounceWolf(5);
    m_world.AnnounceWolf(6);
    m_world.AnnounceUser();
    // Wolf 5 held the first place until the user claimed it, and then went to the end, behind 6.
    EXPECT_THAT(Listed(), ElementsAre(EntityWorld::User, 6, 5));
}

TEST_F(EntityManagerTest, AnIdNamesTheOneThatHasItNow) {
    const BaseEntity* const wolf = m_world.AnnounceWolf(5);
    // Announcing an id again with the same kind yields the existing object instead of a second
    // one.
    EXPECT_EQ(m_world.AnnounceWolf(5), wolf);
    const BaseEntity* const user = m_world.AnnounceUser();
    // A wolf with the user's id hides him from GetEntity, but userEntity still leads to him.
    const BaseEntity* const shadow = m_world.AnnounceWolf(EntityWorld::User);
    EXPECT_EQ(m_entities.userEntity(), user);
    EXPECT_EQ(m_entities.GetEntity(EntityWorld::User), shadow);
    // This takes away the wolf, the one that has the id now, and the lookup finds the user again.
    m_entities.RemoveEntity(EntityWorld::User);
    EXPECT_EQ(m_entities.GetEntity(EntityWorld::User), user);
}

TEST_F(EntityManagerTest, WhoCantBeBuiltLeavesNothingBehind) {
    // It carries an id but no position or role data, so building the player fails. The list, the
    // player count and the events must then look as if nobody had been added.
    PBProto::PBEntityData nowhere;
    nowhere.set_entity_id(5);
    EXPECT_FALSE(m_entities.AddEntity(5, EEntityType::Player, nowhere));
    EXPECT_THAT(Listed(), IsEmpty());
    EXPECT_EQ(m_entities.shown().allPlayers, 0);
    EXPECT_THAT(Events(), IsEmpty());
}

TEST_F(EntityManagerTest, APetBelongsToItsPlayer) {
    // The second pet counts as the user's own, so 7 has to agree with the role id that
    // AnnounceUser gives him.
    const std::string pet = "pet_main_data { owner_role_id: 7 }";
    EXPECT_TRUE(m_world.Announce(8, EEntityType::Pet, pet)->IsPet());
    m_world.AnnounceUser();
    EXPECT_TRUE(m_world.Announce(9, EEntityType::Pet, pet)->IsUserPet());
}

TEST_F(EntityManagerTest, ASceneChangeLeavesThePlayer) {
    m_world.AnnounceUser();
    m_world.AnnounceWolf(5);
    m_world.Announce(6, EEntityType::Player, "role_main_data { role_id: 8 }");
    // The user himself is not counted here: with him and one other player present the number is 1.
    EXPECT_EQ(m_entities.shown().allPlayers, 1);
    Events();
    m_entities.RemoveAllEntityNoUser();
    // The record is taken without Update, so the removals must have been told before the call
    // returned. They come in reverse order of arrival, 6 before 5.
    EXPECT_THAT(std::exchange(m_events, {}), ElementsAre("1402: 6", "1402: 5"));
    EXPECT_THAT(Listed(), ElementsAre(EntityWorld::User));
    EXPECT_EQ(m_entities.shown().allPlayers, 0);
    EXPECT_EQ(m_entities.shown().realPlayers, 0);
}

TEST_F(EntityManagerTest, ACopyOnAStageStaysUntilItsPanelLetsItGo) {
    const engine::Ref<BaseEntity> copy =
        m_world.AnnounceDressedUser()->CloneFakeEntity(EEntityType::MiniGame_Player, 0, 0);
    ASSERT_TRUE(copy);
    m_entities.RemoveAllEntityNoUser();
    m_entities.RemoveAllEntity();
    ASSERT_TRUE(copy) << "the connection was lost, and is back";
    m_world.AnnounceUser();
    // The copy was there before this user, yet he still takes the first place.
    EXPECT_THAT(Listed(), ElementsAre(EntityWorld::User, copy->entityID()));
    m_entities.RemoveEntity(copy->entityID());
    EXPECT_FALSE(copy);
}

TEST_F(EntityManagerTest, ErrandsAreForThePlayerWhoIsThere) {
    EntityPoolManager::s_UsePool = true;
    // The third one is the first again, who had to wait a moment.
    for (int visit = 1; visit <= 3; ++visit) {
        const UserEntity* const user = m_world.AnnounceUser();
        // With pooling a player object can return for a later visit, so the global controller has
        // to be looked up anew and must belong to the present user.
        EXPECT_EQ(AIControllerManager::UserController(), user->aiController()) << visit;
        m_world.Pass(0.1);
        m_entities.RemoveAllEntity();
    }
}

TEST_F(EntityManagerTest, TheLastBreathOfSomeIsSeenSlowly) {
    m_world.AddSheet<Common::Config::CfgCreatureSheet>("id: 3 client_info { art_id: 20 death_slow_time: 300 }");
    auto* const boss = m_world.Announce<NPCEntity>(5, EEntityType::NPC, "sheet_id: 3");
    m_world.Pass(0.5);
    boss->deathModule().SetDeathState();
    EXPECT_LT(engine::Clock::TimeScale(), 1);
    // Ten frames of 0.05 make 0.5, which outlasts the slow time of 300 milliseconds.
    for (int i = 0; i < 10; ++i)
        m_world.Frame(0.05);
    EXPECT_EQ(engine::Clock::TimeScale(), 1);
}

TEST_F(EntityManagerTest, WhoDiesMayBeRemovedByWhoHearsOfIt) {
    // With the pool on, a removed object could be handed out again at once, which is the case the
    // listener probes.
    EntityPoolManager::s_UsePool = true;
    m_world.AnnounceUser();
    m_world.AnnounceWolf(5);
    CharacterEntity* const second = m_world.AnnounceWolf(6);
    m_world.AnnounceWolf(7);
    m_world.Pass(0.1);
    // Runs while the death of 6 is being told. It removes the dying wolf and a neighbour and adds
    // another, so the list changes under whoever is walking through it.
    const auto remove = [&](const Common::ClientEvent::ClientEvent&) {
        m_entities.RemoveEntity(5);
        m_entities.RemoveEntity(6);
        // The object is still busy with its step.
        EXPECT_NE(m_world.AnnounceWolf(8), second);
    };
    using Common::ClientEvent::EventDelegate;
    Common::ClientEvent::ClientEventManager::GetInstance().RegisterEvent(2005, EventDelegate(remove));
    second->SetEntityState(EEntityStateType::EEntityState_Death);
    m_world.Pass(0.1);
    EXPECT_THAT(Listed(), ElementsAre(EntityWorld::User, 7, 8));
    // Reading through the old pointer relies on the pool keeping the object. Its death must have
    // been wiped before anyone gets it again.
    EXPECT_FALSE(second->IsDead());
    EXPECT_EQ(m_world.AnnounceWolf(9)->entityID(), 9);
}

TEST_F(EntityManagerTest, ACrowdOfOneSheetIsDrawnAtOnce) {
    // Supplies a baked figure for the wolf's sheet and none for others. The mesh is a single
    // triangle with its corners in one point, which is enough because the test looks at recorded
    // draws, not at pixels.
    struct Pack : BakedFigures {
        Pack() {
            const engine::Vector3 corners[3] = {};
            const std::uint32_t triangle[] = {0, 1, 2};
            figure->m_BakedMesh = engine::MakeAsset<engine::Mesh>();
            figure->m_BakedMesh->SetPositions(corners);
            figure->m_BakedMesh->SetIndices(0, triangle);
            figure->m_BakeMat = engine::MakeAsset<engine::Material>(engine::Shader::Find("Scene/Crowd"));
        }
        engine::Ref<Rendering::Optimize::GPUAnimationData> Find(std::int32_t sheet) override {
            return sheet == EntityWorld::Wolf ? figure : nullptr;
        }
        // Declared below the constructor but initialised before its body runs, so the body can
        // already fill it in.
        const engine::Ref<Rendering::Optimize::GPUAnimationData> figure =
            engine::MakeAsset<Rendering::Optimize::GPUAnimationData>();
    };
    BakedFigures::Install(std::make_unique<Pack>());
    const engine::RecordingBackend& drawn = engine::RecordingBackend::Use();
    engine::Object::Create("Camera")->AddComponent<engine::Camera>();
    // Wolf 6 stays out of the batch, which leaves two places in the crowd, those of 5 and 7.
    for (const std::int32_t id : {5, 6, 7})
        m_world.AnnounceWolf(id, engine::Format("pos { x: {0} y: 0 z: 9 } angle: 0", id))->SetUseBatch(id != 6);
    m_world.Pass(2);
    m_entities.RenderBatchEntity();
    m_world.Pass(0.05);
    const auto crowd = std::find_if(drawn.Draws().begin(), drawn.Draws().end(),
                                    [](const auto& each) { return each.shader == "Scene/Crowd"; });
    ASSERT_NE(crowd, drawn.Draws().end());
    ASSERT_EQ(crowd->places.size(), 2u);
    // Column 3 of the matrix holds the translation. The second place belongs to wolf 7, which was
    // announced at x 7 and z 9.
    EXPECT_EQ(engine::Vector3(crowd->places[1][3]), engine::Vector3(7, 0, 9));
}

}
