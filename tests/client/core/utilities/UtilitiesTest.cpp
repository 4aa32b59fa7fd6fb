/*
 * Checks the helpers for searching and emptying object trees, for layer numbers and for small
 * conversions of texts and lists. The tree test builds its objects step by step, since the order
 * of children decides which of two equal names is found.
 */
#include <gtest/gtest.h>

#include "client/core/utilities/CommonUtilities.h"
#include "client/core/utilities/LayerUtils.h"
#include "client/core/utilities/ObjectCommonUtils.h"
#include "engine/base/Service.h"
#include "engine/frame/Frame.h"

using namespace Ombrin;
using engine::Object;
using engine::Ref;

namespace {

class UtilitiesTest : public testing::Test {
protected:
    ~UtilitiesTest() override { engine::EndServices(); }
};

}

TEST_F(UtilitiesTest, ChildrenAreFoundBeforeWhatIsDeeper) {
    const auto add = [](const char* name, const Ref<Object>& parent) {
        return Object::Create(name, &parent->GetTransform());
    };
    const Ref<Object> root = Object::Create("root");
    const Ref<Object> a = add("a", root);
    const Ref<Object> below = add("x", a);
    const Ref<Object> b = add("b", root);
    const Ref<Object> deep = add("y", add("c", a));
    add("y", b);
    // Two objects are called "y". The one below a and c is deeper but wins, because the whole
    // branch of a is searched before that of b.
    EXPECT_EQ(ObjectCommonUtils::GetChild(root, "y"), deep);
    EXPECT_EQ(ObjectCommonUtils::GetChild(root, "x"), below);
    const Ref<Object> direct = add("x", root);
    // The direct child wins although it was added last: an object's own children are compared
    // before any branch is entered.
    EXPECT_EQ(ObjectCommonUtils::GetChild(root, "x"), direct);
    EXPECT_EQ(ObjectCommonUtils::GetChild(root, "a/x"), below);
    EXPECT_FALSE(ObjectCommonUtils::GetChild(root, "b/x"));
    EXPECT_EQ(ObjectCommonUtils::GetChild(root, ""), root);
    // The last argument lets the search match the starting object itself.
    EXPECT_EQ(ObjectCommonUtils::GetChild(root, "root", true), root);
    EXPECT_FALSE(ObjectCommonUtils::GetChild({}, "x"));

    EXPECT_TRUE(ObjectCommonUtils::IsChild(deep->GetTransform(), root->GetTransform()));
    EXPECT_FALSE(ObjectCommonUtils::IsChild(root->GetTransform(), root->GetTransform()));

    ObjectCommonUtils::DestoryChildren(root);
    EXPECT_EQ(root->GetTransform().ChildCount(), 0);
    // The children are detached at once but live until the next frame, so references to them stay
    // valid for the rest of this one.
    EXPECT_TRUE(deep);
    engine::Frame::Step(0.1);
    EXPECT_FALSE(deep);
}

TEST_F(UtilitiesTest, LayersReadAsTheirNumbers) {
    EXPECT_EQ(LayerUtils::TerrainLayer, 13);
    EXPECT_EQ(LayerUtils::DialogLayer, -1);
    EXPECT_EQ(LayerUtils::AreaWalkable, 0);
    EXPECT_EQ(LayerUtils::AreaFly, -1);
}

TEST_F(UtilitiesTest, TextsAndLists) {
    // One byte below a megabyte already reads as 1024KB: the number is rounded, while the unit
    // depends on the exact size.
    const std::pair<std::uint32_t, const char*> sizes[] = {
        {1023, "1023B"}, {1024, "1KB"}, {3072, "3KB"}, {1048575, "1024KB"}, {1048576, "1MB"}};
    for (const auto& [size, text] : sizes)
        EXPECT_EQ(CommonUtilities::SizeConvert2Str(size), text);
    // Parts that are no number or exceed 32 bits become 0, so the others keep their positions.
    EXPECT_EQ(CommonUtilities::Convert2Int("1:x:3:5000000000"), (std::vector<std::int32_t>{1, 0, 3, 0}));

    std::vector<std::string> names{"a"};
    // Values already in the target are skipped, including the second "b", which the copy itself
    // has just added.
    CommonUtilities::CopyFrom(names, std::vector<std::string>{"a", "b", "b"});
    EXPECT_EQ(names, (std::vector<std::string>{"a", "b"}));
}
