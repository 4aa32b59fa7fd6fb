#include "client/app/Main.h"

#include "client/app/AppFacade.h"
#include "client/core/base/ReflectionScript.h"
#include "client/core/neighbours/PlatformServices.h"
#include "client/resources/filelist/FileListFiles.h"
#include "client/resources/loading/ResourceManager.h"
#include "client/ui/framework/binding/CountDownPanelToAdd.h"
#include "client/ui/framework/widgets/WidgetTypes.h"
#include "client/ui/game/GameInterface.h"
#include "client/ui/loading/UILoadingPanel.h"
#include "engine/base/Log.h"

namespace Ombrin {

void Main::Started() {
    PlatformServices::Get().AddTavoLog("n00001");
    s_android64 = s_Enable64 = sizeof(void*) == 8;
    engine::LogInfo("pointer size = {0}, 64 bit = {1}", sizeof(void*), s_Enable64);
    Common::ResourceManager::PreLoadTexture();
    AppFacade::Instance().StartUp();
}

void AddCoreTypes() {
    engine::Types::Add<Main, ReflectionScript, CountDownPanelToAdd>();
    AddFileListTypes();
    AddWidgetTypes();
    AddLoadingTypes();
    AddGameInterfaceTypes();
}

}
