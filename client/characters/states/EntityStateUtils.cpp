/*
 * Finds the row of a small table that holds the given state and picks from it, flight before
 * fighting.
 */
#include "client/characters/states/EntityStateUtils.h"

namespace Ombrin {

using enum EAniStateType;

EAniStateType EntityStateUtils::ModifyEntityStateID(EAniStateType state, bool isFlying, bool isFighting) {
    constexpr struct {
        EAniStateType peaceful, fighting, flying;
    } Kinds[] = {{Pao, PaoEx, Fly_Run}, {Zou, ZouEx, Fly_Run}, {ZhanLi, BeiZhan, Fly_Stand}};
    // The flying column isn't searched: Pao and Zou share Fly_Run, so nothing leads back from it
    // and it returns unchanged.
    for (const auto& kind : Kinds) {
        if (state == kind.peaceful || state == kind.fighting)
            return isFlying ? kind.flying : isFighting ? kind.fighting : kind.peaceful;
    }
    return state;
}

}
