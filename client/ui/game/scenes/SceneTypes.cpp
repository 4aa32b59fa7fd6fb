/*
 * Hands the component types of the stages, and those for turning figures and for their cameras, to
 * engine::Types in one call; a further stage class would join this list.
 */
#include "client/ui/game/scenes/SceneTypes.h"

#include "client/ui/game/figures/DialogCameras.h"
#include "client/ui/game/figures/ModelRotate.h"
#include "client/ui/game/scenes/UIMarrySceneBg.h"
#include "client/ui/game/scenes/UISceneBg.h"
#include "client/ui/game/scenes/UIWardrobeSceneBg.h"
#include "client/ui/game/scenes/UIZhanhunScene.h"

namespace Ombrin {

void AddInterfaceSceneTypes() {
    engine::Types::Add<UISceneBg, UIMultipleSceneBg, UIMarrySceneBg, UIWardrobeSceneBg, UIZhanhunScene,
                       UIZhanhunPinItem, ModelRotate, SelectRotateModel, DialogCameraPost, NonstaCamSca>();
}

}
