/*
 * Reads project.json from the built-in folder and spreads its values over static fields of the
 * subsystems that use them. ApplyProjectSettings reads and parses, Apply assigns, and Take fills
 * one text field at a time. Because the targets are shared statics, a subsystem that reads its
 * field before this has run sees the default.
 */
#include "client/app/ProjectSettings.h"

#include "client/core/storage/DES.h"
#include "client/platform/lobby/NamedPipeClient.h"
#include "client/platform/reports/CrashReporter.h"
#include "client/platform/sdk/SDKInterfaceAndroid.h"
#include "client/platform/services/ChargeManager.h"
#include "client/platform/services/CustomerService.h"
#include "client/platform/xiao7/SDKInterfaceXiao7.h"
#include "client/resources/startup/AccountServer.h"
#include "client/resources/update/ResEncryption.h"
#include "client/resources/update/UpdateManager.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"
#include "engine/object/Layers.h"
#include "engine/physics/Physics.h"

namespace Ombrin {

namespace {

// What the settings leave out keeps its value.
void Take(const engine::Json& setting, std::string& value) {
    value = setting.Text(value);
}

void Apply(const engine::Json& settings) {
    DES::SetKey(settings["storedTextKey"].Text());
    Take(settings["packagedResourcesKey"], ResEncryption::ResEncryptionKey);
    Take(settings["application"], UpdateManager::s_defaultAppUrl);
    Take(settings["operatorPages"], SDKInterfaceAndroid::s_webHost);
    Take(settings["operatorFiles"], SDKInterfaceAndroid::s_staticHost);
    Take(settings["customerService"]["chat"], CustomerService::s_udeskUrl);
    Take(settings["customerService"]["key"], CustomerService::s_customerKey);
    Take(settings["paymentNoticeKey"], ChargeManager::NotifySignature);
    Take(settings["crashReports"], CrashSettings::s_applicationId);
    Take(settings["lobby"]["application"], ChargeManager::QQPC_AppId);
    Take(settings["lobby"]["key"], QQGameMsg::NamedPipeClient::Key);
    Take(settings["channelPages"]["agreement"], SDKInterfaceXiao7::s_agreementPage);
    Take(settings["channelPages"]["privacy"], SDKInterfaceXiao7::s_privacyPage);
    const engine::Json& accounts = settings["accountServer"];
    Take(accounts["roleList"], AccountServer::s_roleList);
    Take(accounts["loginSecurity"], AccountServer::s_loginSecurity);
    Take(accounts["customer"], AccountServer::s_customer);
    // The layer names must be set before the loop over `layersApart` below, which turns names into
    // numbers through them.
    engine::Layers::SetNames(engine::ReadNumbers(settings["layers"]));
    engine::NavigationAreas::SetNames(engine::ReadNumbers(settings["navigationAreas"]));
    // Each entry is a pair of layer names. For ["A", "B"] both names are looked up as numbers, and
    // `false` stops those two layers from meeting; pairs that are not listed are left as they
    // were.
    for (const engine::Json& pair : settings["layersApart"].Items())
        engine::Physics::SetLayersMeet(engine::Layers::Number(pair[0].Text()), engine::Layers::Number(pair[1].Text()),
                                       false);
}

}

void ApplyProjectSettings() {
    const std::string path = engine::Folders::BuiltIn() + "/project.json";
    std::string error;
    const auto text = engine::ReadFile(path, &error);
    // Parsing is tried only after a successful read, so `error` holds the reason of whichever step
    // failed.
    const auto settings = text ? engine::Json::Parse(*text, &error) : std::nullopt;
    // It is all or nothing: when reading or parsing fails, no field is touched. The failure is
    // logged, but the caller is not told and the client goes on with its defaults.
    if (settings)
        Apply(*settings);
    else
        engine::LogError("No project settings: {0}: {1}", path, error);
}

}
