/*
 * Takes components from the pools, returns them and checks when the same ones are handed out again
 * and in what condition. A returned component waits for the next update before it can be reused.
 * The tests compare references, which read as false once their component is destroyed.
 */
#include <gtest/gtest.h>

#include "client/core/base/ComponentPoolManager.h"
#include "client/core/base/RootUtility.h"

using namespace Ombrin;
using engine::Object;
using engine::Ref;

namespace {

class Spark : public engine::Component {};
class Extra : public engine::Component {};

class ComponentPoolTest : public testing::Test {
protected:
    ~ComponentPoolTest() override { engine::EndServices(); }

    ComponentPoolManager& pools = ComponentPoolManager::GetInstance();
};

}

TEST_F(ComponentPoolTest, AReturnedComponentComesBackAloneAndOnlyAfterTheNextUpdate) {
    const Ref<Spark> first = pools.GetVessor<Spark>();
    EXPECT_EQ(first->GetObject().Name(), "Spark");
    EXPECT_FALSE(first->GetObject().IsActive());
    first->GetObject().SetActive(true);
    first->GetObject().GetTransform().SetPosition({1, 2, 3});
    first->AddComponent<Extra>();

    pools.AddToCache(first);
    // The second return must not queue the component twice; the last two requests of this test
    // prove it.
    pools.AddToCache(first);
    EXPECT_EQ(first->GetObject().Path(), "Pool_Root/Spark_Pool/Spark");
    EXPECT_FALSE(first->GetComponent<Extra>());
    EXPECT_EQ(first->GetTransform().LocalPosition(), engine::Vector3(0));
    // No update has run since the return, so a new component is made.
    EXPECT_NE(pools.GetVessor<Spark>(), first);

    pools.DoUpdate(0);
    EXPECT_EQ(pools.GetVessor<Spark>(), first);
    EXPECT_NE(pools.GetVessor<Spark>(), first);
}

TEST_F(ComponentPoolTest, AFullPoolDestroysWhatComesBack) {
    std::vector<Ref<Spark>> sparks(22);
    for (Ref<Spark>& spark : sparks)
        spark = pools.GetVessor<Spark>();
    // After 21 have come back and been updated the pool is full: the 22nd is destroyed, while the
    // 21st lives on.
    for (std::size_t i = 0; i < 21; ++i)
        pools.AddToCache(sparks[i]);
    pools.DoUpdate(0);
    pools.AddToCache(sparks[21]);
    EXPECT_FALSE(sparks[21]);
    EXPECT_TRUE(sparks[20]);

    // A pooled component may be destroyed from outside. The pool skips it and gives the next in
    // order of return.
    sparks[0]->GetObject().DestroyNow();
    EXPECT_EQ(pools.GetVessor<Spark>(), sparks[1]);

    pools.ClearComponentPool<Spark>();
    EXPECT_FALSE(sparks[2]);
    EXPECT_TRUE(pools.GetVessor<Spark>());
}
