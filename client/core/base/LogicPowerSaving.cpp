/*
 * Adds up frame times while mValid and mOpenFlag are both set, and marks power saving when the sum
 * passes mTotalTime. A touch clears mOpenFlag; the end of the user's creation resets everything
 * and sets mValid.
 */
#include "client/core/base/LogicPowerSaving.h"

#include "client/core/neighbours/WorldServices.h"

namespace Ombrin {

using namespace Common::ClientEvent;

void LogicPowerSaving::OnInit() {
    WorldServices::Get().AddTouchDown(engine::Bind<&LogicPowerSaving::OnTouchDown>(this));
    ClientEventManager::GetInstance().RegisterEvent(CE_User_Build_End,
                                                    engine::Bind<&LogicPowerSaving::OnUserCreatedEnd>(this));
}

void LogicPowerSaving::OnUpdate(float frameTime) {
    if (!mValid || !mOpenFlag)
        return;
    mLeftTime += frameTime;
    // mLeftTime counts up, not down: with 30 seconds it must exceed 30, and then starts again at
    // 0.
    if (mLeftTime > mTotalTime)
        EnterPowerSetting();
}

void LogicPowerSaving::EnterPowerSetting() {
    mIsPowerSaving = true;
    mLeftTime = 0;
}

void LogicPowerSaving::CloseLogicPwSetting() {
    // When the flag was not set, mIsPowerSaving stays as it is.
    if (std::exchange(mOpenFlag, false))
        mIsPowerSaving = false;
}

void LogicPowerSaving::OnTouchDown(float /*x*/, float /*y*/) {
    CloseLogicPwSetting();
}

void LogicPowerSaving::OnUserCreatedEnd(const ClientEvent&) {
    mIsPowerSaving = false;
    mOpenFlag = false;
    mValid = true;
    mLeftTime = 0;
}

}
