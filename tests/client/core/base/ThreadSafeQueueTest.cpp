/*
 * Checks that the queue gives its items in order, and that when empty Dequeue returns a default
 * value while Peek throws.
 */
#include <gtest/gtest.h>

#include "client/core/base/ThreadSafeQueue.h"

using namespace Ombrin;

TEST(ThreadSafeQueue, GivesInOrderAndDefaultsWhenEmpty) {
    auto queue = ThreadSafeQueue<int>::InitFromArray(std::vector<int>{1, 2});
    queue.Enqueue(3);
    EXPECT_EQ(queue.Peek(), 1);
    EXPECT_EQ(queue.Dequeue(), 1);
    EXPECT_EQ(queue.CopyToArray(), (std::vector<int>{2, 3}));
    queue.Clear();
    EXPECT_EQ(queue.Dequeue(), 0);
    EXPECT_THROW(queue.Peek(), std::out_of_range);
}
