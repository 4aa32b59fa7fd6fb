/*
 * Keeps one copy of the scene's record, with defaults filled in, for everyone who asks. Entering a
 * scene overwrites that copy in place.
 */
#include "client/config/CurrentScene.h"

#include "engine/base/Service.h"

namespace Ombrin {

namespace {

struct Current {
    Common::Config::CfgSceneSheet scene;
    bool isAutoFightClosed = false;

    Current() { Enter(nullptr); }
    void Enter(const Common::Config::CfgSceneSheet* next) {
        // Copied, so the caller's record needn't outlive the call.
        scene = next ? *next : Common::Config::CfgSceneSheet();
        if (!next) {
            scene.set_can_auto_fight(true);
            scene.set_can_auto_gather(true);
            scene.set_can_revive(true);
        }
        // Leaving a scene comes to the else branch too: the joystick is forbidden, and
        // isAutoFightClosed keeps the last scene's answer.
        if (scene.has_client())
            isAutoFightClosed = scene.client().close_auto_fight();
        else
            scene.set_is_forbid_joystick_move(true);
    }
};

}

const Common::Config::CfgSceneSheet& CurrentScene() {
    return engine::Service<Current>::Get().scene;
}

bool IsAutoFightClosed() {
    return engine::Service<Current>::Get().isAutoFightClosed;
}

void SetCurrentScene(const Common::Config::CfgSceneSheet* scene) {
    engine::Service<Current>::Get().Enter(scene);
}

}
