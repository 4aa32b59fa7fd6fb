#pragma once

#include "client/core/base/BaseManager.h"
#include "client/net/manager/MsgHandlerBase.h"
#include "engine/life/Event.h"
#include "engine/object/Object.h"
#include "schema/config/fly.pb.h"
#include "schema/protocol/fly.pb.h"

namespace Ombrin {

// What flights have in common: their configuration, whether the player may fly at all, or swims, and the run through a
// corridor without end in which he flies by himself.
class FlyManager : public Singleton<FlyManager> {
    using Vector3 = engine::Vector3;

public:
    // In each frame of such a run.
    engine::Event<> sceneMoved;

    // The configuration "fly_config"; that of no values without one.
    const Common::Config::CfgFlyConfig& FlyConfig() const;
    static bool HasConfig();
    int swim_fsm_id() const;
    float DropMinHeight() const { return FlyConfig().drop_min_height(); }
    float HeadHeight() const { return FlyConfig().head_height(); }
    int FlySkillCDId() const { return FlyConfig().cd_id(); }
    float FlySkillCDTime() const { return FlyConfig().cd_time(); }
    float FlySkillRotation() const { return FlyConfig().rotation_time(); }
    int FlyAudio() const { return FlyConfig().fly_audio(); }
    int DropAudio() const { return FlyConfig().drop_audio(); }
    int FlySkillAudio() const { return FlyConfig().fly_skill_audio(); }
    float FlySkillMotionBlur() const { return FlyConfig().fly_skill_motion_blur(); }
    float FlyGlidingMotionBlur() const { return FlyConfig().fly_gliding_motion_blur(); }
    float m_DownGroundTime() const { return FlyConfig().down_ground_time(); }
    float m_DownGroundHeight() const { return FlyConfig().down_ground_height(); }
    float m_AutoFlySkillDistance() const { return FlyConfig().auto_fly_skill_distance(); }
    float m_FlyUpSpeed() const { return FlyConfig().fly_up_speed(); }
    float m_FlySkillUseDelayTime() const { return FlyConfig().fly_skill_delay_time(); }
    float FlySkyPathDistance() const { return FlyConfig().fly_sky_path_distance(); }
    float FlyPathDisDelta() const { return FlyConfig().fly_path_distance_delta(); }
    float FlyDungeonDirRate() const { return HasConfig() ? FlyConfig().fly_dungeon_dir_rate() : 1; }
    const std::string& FlySkillEffect() const { return FlyConfig().fly_skill_effect_name(); }
    // What the controls look like in the air, or in the water.
    const Common::Config::CfgFlyHudConfig& GetFlyIconConf() const;

    // Flying is open to the player.
    bool IsOpen() const { return m_isOpen; }
    void SetOpen(bool isOpen);

    bool is_swim() const { return m_isSwimming; }
    void SetSwim(bool swims);

    void OnFlyDungeonStateChange(bool state);
    // How the player steers: to the left and the right.
    void OnFlyDungeonDirChange(Vector3 dir);

    void OnUpdate(float frameTime) override;
    void Clear() override;

protected:
    void OnInit() override;

private:
    void OnSceneLoadEnd();

    bool m_isOpen = false, m_isSwimming = false;
    bool m_flyDungeonState = false;
    Vector3 m_flyDungeonDir{0};
};

// A piece of the corridor: it leaps ahead once the player has left it behind.
class FlyDungeonMoveHandler : public engine::Component {
public:
    void Created() override;
    static void Fields(engine::FieldList& fields);

private:
    void MoveHandler();

    float m_moveLength = 100;
    // So far behind him it leaps.
    float m_selfLength = 50;
    float m_anchorZ = 0;
    engine::Vector3 m_curPos{0};
};

class FlyMsgHandler : public MsgHandle::MsgHandlerBase {
public:
    void RegisterMsgHandler() override;
    static void SendChangeFlyStateRequest(PBProto::EFlyStateType state);

private:
    void OnChangeFlyStateResponse(const PBProto::PBMsgFlyChangeStateResponse* response);
};

}
