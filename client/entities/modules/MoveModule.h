#pragma once

#include "client/entities/modules/BaseEntityModule.h"
#include "client/entities/modules/FlyMovement.h"
#include "client/entities/modules/MoveKinds.h"

namespace Ombrin {

// Moves a character. The player's own and his pet go at once where they are steered to, all others follow what the
// server tells of them; and whoever is on the ground stays on it.
class MoveModule : public BaseEntityModule {
    using Vector3 = engine::Vector3;

public:
    explicit MoveModule(CharacterEntity& owner);

    // What the server told last.
    struct ServerMove {
        Vector3 pos{0}, dir{0};
        float speed = 0;
    };
    const ServerMove& curReal() const { return m_state.real; }
    void SetCurRealMove(Vector3 dir, float speed);
    // A speed of 0 says that it stands there now. A flyer goes along `flyDir`.
    void ServerSetEntityMoveData(Vector3 position, Vector3 dir, float speed, Vector3 flyDir);
    void ServerSetEntityMoveData(Vector3 position, float angle, float speed, Vector3 flyDir);
    // Others move as the server has told until something holds them back, such as death, and go on when they may again,
    // also as they were told meanwhile. Resume is false when there is nothing to go on with.
    void HoldBack();
    bool Resume();
    // It has been put where it is now: no place that was told before holds any more.
    void OnPut();

    // A move that nothing interrupts: charged, blown away. Type 1 goes through the air.
    void ServerForceMove(Vector3 target, float forceTime, int move_type, int easeType);
    struct ForcedMove {
        Vector3 target{0};
        float time = 0;
        engine::Ease ease = engine::Ease::OutSine;
        bool isAirborne = false;
    };
    const ForcedMove& forcedMove() const { return m_state.forced; }
    bool IsPassiveMove() const;

    // False during a forced move.
    bool ClientSetEntityMoveData(Vector3 target, Vector3 forward);
    Vector3 curClientWantPos() const { return m_state.clientWant; }
    void SetClientWantPos(Vector3 position) { m_state.clientWant = position; }
    Vector3 curClientMoveDir() const { return m_state.clientDir; }
    bool IsClientMoving() const;

    // Stands here now.
    void OnStand();
    void ResetMoveData();
    void Clear() override;

    // Units a second. On foot it is the scripts' value.
    float moveSpeed = 0;
    float GetMoveSpeed() const;
    float movingSpeed() const;

    // Once a frame, in this order; the last one not for riders.
    void UpdatePosition(float deltaTime);
    bool CheckEntityPosChanged();
    void UpdateCalcHeight();
    void OnUpateHeight(float deltaTime);

    float groundHeight() const { return m_state.ground; }
    float flyGroundHeight() const { return m_state.flyGround; }
    // Only for who has none yet.
    void SetInitHeight(float height);
    // Over the ground, for this frame: of a move through the air, and of a knock-up.
    void SetSpecialHeight(float height) { m_state.special = height; }
    void SetJifeiHeight(float height) { m_state.jifei = height; }
    // At once, by its own place, or by the server's.
    void RefreshHeight();
    void UpdateHeight();
    // Within what the scene allows, and over the ground.
    float CheckFlyingMoveHeight(float y) const;

    FlyMovement& fly() { return m_fly; }

private:
    struct State {
        ServerMove real;
        bool isHeldBack = false;
        ForcedMove forced;
        Vector3 clientWant{0}, clientDir{0};
        float ground = 0, flyGround = 0;
        float special = 0, jifei = 0;
        Vector3 lastPosition{0};
        // The frame in which the height of the ground is looked up again.
        std::optional<std::int64_t> heightFrame;
    };

    void Execute(BaseMove& move);
    void End();
    void FollowServer();
    void UpdateFlyGround();
    void FollowGround(float deltaTime);

    State m_state;
    ManualMove m_manual;
    OtherEntityMove m_other;
    OtherEntityMoveThenStop m_otherThenStop;
    PassiveMove m_passive;
    // One of those above, or none.
    BaseMove* m_curBaseMove = nullptr;
    FlyMovement m_fly;
};

}
