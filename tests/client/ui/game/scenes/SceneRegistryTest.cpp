/*
 * Checks the bookkeeping of which panels hold which scenes, without loading anything. Adding an
 * entry makes it current, and releasing a panel gives back the names of the scenes that nobody
 * holds any more. Scenes that are merely in use can be taken away to make room, in the order of
 * their last use.
 */
#include "client/ui/game/scenes/SceneRegistry.h"

namespace Ombrin {

using testing::ElementsAre;

namespace {

std::vector<std::string> Names(const std::vector<InterfaceScene>& scenes) {
    std::vector<std::string> names;
    for (const InterfaceScene& scene : scenes)
        names.push_back(scene.name);
    return names;
}

}

TEST(SceneRegistryTest, TheSceneOfThePanelThatWasOpenedLastIsCurrent) {
    SceneRegistry scenes;
    for (const char* const name : {"hall", "garden"})
        scenes.Use(name);
    // The hall is held twice, by "Role" and by "Mounts", so it is given back at the second of the
    // two releases.
    scenes.Add({.scene = "hall", .panel = "Role"});
    scenes.Add({.scene = "garden", .panel = "Pets"});
    scenes.Add({.scene = "hall", .panel = "Mounts"});
    EXPECT_EQ(scenes.Current()->panel, "Mounts");

    EXPECT_THAT(scenes.Release("Mounts"), ElementsAre()) << "another panel holds it, too";
    EXPECT_EQ(scenes.Current()->scene, "garden");
    EXPECT_THAT(scenes.Release("Mounts"), ElementsAre()) << "a second closing changes nothing";
    EXPECT_THAT(scenes.Release("Pets"), ElementsAre("garden"));
    EXPECT_EQ(scenes.Current()->panel, "Role");
    EXPECT_THAT(scenes.Release("Role"), ElementsAre("hall"));
    EXPECT_FALSE(scenes.Current());
}

TEST(SceneRegistryTest, APreviewEndsWithTheNextOneOrWithItsPanel) {
    SceneRegistry scenes;
    scenes.Add({.scene = "own", .panel = "Wardrobe"});
    scenes.Add({.scene = "snow", .panel = "Wardrobe", .isPreview = true});
    EXPECT_THAT(scenes.EndPreview(), ElementsAre("snow"));
    EXPECT_EQ(scenes.Current()->scene, "own");
    scenes.Add({.scene = "lake", .panel = "Wardrobe", .isPreview = true});
    // The panel's own scene and the running preview end together, in the order they were added.
    EXPECT_THAT(scenes.Release("Wardrobe"), ElementsAre("own", "lake"));
}

TEST(SceneRegistryTest, OnlyWhatNobodyHoldsMakesRoomAndTheLongestUnusedFirst) {
    SceneRegistry scenes;
    for (const char* const name : {"a", "b", "c"})
        scenes.Use(name);
    // Using "a" again makes it the newest, so the order of age is now b, c, a.
    scenes.Use("a");
    EXPECT_THAT(Names(scenes.MakeRoom(4)), ElementsAre());
    // Room is made for one more scene: with a limit of 3, two may stay, so the oldest goes.
    EXPECT_THAT(Names(scenes.MakeRoom(3)), ElementsAre("b"));

    scenes.Add({.scene = "c", .panel = "Role"});
    scenes.Add({.scene = "a", .panel = "Pets"});
    EXPECT_THAT(Names(scenes.MakeRoom(2)), ElementsAre()) << "rather one too many";
    scenes.Release("Pets");
    // Names that are passed in are spared although nobody holds them. Without the list "a" goes
    // too, while "c" stays with its panel.
    EXPECT_THAT(Names(scenes.TakeIdle({"a"})), ElementsAre());
    EXPECT_THAT(Names(scenes.TakeIdle()), ElementsAre("a"));
    EXPECT_TRUE(scenes.Find("c"));
}

}
