/*
 * Names the world's types to the engine's type registry, in groups: camera, scene, nature,
 * cutscene and animation tools. It holds no state and takes no decisions. A further type joins one
 * of these lists, and one of the headers above has to declare it.
 */
#include "client/world/base/WorldTypes.h"

#include "client/world/camera/CameraCollider.h"
#include "client/world/camera/CameraControl.h"
#include "client/world/camera/CameraEffects.h"
#include "client/world/camera/CameraShake.h"
#include "client/world/camera/CameraSmoothFollow.h"
#include "client/world/camera/PersonCamera.h"
#include "client/world/camera/SimpleCamera.h"
#include "client/world/cutscenes/CutsceneInfo.h"
#include "client/world/cutscenes/CutsceneItems.h"
#include "client/world/nature/Animals.h"
#include "client/world/nature/AnimationTools.h"
#include "client/world/nature/Flock.h"
#include "client/world/nature/Reflections.h"
#include "client/world/nature/SceneTriggers.h"
#include "client/world/scene/NodeLevelInfo.h"
#include "client/world/scene/RoleBackgrounds.h"
#include "client/world/ways/FlyManager.h"

namespace Ombrin {

void AddWorldTypes() {
    // CameraStateInfoList is an asset rather than a component: CameraControl loads it by this
    // type, built in or from a package. CameraControl and CameraCollider also have a static
    // Fields, which lists their settings by name.
    engine::Types::Add<CameraStateInfoList, CameraControl, CameraShake, CameraCollider, SimpleCamera, SceneCameraEffect,
                       AnchorToCamera, Gyro, UIGyro, UIGyroSetting>();
    // SimpleBlurEffect and PostProcessToggle share a source file with SceneCameraEffect,
    // AnchorToCamera and the gyro types of the call above, so a change there may concern both
    // lists.
    engine::Types::Add<PersonCamera, CameraSmoothFollow, DataHolder, SimpleBlurEffect, PostProcessToggle>();
    engine::Types::Add<NodeLevelInfo, CreateBgObj, SelectBgObj, SceneTrigger, AnimationTrigger, GrassAnimation,
                       SceneTalkAI, FlyDungeonMoveHandler>();
    engine::Types::Add<Flock, FlockFollower, BirdScript, FishScript, CockroachScript, CockroachLeaderScript,
                       FishLeaderScript, CausticsProjector, SimpleMirrorReflection, SimpleWaterReflection>();
    engine::Types::Add<CutsceneInfo, Common::CutsceneNpc, Common::CutscenePlayer, Common::CutsceneActorGroup,
                       Common::CutsceneFx, Common::CutsceneFxGroup>();
    engine::Types::Add<PlaySceneBgMusic, StopSceneBgMusic, PlayAsideEvent, PlayDialogeEvent, PlayCaptionAction,
                       ShowPanelAction, PlayVideoAction, ModifyFogAction, PlayActorAnimatorAction, PlayVoiceAction>();
    engine::Types::Add<AnimationPlayTools, AnimatorPlayTools, FxDelayTools, AnimationControlDemo, SetTransform,
                       CustomCurve>();
}

}
