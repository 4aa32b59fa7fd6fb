#pragma once

#include "client/core/base/BaseManager.h"

// Under these classes scripts find the functions of the game, which stand in the tables of this folder.
namespace Voltis {

class CallCorvaneFromLua : public Ombrin::Singleton<CallCorvaneFromLua> {};
class PanelManager : public Ombrin::Singleton<PanelManager> {};
class EntityManagerToLua : public Ombrin::Singleton<EntityManagerToLua> {};
// A social platform that this edition of the client doesn't have.
class KTPlayManagerToLua : public Ombrin::Singleton<KTPlayManagerToLua> {};

// Records for scripts.
struct PlayerBuffToLua {
    // Times in seconds.
    std::int32_t buffID = 0, buffEndTime = 0, buffCtn = 0, buffAllTime = 0;

    bool operator==(const PlayerBuffToLua&) const = default;
};
// Only scripts fill these two.
struct PlayerEntityToLua {
    std::int32_t m_EntityType = -1, m_EntityID = 0;
    std::int32_t m_Occupation = 0, m_Gender = 0, m_Style = 0;
    std::int32_t m_RoleLevel = 0, m_AttributesLevel = 0, m_RoleId = 0, m_VipLevel = 0;
    std::string m_Name;
    float m_PosX = 0, m_PosY = 0, m_PosZ = 0;
    std::int32_t m_GuildID = 0, m_GuildTitle = 0;
    std::string m_GuildName;
    std::int64_t m_CurExp = 0, m_MaxExp = 0;

    bool operator==(const PlayerEntityToLua&) const = default;
};
struct NpcEntityToLua {
    std::int32_t m_SheetID = 0;

    bool operator==(const NpcEntityToLua&) const = default;
};

}
