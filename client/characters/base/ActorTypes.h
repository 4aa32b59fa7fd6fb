#pragma once

namespace Ombrin {

// What a bone of a figure is for, whatever the bone itself is called: its place in the bone table.
enum class EBoneType {
    Default,
    Tou,   // the head
    Xiong, // the chest
    LeftWeapon,
    RightWeapon,
    LeftShou, // hands
    RightShou,
    LeftGebo, // arms
    RightGebo,
    LeftJian, // shoulders
    RightJian,
    LeftTui, // legs
    RightTui,
    LeftJiao, // feet
    RightJiao,
    LeftHorn,
    RightHorn,
    LeftYan, // eyes
    RightYan,
    Weiba, // the tail
    Fabao, // where the magic weapon floats
    UI_Hit,
    UI_HeadName,
    UI_Hit_Maozi,
    Drop_Point,
    Back,
    LeftWeapon2,
    RightWeapon2,
    Custom1,
    Custom2,
    Custom3,
    Custom4,
    Custom5,
    Custom6,
    Custom7,
    Custom8,
    Custom9,
    Custom10,
    MaxNum,
};

namespace Common {

// For whom a figure is; it decides how soon it is loaded.
enum class EActorPriorityType {
    EActorPriority_User,
    EActorPriority_UserOwn,
    EActorPriority_Story,
    EActorPriority_Npc,
    EActorPriority_Boss,
    EActorPriority_Player,
    EActorPriority_Character,
};

enum class EActorElementType { EActorElement_Body, EActorElement_Weapon, EActorElement_Hair, EActorElement_Count };

enum class EActorResLoadType { EActorResLoad_None, EActorResLoad_Success, EActorResLoad_Failed };

}

}
