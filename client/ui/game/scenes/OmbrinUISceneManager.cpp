#include "client/ui/game/scenes/OmbrinUISceneManager.h"

#include "client/config/SheetCfgManager.h"
#include "client/config/XmlCfgManager.h"
#include "client/resources/loading/ResourceManager.h"
#include "client/resources/typed/UIResManager.h"
#include "client/ui/framework/panels/UISceneBase.h"
#include "client/ui/game/scenes/SceneGuest.h"
#include "client/ui/game/scenes/SceneModels.h"
#include "client/world/camera/CameraControl.h"
#include "engine/render/Environment.h"

namespace Ombrin {

using Common::ClientEvent::ClientEventManager;
using Common::Config::CfgUISceneCameraInfo;
using Common::Config::CfgUISceneCameraSheet;
using Common::Resource::UIResManager;
using engine::Object;
using engine::Ref;

namespace {

// High above the game world.
constexpr engine::Vector3 RootPlace{0, 2000, 0};

const Common::Config::ConfUIScenePreLoad* KeptScenes() {
    return Common::XmlCfgManager::GetInstance().GetXmlConfigByName<Common::Config::ConfUIScenePreLoad>(
        "ui_scene_config");
}

// Its figures are in a pool.
void GiveFiguresBack(const Ref<Object>& scene) {
    if (const Ref<UISceneBase> base = scene->GetComponent<UISceneBase>())
        base->DestroyEntityObj();
}

}

void OmbrinUISceneManager::OnInit() {
    m_uiSceneRoot = Object::Find("UISceneRoot");
    if (!m_uiSceneRoot) {
        m_uiSceneRoot = Object::Create("UISceneRoot");
        m_uiSceneRoot->Persist();
        m_uiSceneRoot->GetTransform().SetPosition(RootPlace);
    }
    ClientEventManager::GetInstance().RegisterEvent(
        Common::ClientEvent::CE_UIScenePanelLoad_End,
        engine::Bind<&OmbrinUISceneManager::OnUIScenePanelLoadComplete>(this));
    Common::ResourceManager::SetCacheOwner(Common::ECacheOwner::InterfaceScenes,
                                           engine::Delegate<void(bool)>(Bind(this, [this](bool) { ClearObj(); })));
    PreLoadUIScene();
    isInited = true;
}

void OmbrinUISceneManager::PreLoadUIScene() {
    const auto* const kept = KeptScenes();
    if (s_DisablePreload || !kept)
        return;
    for (const std::string& name : kept->scenename()) {
        if (name.empty())
            break;
        Bring(name);
    }
}

InterfaceScene& OmbrinUISceneManager::Bring(const std::string& bgName) {
    const bool isKnown = m_scenes.Find(bgName) != nullptr;
    if (!isKnown)
        Destroy(m_scenes.MakeRoom(static_cast<std::size_t>(std::max<int>(MAXSCENE, 1))));
    m_scenes.Use(bgName);
    // It may be there before this returns.
    if (!isKnown)
        UIResManager::GetInstance().LoadScenePanel(bgName, engine::Bind<&OmbrinUISceneManager::OnUISceneLoaded>(this));
    // Whoever wants one means to see it, also when scripts had switched all off.
    SetMUISceneRoot(true);
    return m_scenes.Use(bgName);
}

void OmbrinUISceneManager::OnUISceneLoaded(const std::string& bgName, const Ref<Object>& object) {
    InterfaceScene* const scene = m_scenes.Find(bgName);
    if (!object) {
        // The next panel that wants it has it loaded again.
        UIResManager::GetInstance().DestroyPrefab(bgName);
        if (scene)
            m_scenes.Forget(bgName);
        return;
    }
    if (!scene || scene->object) {
        object->Destroy();
        return;
    }
    object->GetTransform().SetParent(&m_uiSceneRoot->GetTransform());
    scene->object = object;
    Settle();
}

void OmbrinUISceneManager::LoadUISceneBg(const std::string& bgName, const std::string& panelName) {
    if (bgName.empty())
        return;
    m_scenes.Add({.scene = bgName, .panel = panelName});
    InterfaceScene& scene = Bring(bgName);
    scene.selection = {};
    m_scenes.Current()->isSeenFirst = scene.object != nullptr;
    Settle();
}

void OmbrinUISceneManager::OnUIScenePanelLoadComplete(const ClientEvent& event) {
    m_scenes.PanelIsReady(event.GetParameter<std::string>(0));
    Settle();
}

void OmbrinUISceneManager::DropUISceneBg(const std::string& panelName) {
    End(m_scenes.Release(panelName));
    Settle();
}

void OmbrinUISceneManager::PreviewWardrobeScene(const std::string& bgName) {
    const SceneRegistry::Hold* const current = m_scenes.Current();
    if (bgName.empty() || !current || current->scene == bgName)
        return;
    const std::string panel = current->panel;
    const std::vector<std::string> ended = m_scenes.EndPreview();
    SceneRegistry::Hold* own = m_scenes.Current();
    if (own && own->scene == bgName && own->panel == panel) {
        own->isTold = false;
    } else {
        m_scenes.Add({.scene = bgName, .panel = panel, .isPreview = true, .isPanelReady = true});
        Bring(bgName).selection = {};
    }
    End(ended);
    Settle();
}

void OmbrinUISceneManager::End(const std::vector<std::string>& scenes) {
    for (const std::string& name : scenes) {
        InterfaceScene* const scene = m_scenes.Find(name);
        if (!scene || m_scenes.IsHeld(name))
            continue;
        scene->selection = {};
        const Ref<Object> object = scene->object;
        if (const Ref<SceneGuest> guest = object ? object->GetComponent<SceneGuest>() : Ref<SceneGuest>())
            guest->PanelsClosed();
    }
}

void OmbrinUISceneManager::Settle() {
    ShowCurrent();
    SceneRegistry::Hold* const current = m_scenes.Current();
    if (!current || !current->isPanelReady || current->isTold || !GetMulPlayerUIScene(current->scene))
        return;
    current->isTold = true;
    const std::string panel = current->panel;
    CreateModel();
    ClientEventManager::RaiseInLua(Common::ClientEvent::CE_UISceneLoad_End, {panel});
}

void OmbrinUISceneManager::ShowCurrent() {
    const SceneRegistry::Hold* const current = m_scenes.Current();
    const bool isSeen = current && (current->isPanelReady || current->isSeenFirst);
    const Ref<Object> seen = isSeen ? GetMulPlayerUIScene(current->scene) : Ref<Object>();
    for (const Ref<Object>& object : m_scenes.Objects()) {
        if (object && object != seen)
            object->SetActive(false);
    }
    if (seen && !seen->IsActive()) {
        m_isOff = false;
        m_uiSceneRoot->SetActive(true);
        seen->SetActive(true);
    }
    m_isShown = static_cast<bool>(seen);
    HideWorld();
}

void OmbrinUISceneManager::HideWorld() {
    const bool isHidden = m_isShown && !m_isOff;
    CameraControl::Tell<&CameraControl::HideWorld>(EWorldHider::InterfaceScene, isHidden);
    engine::Environment::HideFog(isHidden && !m_isFogShown);
}

void OmbrinUISceneManager::ShowFog(bool isShown) {
    m_isFogShown = isShown;
    HideWorld();
}

void OmbrinUISceneManager::SetMUISceneRoot(bool active) {
    if (!m_uiSceneRoot)
        return;
    m_uiSceneRoot->SetActive(active);
    m_isOff = !active;
    HideWorld();
}

void OmbrinUISceneManager::SetMUISceneRootByAvatar(bool active) {
    if (m_uiSceneRoot)
        m_uiSceneRoot->SetActive(active);
}

std::string OmbrinUISceneManager::GetCurBgName() {
    const SceneRegistry::Hold* const current = m_scenes.Current();
    return current ? current->scene : std::string();
}

Ref<Object> OmbrinUISceneManager::GetActiveUIScene() {
    ShowCurrent();
    return m_isShown ? m_scenes.CurrentScene()->object : Ref<Object>();
}

Ref<Object> OmbrinUISceneManager::GetMulPlayerUIScene(const std::string& sceneName) {
    const InterfaceScene* const scene = m_scenes.Find(sceneName);
    return scene ? scene->object : Ref<Object>();
}

void OmbrinUISceneManager::ClearObj() {
    const auto* const kept = KeptScenes();
    if (!kept)
        return;
    Destroy(m_scenes.TakeIdle({kept->scenename().begin(), kept->scenename().end()}));
}

void OmbrinUISceneManager::Destroy(std::vector<InterfaceScene> scenes) {
    for (const InterfaceScene& scene : scenes) {
        if (scene.object)
            scene.object->SetActive(false);
        // This ends a load that is still running, too.
        UIResManager::GetInstance().DestroyPrefab(scene.name);
        if (scene.object)
            scene.object->Destroy();
    }
}

// What stands in the scene.

ModelSelection& OmbrinUISceneManager::Selection() {
    InterfaceScene* const scene = m_scenes.CurrentScene();
    return scene ? scene->selection : (m_noSelection = {});
}

void OmbrinUISceneManager::Select(ModelSelection selection) {
    Selection() = std::move(selection);
    CreateModel();
}

void OmbrinUISceneManager::CreateModel() {
    if (const Ref<Object> scene = GetActiveUIScene())
        CreateSceneModel(*scene, Selection());
}

void OmbrinUISceneManager::Show3DModel(int entityEnum, std::int32_t entityId, std::int32_t attachFxId, bool isForce,
                                       std::int32_t occupation) {
    const ModelSelection& present = Selection();
    const auto kind = static_cast<ModleEntityType>(entityEnum);
    const bool isSame = present.kind == kind && present.id == entityId && present.attachFxId == attachFxId;
    const bool isSameWeapon = kind == ModleEntityType::GodWeapon && entityId == present.shownWeaponId;
    if ((isSame && !isForce) || isSameWeapon)
        return;
    Select({.kind = kind, .id = entityId, .attachFxId = attachFxId, .occupation = occupation});
}

void OmbrinUISceneManager::ShowFashionModel(std::int32_t weaponId, std::int32_t dressId, std::int32_t occupation) {
    Select({.kind = ModleEntityType::Fashion, .occupation = occupation, .godWeaponId = weaponId, .dressId = dressId});
}

void OmbrinUISceneManager::ShowCreatureModel(int index, std::int32_t sheetID, int modleEntityType) {
    Select({.kind = static_cast<ModleEntityType>(modleEntityType), .creatureId = sheetID, .slot = index});
}

void OmbrinUISceneManager::ShowGodWeaponModel(std::int32_t weaponId, float showtime, const std::string& effect,
                                              bool statue, std::int32_t scene_camer_id) {
    if (weaponId == Selection().shownWeaponId)
        return;
    Select({.kind = statue ? ModleEntityType::GodWeaponShow : ModleEntityType::GodWeaponChange,
            .id = weaponId,
            .cameraId = scene_camer_id,
            .effect = effect,
            .delay = showtime,
            .isWon = statue});
}

void OmbrinUISceneManager::ShowMultipModel(std::int32_t weaponId, int style, std::int32_t dressId,
                                           std::int32_t weaponType, int index) {
    Select({.kind = ModleEntityType::Multiple,
            .slot = index,
            .godWeaponId = weaponId,
            .style = style,
            .dressId = dressId,
            .weaponLook = weaponType});
}

void OmbrinUISceneManager::ShowMarryModel(int marryType, std::int32_t weaponId, int style, std::int32_t dressId,
                                          std::int32_t weaponType, std::int32_t npcId) {
    Select({.kind = ModleEntityType::Marry,
            .godWeaponId = weaponId,
            .style = style,
            .dressId = dressId,
            .weaponLook = weaponType,
            .marryType = marryType,
            .marryNpcId = npcId});
}

void OmbrinUISceneManager::ShowPlayerModel(std::int32_t weaponId, int style, std::int32_t dressId,
                                           std::int32_t weaponType, bool canRotate, std::int32_t occu) {
    Select({.kind = ModleEntityType::Player,
            .occupation = occu,
            .canRotate = canRotate,
            .godWeaponId = weaponId,
            .style = style,
            .dressId = dressId,
            .weaponLook = weaponType});
}

void OmbrinUISceneManager::ShowPlayerWithWingModel(std::int32_t weaponId, int style, std::int32_t dressId,
                                                   std::int32_t weaponType, std::int32_t wingId, bool canRotate,
                                                   std::int32_t occu) {
    Select({.kind = ModleEntityType::PlayerWithWing,
            .id = wingId,
            .occupation = occu,
            .canRotate = canRotate,
            .godWeaponId = weaponId,
            .style = style,
            .dressId = dressId,
            .weaponLook = weaponType});
}

void OmbrinUISceneManager::ClearActorInstance() {
    Selection().shownWeaponId = 0;
    if (const Ref<Object> scene = GetActiveUIScene())
        GiveFiguresBack(scene);
}

const CfgUISceneCameraInfo* OmbrinUISceneManager::GetCameraParams(ModleEntityType modleType, std::int32_t cameraId,
                                                                  std::int32_t occupation) {
    const auto* const sheet = Common::FindSheet<CfgUISceneCameraSheet>(cameraId);
    const SceneRegistry::Hold* const current = m_scenes.Current();
    if (!sheet || sheet->list().empty())
        return nullptr;
    if (sheet->list_size() == 1)
        return &sheet->list(0);
    for (const CfgUISceneCameraInfo& info : sheet->list()) {
        const bool isForScene = info.bg_name().empty() || !current || info.bg_name() != current->scene;
        const bool isForPanel = current ? info.panelname() == current->panel : info.panelname().empty();
        if (isForScene && isForPanel && info.modeltype() == static_cast<int>(modleType) &&
            (info.occupation() == 0 || info.occupation() == occupation))
            return &info;
    }
    return nullptr;
}

void OmbrinUISceneManager::DoUpdate(float frameTime) {
    // Scripts and scene changes show the world without asking.
    if (m_isShown)
        HideWorld();
    std::optional<float>& left = Selection().untilShown;
    if (!left || (*left -= frameTime) > 0)
        return;
    left.reset();
    const ModelSelection selection = Selection();
    if (const Ref<UISceneBase> base = Current<UISceneBase>())
        base->InstanceAnim(selection.isWon, selection.animation);
}

}
