#pragma once

namespace Ombrin {

// What a character does. The numbers are fixed: state tables, skills, buffs and scripts use them.
enum class EAniStateType {
    None = -1,
    XiuXian = 0, // idle
    Pao = 1,     // run
    PaoEx = 2,   // run, fighting
    Zou = 3,     // walk
    ZouEx = 4,
    ZhanLi = 5,  // stand
    BeiZhan = 6, // stand, fighting
    DuiHua = 7,  // talk
    DuiHuaEx = 8,
    Death = 9,
    Dead = 10,
    Born = 11,
    Fly_Run = 21,
    Fly_Stand = 22,
    Attack01 = 31,
    Attack02,
    Attack03,
    Attack04,
    Attack05,
    Attack01_Shou = 41,
    Attack02_Shou,
    Attack03_Shou,
    Attack04_Shou,
    Attack05_Shou,
    GetHit = 61,
    GetHit_Fly = 62,  // knocked up
    GetHit_Up = 63,   // getting up
    GetHit_Down = 64, // knocked down
    XuanYun = 65,     // stunned
    Skill01 = 71,
    Skill02,
    Skill03,
    Skill04,
    CaiJi = 201, // gathering
    DaZuo = 202, // meditation
    DefaultState = 9999,
    StaticStateCount = 10000,
    UnknownState = 65535,
};

// How a character may move in a state.
enum class EAllowMoveType { NotAllow, Allow_Normal, Allow_ChangePosition, Allow_All, None };
enum class EMoveStateType { Normal = 1, Dead = 2 };

enum class EAnimatorStateLayer { None, Stand, Move, Action };

// Who may break a state off.
enum class EEntityStateLevelType { NotUseLevel, HighLevelBreak, SameAndHighBreak };

}
