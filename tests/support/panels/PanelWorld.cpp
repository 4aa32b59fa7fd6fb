/*
 * Builds an interface whose panels open out of packages that a test writes. The constructor sets
 * up a canvas before it initializes the panel manager, and Add writes one package for a panel.
 * Start stores the configuration, adds the packages still lacking and then starts the package
 * world, so Show belongs after it.
 */
#include "tests/support/panels/PanelWorld.h"

#include "client/config/XmlCfgManager.h"
#include "client/resources/partial/MiniClientManager.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Raycaster.h"
#include "schema/codec/Codec.h"
#include "tools/config/PackWriter.h"

#include <google/protobuf/text_format.h>

#include <fstream>

using namespace engine;
using namespace Ombrin;

PanelWorld::PanelWorld() : panels(PanelCoreManager::GetInstance()) {
    AddInterfaceTypes();
    MiniClientManager::GetInstance().SetMiniClientState(false);
    Screen::SetSize(1280, 720);
    const Ref<Object> canvas = Object::CreateWith<RectTransform>("Canvas");
    canvas->AddComponent<Canvas>();
    canvas->AddComponent<CanvasRaycaster>();
    canvas->AddComponent<EventSystem>();
    Object::CreateWith<RectTransform>("Top", &canvas->GetTransform());
    panels.OnInit();
}

void PanelWorld::Add(const std::string& panel, const std::string& members) {
    m_panels.insert(panel);
    // The members are spliced in as JSON text after a comma, so they come as "key": value pairs
    // without a leading comma. Empty members add no comma, which keeps the JSON valid.
    packages.Write(BundleNames::GetBundleResPath(panel, EBundleType::EBundle_UIPrefab),
                   {{"panel.object", R"({"name": "panel", "components": [{"type": "engine.RectTransform"}])" +
                                         (members.empty() ? "" : ", " + members) + "}"}});
}

void PanelWorld::Start(const std::string& config) {
    Common::Config::CfgUIPanelConfig record;
    if (!google::protobuf::TextFormat::ParseFromString(config, &record))
        throw std::invalid_argument(config);
    std::ofstream(m_folder / "xml_config.dat", std::ios::binary) << Tools::WriteXmlPack(
        "xml_config.dat", {{"panel_config", record.GetDescriptor()->full_name(), Encode(record)}});
    Common::XmlCfgManager::GetInstance().OnInit(m_folder.Path());
    for (const auto& panel : record.panel_list().panel_info()) {
        // A panel that was added before keeps its content, since a second Add would write over its
        // package.
        if (panel.name() != "LostPanel" && !m_panels.contains(panel.name()))
            Add(panel.name());
    }
    // This comes last because it writes the manifest out of the packages written so far.
    packages.Start();
}

void PanelWorld::Show(const std::string& panel, bool active, const std::string& opener) {
    panels.ShowUIPanel(panel, active, opener);
    // Ten frames of 0.02 seconds give the panel 0.2 seconds on the engine's clock.
    Step(10);
}
