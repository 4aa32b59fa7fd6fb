/*
 * Registers the Voltis classes that scripts see: three plain records with their fields, and the
 * singletons through which they reach the game's functions. The row functions build the tables,
 * and AddFacadesToScripts hands them to Class together with the script name. The strings in the
 * rows are what scripts write, so they must stay when a C++ member is renamed.
 */
#include "client/api/ApiTables.h"
#include "client/api/Facades.h"

namespace Ombrin {

using namespace Voltis;

namespace {

using Text = std::string_view;

LuaRows SocialRows() {
    // The names stay bound so that scripts which call them still find a function. The template
    // arguments are the parameter types of the call and have to match what scripts pass.
    return {
        {"ShowKTPlay", &DoNothing<>},
        {"ShareImageToKT", &DoNothing<Text, Text, Text>},
        {"ShareVideoToKT", &DoNothing<Text, Text, Text>},
        {"SetLanguage", &DoNothing<Text, Text>},
        {"ShowLoginView", &DoNothing<>},
        {"LoginWithGameUser", &DoNothing<Text>},
        {"UpdateProfile", &DoNothing<Text, Text, int>},
        {"SetUserProfileLocks", &DoNothing<>},
        {"Logout", &DoNothing<>},
        {"GetUserProfile", &DoNothing<Text>},
        {"UpdateVipLevel", &DoNothing<int>},
        {"ShowInterstitialNotification", &DoNothing<Text>},
        {"SetNotificationEnabled", &DoNothing<int>},
        {"OpenDeepLink", &DoNothing<Text>},
        {"onLeaderboard", &DoNothing<std::int64_t, Text, Text>},
    };
}

LuaRows PlayerRows() {
    using Player = PlayerEntityToLua;
    // New returns a fresh record by value, with an m_EntityType of -1 and the other numbers at
    // zero until the script fills them.
    return {
        {"New", [] { return Player(); }},      {"m_EntityType", &Player::m_EntityType},
        {"m_EntityID", &Player::m_EntityID},   {"m_Occupation", &Player::m_Occupation},
        {"m_Gender", &Player::m_Gender},       {"m_Style", &Player::m_Style},
        {"m_RoleLevel", &Player::m_RoleLevel}, {"m_AttributesLevel", &Player::m_AttributesLevel},
        {"m_RoleId", &Player::m_RoleId},       {"m_VipLevel", &Player::m_VipLevel},
        {"m_Name", &Player::m_Name},           {"m_PosX", &Player::m_PosX},
        {"m_PosY", &Player::m_PosY},           {"m_PosZ", &Player::m_PosZ},
        {"m_GuildID", &Player::m_GuildID},     {"m_GuildTitle", &Player::m_GuildTitle},
        {"m_GuildName", &Player::m_GuildName}, {"m_CurExp", &Player::m_CurExp},
        {"m_MaxExp", &Player::m_MaxExp},
    };
}

LuaRows BuffRows() {
    return {
        {"New", [] { return PlayerBuffToLua(); }},      {"buffID", &PlayerBuffToLua::buffID},
        {"buffEndTime", &PlayerBuffToLua::buffEndTime}, {"buffCtn", &PlayerBuffToLua::buffCtn},
        {"buffAllTime", &PlayerBuffToLua::buffAllTime},
    };
}

}

void AddFacadesToScripts(LuaModule& globals) {
    LuaModule voltis = globals.Module("Voltis");
    voltis.Class<PlayerEntityToLua>("PlayerEntityToLua", PlayerRows());
    voltis.Class<PlayerBuffToLua>("PlayerBuffToLua", BuffRows());
    voltis.Class<NpcEntityToLua>("NpcEntityToLua",
                                 {{"New", [] { return NpcEntityToLua(); }}, {"m_SheetID", &NpcEntityToLua::m_SheetID}});

    voltis.Class<CallCorvaneFromLua>("CallCorvaneFromLua", ServiceRows<CallCorvaneFromLua>());
    // AddErrandsToScripts puts its functions under this same name, as AddLoadingToScripts does
    // with CallCorvaneFromLua, so the strings must agree across these tables.
    voltis.Class<EntityManagerToLua>("EntityManagerToLua", ServiceRows<EntityManagerToLua>());
    // The social functions come on top of the rows that every service gets.
    voltis.Class<KTPlayManagerToLua>("KTPlayManagerToLua", ServiceRows<KTPlayManagerToLua>()).Add(SocialRows());
}

}
