#pragma once

#include "client/world/base/EntitiesForWorld.h"
#include "client/world/ways/FlyRoute.h"
#include "client/world/ways/PathTypes.h"
#include "engine/base/Setting.h"

namespace Ombrin {

// Walks, or flies, one character to one place.
//
// Whoever is told of its progress may ask for another walk at once, and the walker itself for a new way in the middle
// of a step. So each leg and each way has a number, which is looked at after every call out of here.
class NavMeshController : public engine::Mortal {
    using Vector3 = engine::Vector3;

public:
    // Shows the player's way as a line.
    static inline engine::Setting<bool> IsShowDebugPath{false};

    struct Leg {
        Vector3 position{0};
        // So near is there.
        float offset = 0;
        EAIMoveArrivedType arrivedType = EAIMoveArrivedType::EType_Normal;
        EAIActionType actionType = EAIAction_None;
        // By a tap on the ground: nobody is told that a way was found.
        bool isTouchMove = false;
        // The camera turns behind the walker.
        bool isCameraFollow = false;
        // Whether it got there.
        engine::Delegate<void(bool)> onMoveArrived;
    };
    // A leg is over: its kind, and where it was to lead at first.
    engine::Delegate<void(EAIActionType, Vector3)> legEnded;
    // Whether the walk goes on though it should stop.
    engine::Delegate<bool(int code)> refusesStop;

    explicit NavMeshController(engine::Ref<Walker> walker) : m_walker(std::move(walker)) {}

    void Start(Leg leg, bool needServerHelp);
    void Update(float deltaTime);
    void UpdateCameraFollow(float deltaTime);
    void Stop(int code);
    void Pause();
    void Resume();
    // The present way can't be gone on.
    void ReCalculatePath();
    // The server knows a place on the way.
    void ContinuePath(Vector3 pos);
    // It knows none: who has waited for that stops.
    void ExpectNoHelp() { m_needsServerHelp = false; }
    // The destination moves, and the way with it once that is far enough off.
    void ChangeArrivedPos(const Quarry& quarry);
    // The player has turned the camera himself.
    void CameraFollowBreak();

    EPathStateType state() const { return m_state; }
    bool IsWalking() const;
    const std::vector<Vector3>& path() const { return m_path; }
    bool isFlyUp() const { return m_climbTo.has_value(); }
    std::int32_t startSceneID() const { return m_startSceneID; }
    bool IsInAttackAction(std::int32_t sceneID, Vector3 pos) const;
    bool IsArrivedRange() const;

    std::string DebugStr() const;
    std::string DebugStop() const;

private:
    using Corners = std::vector<Vector3>;

    void Approach();
    void CalculatePath();
    void CalculateFlyPath();
    void OnPathFound(Corners corners);
    void OnNoPath();
    void TakeOffStraight();
    void CheckSpecialMove();
    bool CalcMoveDir();

    bool TryStraightFlight();
    void Step(float deltaTime);
    void PassCorner();
    bool UpdateFlyUp(float deltaTime);
    bool CheckCanFlySkill() const;
    void UpdateFlySkill(float deltaTime);
    void UpdateForceExit(float deltaTime);
    void SetArrived();
    void StopMove(int code);
    void Reset();
    void DrawPath() const;

    engine::Ref<Walker> m_walker;
    EPathStateType m_state = EPathStateType::EPathState_None;
    Leg m_leg;
    // Where the leg was to lead at first; m_leg.position may move.
    Vector3 m_firstPosition{0};
    int m_legNumber = 0, m_pathNumber = 0;
    std::int32_t m_startSceneID = 0;
    Vector3 m_startPosition{0};
    bool m_needsServerHelp = false;

    Corners m_path;
    std::size_t m_pathIndex = 1;
    Vector3 m_nextPos{0}, m_nextDir{0};
    bool m_isFirstPath = true;
    // Once on a leg: to be faster, or where no way leads on foot. The server may refuse it.
    bool m_mayTakeOff = true;
    // Off the ground, or onto the mount, once the walker may move.
    bool m_isSpeedUpDue = false;

    // The plane that the flight climbs to, or sinks.
    std::optional<Vector3> m_climbTo;
    bool m_triesStraightFlight = false;
    bool m_isFlySkillChecked = true;
    // Seconds since the flying skill became due.
    std::optional<float> m_flySkillTimer;

    bool m_isFollowBroken = false;
    float m_followTimer = 0, m_followBrokenTimer = 0;
    Vector3 m_lastPosition{0};
    float m_standingTimer = 0;
    std::string m_stopText;
};

}
