#pragma once

#include "client/entities/modules/BaseEntityModule.h"

namespace Ombrin {

// An action for two that scripts stage, "dongzuo": while it is controlled, the character follows the source.
class DongzuoModule : public BaseEntityModule {
public:
    using BaseEntityModule::BaseEntityModule;

    bool GetDongzuoControl() const { return m_state.isControlled; }
    void SetDongzuoControl(bool isControlled);
    void SetDongzuoData(std::int32_t dongzuoId, std::int32_t sourceId);
    bool IsSpecialDongzuo() const;
    void FollowSource();

    // What a flight looks like where it changes: animation states of the action, or else the configured ones. -1 is
    // none.
    enum FlyState { FlyUp, Drop, DropUp, Gliding };
    using FlyStates = std::array<int, 4>;
    void SetDongzuoFlyState(const FlyStates& states) { m_state.flyStates = states; }
    // False without one.
    bool Show(FlyState state) const;

    void Clear() override { m_state = {}; }

private:
    struct State {
        bool isControlled = false;
        std::int32_t id = 0, source = 0;
        FlyStates flyStates{-1, -1, -1, -1};
    };

    State m_state;
};

}
