/*
 * Moves things in three ways and registers the types of the sample world. Journey is one task that
 * runs from opening packages to arriving in a scene, Spinner turns a little in each frame, and
 * Ferry swings between two places in a task without end. AddSampleTypes also takes in the types
 * from the scenery and the people.
 */
#include "client/sample/Sample.h"

#include "client/sample/People.h"
#include "client/sample/Scenery.h"
#include "engine/assets/PackageManifest.h"
#include "engine/assets/PackageStore.h"
#include "engine/files/Folders.h"
#include "engine/frame/Clock.h"
#include "engine/scenes/Scenes.h"

namespace Ombrin::Sample {

using namespace engine;

// Without the index or its manifest the task ends here, and the first scene stays.
Task Journey::Go() {
    // It has to arrive.
    GetObject().Persist();
    const std::string folder = Folders::Packaged() + "/DataAndroid/";
    const std::string name = "scenes/" + scene + ".bundle";
    const Ref<Package> index = PackageStore::Open(folder + "DataAndroid");
    const Ref<PackageManifest> manifest = index ? index->Load<PackageManifest>("manifest") : Ref<PackageManifest>();
    if (!manifest)
        co_return;
    // A scene for which the manifest gives no needs still gets its own package, which is added
    // last so that its needs are open before it.
    std::vector<std::string> needed = manifest->AllNeedsOf(name).value_or(std::vector<std::string>());
    needed.push_back(name);
    std::vector<Ref<Package>> packages{index};
    for (const std::string& path : needed) {
        // One after another. A package that fails to open leaves an empty reference in the list,
        // which the closing loop passes over.
        const Pending<Ref<Package>> opening = PackageStore::OpenAsync(folder + path);
        co_await opening;
        packages.push_back(opening.Result());
    }
    const Pending<bool> arrival = Scenes::Load(scene);
    co_await arrival;
    // Not before the arrival, since the scene is read from these packages. Keep leaves in place
    // what has been loaded from them.
    for (const Ref<Package>& package : packages) {
        if (package)
            package->Close(LoadedAssets::Keep);
    }
    Assets::Sweep();
}

void Journey::Fields(FieldList& fields) {
    fields.Add("scene", &Journey::scene);
}

void Spinner::EachFrame() {
    // Scaled by the frame's time, so the speed does not hang on the frame rate: 90 degrees a
    // second give 1.8 in a frame of 0.02 seconds.
    GetTransform().Turn(Up, degreesPerSecond * Clock::FrameTime());
}

void Spinner::Fields(FieldList& fields) {
    fields.Add("degreesPerSecond", &Spinner::degreesPerSecond);
}

Task Ferry::Travel() {
    // Read once. Every place is reckoned from here, so small errors do not add up over many
    // crossings.
    const Vector3 home = GetTransform().LocalPosition();
    for (bool isAway = false;; isAway = !isAway) {
        // With 3 seconds, 1.5 passed give a part of 0.5, the middle of the way. With 0 seconds the
        // loop is skipped, and nothing is divided by zero.
        for (float passed = 0; passed < seconds; passed += Clock::FrameTime()) {
            const float part = passed / seconds;
            GetTransform().SetLocalPosition(home + way * (isAway ? 1 - part : part));
            co_await NextFrame();
        }
        co_await Seconds(rest);
    }
}

void Ferry::Fields(FieldList& fields) {
    fields.Add("way", &Ferry::way);
    fields.Add("seconds", &Ferry::seconds);
    fields.Add("rest", &Ferry::rest);
}

void AddSampleTypes() {
    Types::Add<Journey, Spinner, Ferry>();
    Types::Add<ShadowThrower, Petals, Stroller>();
}

}
