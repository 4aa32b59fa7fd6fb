#include "engine/animation/AnimationTypes.h"
#include "engine/assets/AssetTypes.h"
#include "engine/graphics/GraphicsTypes.h"
#include "engine/input/VirtualJoystick.h"
#include "engine/motion/MotionTypes.h"
#include "engine/physics/Physics.h"
#include "engine/runtime/Runtime.h"
#include "engine/text/Font.h"
#include "engine/ui/Interface.h"

namespace engine {

void AddEngineTypes() {
    AddAssetTypes();
    AddInputTypes();
    AddGraphicsTypes();
    AddTextTypes();
    AddInterfaceTypes();
    AddPhysicsTypes();
    AddAnimationTypes();
    AddMotionTypes();
}

}
