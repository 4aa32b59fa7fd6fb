#pragma once

#include "engine/base/Math.h"
#include "engine/life/Delegate.h"

namespace Ombrin {

// The numbers of these are the scripts'.
enum class EPathStateType {
    EPathState_None,
    // The way is being looked for.
    EPathState_Start,
    EPathState_Finding,
    EPathState_Pause,
    EPathState_Stop,
};

enum EAIActionType {
    EAIAction_None = -1,
    EAIAction_YiDong,
    EAIAction_Attack,
    EAIAction_GenSui,
    EAIAction_FightAuto,
    EAIAction_NpcTalk,
    EAIAction_Dialog,
    EAIAction_Item,
    EAIAction_CommitItem,
    EAIAction_Collect,
    EAIAction_Dungeon,
    EAIAction_FB,
    EAIAction_SwitchLine,
    EAIAction_Cutscene,
    EAIAction_Count,
};

// How the distance to the destination is measured: level on the ground and as it is in the air, or always so.
enum class EAIMoveArrivedType { EType_Normal, EType_Force2D, EType_Force3D };

// Why a walk ends. Others give numbers of their own.
enum EStopCode {
    Stop_NewRequest = 0,
    Stop_Arrived = 1,
    Stop_NoPath = 2,
    Stop_Stuck = 3,
    Stop_SceneChange = 4,
    Stop_PathEnded = 5,
    Stop_OtherScene = 6,
    Stop_OtherFlight = 7,
    Stop_User = 10,
};

// "(1.0000, 2.0000, 3.0000)"
std::string PlaceText(engine::Vector3 place, int decimals = 4);

}
