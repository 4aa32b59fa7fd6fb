#pragma once

// Switches whose owners are not built yet. Whoever builds an owner takes its lines out of here and includes the owner's
// header where they are set.
namespace Ombrin {

struct BuffModule {
    static inline int s_stateBuffType = 0;
    static inline bool s_CheckState = false;
};
struct PostProcessToggle {
    static inline bool s_enable_destroy = false;
};
struct CharacterBoneInfo {
    static inline int s_AutoCreateBone1 = 0;
};
struct CharacterAnimator {
    static inline int s_AnimatorCullingMode = 0;
};
struct KinetraControl {
    static inline bool s_EnableControlOptimize = false;
};
struct EntityPoolManager {
    static inline bool s_UsePool = false;
};
struct UserEntity {
    static inline bool s_forceFlySyncPos = false;
};
struct LogicUserAutoFightState {
    static inline bool sEnableSkillBreakSkill = false;
};
struct FxManager {
    static inline bool s_UserFxMode = false;
    static inline int s_UserFxPlayerCnt = 0;
    static inline bool m_CacheUserSkillFx = false;
};
struct DirectorRuntimeHelper {
    static inline bool s_use_def = false;
};

}
