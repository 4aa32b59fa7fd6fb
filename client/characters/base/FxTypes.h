#pragma once

namespace Ombrin::Common {

// What makes an entity's effect: the entity itself, its skill, or the skill that hit it.
enum class FxCause { Itself, Skill, Hit };

// Whose an effect is, or what it belongs to. The numbers are fixed: configuration and scripts use them.
enum class EFxType {
    EFx_Unknown,
    EFx_User,
    EFx_Player,
    EFx_UserPet,
    EFx_PlayerPet,
    EFx_Monster,
    EFx_UI,
    EFx_Static,
    EFx_Scene,
    EFx_UserSkill,
    EFx_PlayerSkill,
    EFx_UserPetSkill,
    EFx_PlayerPetSkill,
    EFx_MonsterSkill,
    EFx_TeleportFx,
    EFx_UserHit,
    EFx_UserMount,
    EFx_PlayerMount,
    EFx_UserChibang,
    EFx_PlayerChibang,
    EFx_UserFacade,
    EFx_PlayerFacade,
    EFx_Cinema,
    // How many there are; for an entity's effects: whatever fits the entity.
    EFx_Count,
    // Is only loaded.
    EFx_Preload,
};

}
