#include "client/lua/framework/FrameworkTypes.h"

#include "client/lua/framework/GameManager.h"
#include "client/lua/framework/LuaResourceManager.h"
#include "client/lua/framework/NetworkManager.h"
#include "client/lua/framework/ObjectPoolManager.h"
#include "client/lua/framework/TimerManager.h"
#include "client/lua/host/LuaManager.h"

namespace Voltis {

void AddFrameworkTypes() {
    engine::Types::Add<LuaManager, GameManager, LuaResourceManager, NetworkManager, ObjectPoolManager, ThreadManager,
                       TimerManager>();
}

}
