#pragma once

#include "client/characters/states/AniStateTypes.h"

namespace Ombrin::EntityStateUtils {

// The flying, fighting or peaceful kind of standing, walking and running.
EAniStateType ModifyEntityStateID(EAniStateType state, bool isFlying, bool isFighting);

}
