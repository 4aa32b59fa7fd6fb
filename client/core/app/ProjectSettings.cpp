#include "client/core/app/ProjectSettings.h"

#include "client/core/base/DES.h"
#include "client/platform/sdk/SDKInterfaceAndroid.h"
#include "client/resources/startup/AccountServer.h"
#include "client/resources/update/ResEncryption.h"
#include "client/resources/update/UpdateManager.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"
#include "engine/object/Layers.h"

namespace Ombrin {

namespace {

std::vector<std::pair<std::string, int>> NumbersOf(const engine::Json& names) {
    std::vector<std::pair<std::string, int>> numbers;
    for (const auto& [name, number] : names.Fields())
        numbers.emplace_back(name, static_cast<int>(number.Integer()));
    return numbers;
}

}

void ApplyProjectSettings() {
    const std::string path = engine::Folders::BuiltIn() + "/project.json";
    std::string error;
    const auto text = engine::ReadFile(path, &error);
    const auto settings = text ? engine::Json::Parse(*text, &error) : std::nullopt;
    if (!settings) {
        engine::LogError("No project settings: {0}: {1}", path, error);
        return;
    }
    DES::SetKey((*settings)["storedTextKey"].Text());
    engine::Layers::SetNames(NumbersOf((*settings)["layers"]));
    engine::NavigationAreas::SetNames(NumbersOf((*settings)["navigationAreas"]));
    SDKInterfaceAndroid::s_webHost = (*settings)["operatorPages"].Text();
    SDKInterfaceAndroid::s_staticHost = (*settings)["operatorFiles"].Text();
    const engine::Json& accounts = (*settings)["accountServer"];
    AccountServer::s_roleList = accounts["roleList"].Text(AccountServer::s_roleList);
    AccountServer::s_loginSecurity = accounts["loginSecurity"].Text(AccountServer::s_loginSecurity);
    AccountServer::s_customer = accounts["customer"].Text(AccountServer::s_customer);
    UpdateManager::s_defaultAppUrl = (*settings)["application"].Text(UpdateManager::s_defaultAppUrl);
    ResEncryption::ResEncryptionKey = (*settings)["packagedResourcesKey"].Text(ResEncryption::ResEncryptionKey);
}

}
