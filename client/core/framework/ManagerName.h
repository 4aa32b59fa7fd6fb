/*
 * Holds text keys for looking up managers; Facade's table compares such keys exactly, including
 * upper and lower case.
 */
#pragma once

namespace Voltis {

// By which names the components on "GameManager" are known.
struct ManagerName {
    static constexpr const char* Lua = "LuaManager";
    static constexpr const char* Game = "GameManager";
    static constexpr const char* Timer = "TimeManager";
    static constexpr const char* Network = "NetworkManager";
    static constexpr const char* Resource = "ResourceManager";
    static constexpr const char* Thread = "ThreadManager";
    static constexpr const char* ObjectPool = "ObjectPoolManager";
    static constexpr const char* Login = "LoginManager";
    // The text differs from the constant's name, and has a small "t" where the next one has
    // "ToLua".
    static constexpr const char* NetManager = "NetManagertoLua";
    static constexpr const char* EntityManager = "EntityManagerToLua";
};

}
