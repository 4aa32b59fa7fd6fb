/*
 * Sets the 64-bit flags, asks for the logo texture and hands over to AppFacade; the flags come
 * first, as the scripts' folders depend on them.
 */
#include "client/app/Main.h"

#include "client/app/AppFacade.h"
#include "client/net/login/LoginManager.h"
#include "client/platform/telemetry/StartUpLogUtil.h"
#include "client/resources/loading/ResourceManager.h"
#include "engine/base/Log.h"

namespace Ombrin {

void Main::Started() {
    StartUpLogUtil::AddTavoLog("n00001");
    // A pointer of 8 bytes makes both flags true, one of 4 bytes makes them false.
    s_android64 = s_Enable64 = sizeof(void*) == 8;
    engine::LogInfo("pointer size = {0}, 64 bit = {1}", sizeof(void*), s_Enable64);
    Common::ResourceManager::PreLoadTexture(LoginManager::m_LogoResName);
    AppFacade::Instance().StartUp();
}

}
