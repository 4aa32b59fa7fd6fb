/*
 * Checks the object pool of the arena: lending and taking back, filling in advance, returns after
 * a time, and what becomes of objects that are foreign to the pool or get destroyed. Each test has
 * its own arena and one small template, and Count gives the size of that template's pool, with
 * lent and waiting objects together.
 */
#include "engine/frame/Clock.h"
#include "tests/support/arena/ArenaWorld.h"

using namespace Vortak;
using engine::Object;
using engine::Ref;

namespace {

class PoolTest : public testing::Test {
protected:
    int Count() const { return ObjectPoolManager::GetTotalObjectCount(ObjectPoolManager::GetPoolID(spark)); }
    Ref<Object> Spawn(float seconds = -1, engine::Transform* parent = nullptr) const {
        return ObjectPoolManager::Spawn(spark, {1, 2, 3}, engine::NoRotation, seconds, parent);
    }

    // Declared before the template, so the arena is there when the template is made and goes only
    // after it.
    ArenaWorld world;
    ObjectPoolManager::Template spark = ArenaWorld::Template(R"({"name": "spark"})");
};

}

TEST_F(PoolTest, LendsWhatWasGivenBack) {
    EXPECT_EQ(ObjectPoolManager::GetPoolID(spark), -1);
    const Ref<Object> first = Spawn();
    // The first spawn of an unknown template makes two objects, one that is lent and one that
    // waits.
    EXPECT_EQ(Count(), 2);
    EXPECT_TRUE(first->IsActive());
    EXPECT_EQ(first->GetTransform().Position(), engine::Vector3(1, 2, 3));
    EXPECT_EQ(ObjectPoolManager::TemplateOf(*first), spark);
    ObjectPoolManager::Unspawn(first);
    // Giving back twice must count once, or the pool would hold the object twice and could lend it
    // to two users.
    ObjectPoolManager::Unspawn(first);
    EXPECT_FALSE(first->IsActive());
    const Ref<Object> second = Spawn(), third = Spawn();
    EXPECT_NE(second, third);
    // The object that has waited longer goes out first, so the one just given back comes second.
    EXPECT_EQ(third, first);
    EXPECT_EQ(Count(), 2);
}

TEST_F(PoolTest, MakesAsManyAsWereAskedForOrNone) {
    // A number that is too large is refused as a whole: nothing is made here, and below the pool
    // stays at 10.
    ObjectPoolManager::New(spark, 1500);
    EXPECT_EQ(Count(), 0);
    EXPECT_EQ(ObjectPoolManager::New(spark, 3), 0);
    EXPECT_EQ(Count(), 3);
    // The number is a size to reach and not an addition, so 7 objects join the 3.
    ObjectPoolManager::New(spark, 10);
    EXPECT_EQ(Count(), 10);
    ObjectPoolManager::New(spark, 1500);
    EXPECT_EQ(Count(), 10);
}

TEST_F(PoolTest, TimeTakesBackOnlyWhatItWasSetFor) {
    const Ref<Object> lent = Spawn(2);
    // With time standing still, these three seconds do not count against the two of the loan.
    engine::Clock::SetTimeScale(0);
    world.Pass(3);
    EXPECT_TRUE(lent->IsActive());
    engine::Clock::SetTimeScale(1);
    world.Pass(1);
    // Given back by hand while one of its two seconds is left. The same object is then lent again
    // without a limit, and the old time must not take it from its new user.
    ObjectPoolManager::Unspawn(lent);
    // Takes the object that has waited longer, so that the next spawn gets the one just given
    // back.
    Spawn();
    const Ref<Object> again = Spawn();
    ASSERT_EQ(again, lent);
    world.Pass(2);
    EXPECT_TRUE(again->IsActive()) << "it has another user now";
    ObjectPoolManager::Unspawn(again, 0.5f);
    world.Pass(0.6);
    EXPECT_FALSE(again->IsActive());
}

TEST_F(PoolTest, WhatBelongsToNobodyIsDestroyed) {
    const Ref<Object> stray = Object::Create("stray"), patient = Object::Create("patient");
    ObjectPoolManager::Unspawn(stray);
    ObjectPoolManager::Unspawn(patient, 1);
    const Ref<Object> wearer = Object::Create("wearer");
    const Ref<Object> worn = Spawn(-1, &wearer->GetTransform()), lost = Spawn(-1, &wearer->GetTransform());
    ObjectPoolManager::UnspawnBelow(wearer->GetTransform());
    EXPECT_EQ(wearer->GetTransform().ChildCount(), 0);
    // Destroyed from outside after its return, it leaves the pool's count, which falls from 2 to
    // 1.
    lost->Destroy();
    world.Pass(0.04);
    EXPECT_FALSE(stray);
    EXPECT_TRUE(patient);
    world.Pass(1);
    EXPECT_FALSE(patient);
    EXPECT_TRUE(worn);
    EXPECT_EQ(Count(), 1);
}

TEST_F(PoolTest, NothingOutlivesTheArena) {
    const Ref<Object> lent = Spawn(1);
    world.manager->GetObject().Destroy();
    world.Pass(0.04);
    EXPECT_FALSE(lent);
    // Giving back an object that is gone does nothing, and above all it does not bring a new pool
    // manager to life.
    ObjectPoolManager::Unspawn(lent);
    EXPECT_FALSE(Object::Find("ObjectPoolManager"));
}
