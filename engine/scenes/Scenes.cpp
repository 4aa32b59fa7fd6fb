/*
 * Changes scenes through a queue that is worked off once a frame. Load only adds a request and
 * returns a Pending; the update step loads the content of the first request and swaps the scene
 * when it has arrived. Requests behind the first wait, so scenes come up in the order they were
 * asked for.
 */
#include "engine/scenes/Scenes.h"

#include <deque>

#include "engine/assets/ObjectTemplate.h"
#include "engine/assets/Resources.h"
#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/object/ObjectWorld.h"

namespace engine {

namespace {

struct Request {
    std::string name;
    std::shared_ptr<PendingState<bool>> state;
    // Set when its turn comes.
    std::optional<Pending<Ref<Asset>>> content;
};

// The first package in the store's order that has the file wins; the built-in resources are the
// last resort.
Pending<Ref<Asset>> LoadContent(const std::string& name) {
    const std::string fileName = name + ".scene";
    for (const Ref<Package>& package : PackageStore::All()) {
        if (package->Has(fileName))
            return package->LoadAsync(fileName);
    }
    return Resources::LoadAsync(fileName);
}

// The roots hang on one copied object that is itself no part of the scene. They are moved to the
// top with their local place, which thus becomes their place in the world, and the emptied holder
// is destroyed.
void PutIntoScene(const ObjectTemplate& content) {
    const Ref<Object> all = content.CopyInactive();
    if (!all)
        return;
    for (const Ref<Transform>& root : all->GetTransform().Children()) {
        if (root)
            root->SetParent(nullptr, Keep::LocalPlace);
    }
    all->DestroyNow();
}

}

struct Scenes::State {
    std::string current{Empty};
    std::deque<Request> requests;

    // True when the first request is done.
    bool UpdateFirst() {
        Request& request = requests.front();
        const bool isEmpty = request.name == Empty;
        // Loading starts only when a request reaches the front.
        if (!request.content)
            request.content = isEmpty ? Pending<Ref<Asset>>() : LoadContent(request.name);
        request.state->progress = request.content->Progress();
        if (!request.content->IsDone())
            return false;

        // Taken off the queue before the scene changes, so that hooks which call Load meanwhile
        // find it in order. After the pop, `request` refers to nothing.
        const Request done = std::move(request);
        requests.pop_front();
        // Null when loading failed or the asset is no object template. The old scene then stays.
        const Ref<ObjectTemplate> content = done.content->Result().As<ObjectTemplate>();
        if (content || isEmpty) {
            ObjectWorld::ClearScene();
            // Set before the new objects appear, so that they already read the new name.
            current = done.name;
            if (content)
                PutIntoScene(*content);
        } else {
            LogError("there is no scene \"{0}\"", done.name);
        }
        done.state->Finish(content || isEmpty);
        return true;
    }

    // After the packages have made what they loaded.
    PhaseStep update{Phase::Results,
                     [this] {
                         // Goes on within the frame while requests finish, and stops at the first
                         // that is still loading.
                         while (!requests.empty() && UpdateFirst())
                             continue;
                     },
                     2};
};

Pending<bool> Scenes::Load(std::string_view name) {
    auto state = std::make_shared<PendingState<bool>>();
    Service<State>::Get().requests.push_back({std::string(name), state, std::nullopt});
    return Pending<bool>(std::move(state));
}

const std::string& Scenes::Current() {
    return Service<State>::Get().current;
}

}
