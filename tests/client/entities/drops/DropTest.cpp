/*
 * Follows a dropped item from its fall to the bag of whoever picks it up. The first tests run the
 * flight curves alone, by asking for the place at a given time until none comes back; the others
 * announce real drop entities and let the world move them. They also cover from which distances
 * the client asks for an item, how it settles on the ground and who may take it.
 */
#include "client/core/utilities/LayerUtils.h"
#include "client/entities/drops/DropItemEntity.h"
#include "client/entities/kinds/NPCEntity.h"
#include "schema/config/dropped_item.pb.h"
#include "schema/config/item.pb.h"
#include "tests/support/entities/FightWorld.h"

namespace Ombrin {

using namespace Common::Config;
using engine::Vector3;

TEST(ItemFlightTest, ADropRisesAndComesToItsPlace) {
    const ItemFlights::Drop drop({0, 0, 0}, {4, 0, 0}, -120, 1.5f);
    float highest = 0;
    Vector3 last(0);
    // At gives no place once the flight is over, and that ends the loop. The small step keeps the
    // last place seen close to the true end.
    for (float time = 0; const auto place = drop.At(time); time += 0.001f) {
        highest = std::max(highest, place->y);
        last = *place;
    }
    // The given height is 1.5 and a start at y 0 adds 1, which makes 2.5.
    EXPECT_NEAR(highest, 2.5f, 0.01f) << "one more for a start on the ground";
    EXPECT_LT(engine::Distance(last, {4, 0, 0}), 0.1f);
    EXPECT_FALSE(ItemFlights::Drop({0, 0, 0}, {4, 0, 0}, 0, 1).At(0)) << "nothing falls without gravity";
}

TEST(ItemFlightTest, APickUpFollowsItsPicker) {
    Vector3 item(0), picker(5, 1, 0);
    ItemFlights::Pickup flight(item, picker, 60);
    float time = 0;
    // The picker walks away by 0.05 each 0.02 seconds, which is 2.5 units a second against a
    // flight speed of 60, so the flight must aim at where he is now and not at where he was.
    while (const auto next = flight.Next(item, picker, time += 0.02f)) {
        item = *next;
        picker.z += 0.05f;
        ASSERT_LT(time, 2);
    }
    EXPECT_LT(std::hypot(item.x - picker.x, item.z - picker.z), 1.5f);
    EXPECT_GT(item.y, 1);
    EXPECT_FALSE(ItemFlights::Pickup(item, item, 60).Next(item, item, 0.02f)) << "it is there already";
}

class DropTest : public FightWorld {
protected:
    DropTest() {
        // Lowest and highest drop height are equal, so the height of a fall does not vary between
        // runs.
        world.SetConfig<CfgItemEntityConfig>(
            "item_entity_config",
            "pick_distance_client: 3 pick_auto_distance: 20 pick_wait_time: 0.5 drop_gravity: -120"
            " drop_height_min: 1 drop_height_max: 1 pick_speed: 60 drop_each_num: 3"
            " drop_each_time: 0.2");
        world.AddSheet<CfgItemSheet>(R"(id: 40 item_basics { item_family: 1 } item_client { drop_mesh: "lamp" })");
    }
    // The extra fields land inside item_entity, before its closing brace, so they must be fields
    // of that message.
    DropItemEntity* Drop(std::int32_t id, const std::string& fields = {}) {
        return world.Announce<DropItemEntity>(
            id, EEntityType::DropItem, "item_entity { item_info { tpl_id: 40 } see_by_all: true " + fields + "}");
    }
};

TEST_F(DropTest, WhatTheClientAsksFor) {
    CfgItemEntityConfig config;
    config.set_pick_distance_client(3);
    config.set_pick_auto_distance(20);
    const struct {
        float distance;
        bool fromNear, fromFar;
    } cases[] = {{3, true, true}, {3.1f, false, false}, {19.9f, false, false}, {20, false, true}};
    // Both limits belong to their range: 3 is near enough and 20 is far enough. With true as the
    // last argument an item is wanted up to 3 and again from 20 on, but not between, as 3.1 and
    // 19.9 show.
    for (const auto& [distance, fromNear, fromFar] : cases) {
        EXPECT_EQ(DropItemEntity::IsAskedFor(distance, config, false), fromNear) << distance;
        EXPECT_EQ(DropItemEntity::IsAskedFor(distance, config, true), fromFar) << distance;
    }
}

TEST_F(DropTest, AnItemFliesToWhoPicksItUpAndIntoTheBag) {
    PlayerEntity* const user = world.AnnounceUser("pos { x: 6 y: 0 z: 0 }");
    // The reference turns false when the entity is destroyed, which the test asks about after the
    // flight; a plain pointer could not tell.
    const engine::Ref<DropItemEntity> item = Drop(9);
    ASSERT_TRUE(item);
    world.Pass(0.5);
    item->StartPick(user);
    // Drops what Lua has heard so far, so the call found at the end comes from the flight.
    world.lua().TakeCalls();
    world.Pass(0.1);
    ASSERT_TRUE(item);
    EXPECT_GT(item->position().x, 0);
    world.Pass(1);
    EXPECT_FALSE(item);
    // The bag is told the template id 40, not the entity id 9.
    EXPECT_TRUE(testing::Value(world.lua().TakeCalls(), testing::Contains("CallMethodFromCS.ItemFlyBag(40)")));
}

TEST_F(DropTest, AnItemIsGoneAtOnceWhenNobodyIsSeenPickingItUp) {
    const engine::Ref<DropItemEntity> unseen = Drop(9), abandoned = Drop(10);
    // Without a picker the item goes within the call itself, before any time passes.
    unseen->StartPick(nullptr);
    EXPECT_FALSE(unseen);

    auto* const player = world.Announce<PlayerEntity>(60, EEntityType::Player, "pos { x: 6 y: 0 z: 0 }");
    abandoned->StartPick(player);
    EXPECT_TRUE(abandoned);
    // The picker vanishes while the item is on its way to him. The item notices when time moves on
    // and goes too, without reaching anyone.
    world.entities().RemoveEntity(60);
    world.Pass(0.1);
    EXPECT_FALSE(abandoned);
}

// Who comes later sees it where it fell, also when the ground comes after it.
TEST_F(DropTest, WhatLiesThereAlreadyLiesOnTheGround) {
    const DropItemEntity* const early = Drop(9);
    const auto ground = engine::Object::Create("hill");
    ground->SetLayer(LayerUtils::TerrainLayer);
    // A box 3 high around the origin has its top at 1.5, the height expected of both items.
    ground->AddComponent<engine::BoxCollider>()->SetSize({10, 3, 10});
    world.Pass(0.1);
    // The early item came down before there was a hill and is lifted by this call; the second is
    // dropped in the loop below, when the hill already stands.
    world.entities().RefreshEntityPosition();
    for (const DropItemEntity* const item : {early, static_cast<const DropItemEntity*>(Drop(10))}) {
        EXPECT_NEAR(item->position().y, 1.5f, 0.1f);
        // The figure has to follow the entity, not just the entity's own position.
        EXPECT_NEAR(item->entityDisplay().ActorInstance()->GetTransform().Position().y, 1.5f, 0.1f);
    }
}

TEST_F(DropTest, LootBelongsToWhomItIsGiven) {
    world.AnnounceUser();
    constexpr std::int32_t Own = 7, Other = 8;
    DropItemEntity* const item = Drop(9, engine::Format("loot_right: {0} ", Other));
    EXPECT_FALSE(item->IsUserCanPick());
    item->ChangePicker(Own);
    EXPECT_TRUE(item->IsUserCanPick());
    // A picker of 0 means that the item is free for anybody.
    item->ChangePicker(0);
    EXPECT_TRUE(item->IsUserCanPick());
}

}
