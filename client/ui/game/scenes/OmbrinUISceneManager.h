#pragma once

#include "client/core/base/ClientEventManager.h"
#include "client/core/base/SingleManager.h"
#include "client/ui/game/scenes/SceneRegistry.h"
#include "engine/base/Setting.h"
#include "schema/config/ui_scene.pb.h"

namespace Ombrin {

// The 3D scenes behind panels: loads them, shows the one of the panel that was opened last, and hides the world behind
// it. Panels choose what stands in it.
//
//     panel opens -> LoadUISceneBg -> panel and scene are there -> scripts hear event 2007 -> Show3DModel ...
class OmbrinUISceneManager : public BaseSingle<OmbrinUISceneManager> {
    template <class T>
    using Ref = engine::Ref<T>;

public:
    // By the device's level: no scenes are loaded ahead, and how many are kept.
    static inline engine::Setting<bool> s_DisablePreload{false};
    static inline engine::Setting<int> MAXSCENE{5};

    // A panel holds its scene from its opening to its closing, and one more while it shows that as a preview.
    void LoadUISceneBg(const std::string& bgName, const std::string& panelName);
    void DropUISceneBg(const std::string& panelName);
    void PreviewWardrobeScene(const std::string& bgName);
    // Scenes that no panel holds go, but for those that the configuration keeps.
    void ClearObj();

    // Empty while no panel has one.
    std::string GetCurBgName();
    // Absent while it is not seen.
    Ref<engine::Object> GetActiveUIScene();
    // Any that is loaded.
    Ref<engine::Object> GetMulPlayerUIScene(const std::string& sceneName);
    // What the scene that is seen has of this kind: UISceneBase, or one of its own.
    template <class T>
    Ref<T> Current() {
        const Ref<engine::Object> scene = GetActiveUIScene();
        return scene ? scene->GetComponent<T>() : Ref<T>();
    }

    // Hides all scenes, so that the world is seen. The second leaves the world as it is.
    void SetMUISceneRoot(bool active);
    void SetMUISceneRootByAvatar(bool active);
    // The present scene shows the world, through a camera of its own.
    void ShowFog(bool isShown);

    // What stands in the present scene. Each call builds it anew, unless it says otherwise. See ModelSelection.
    void Show3DModel(int entityEnum, std::int32_t entityId, std::int32_t attachFxId, bool isForce,
                     std::int32_t occupation);
    void ShowFashionModel(std::int32_t weaponId, std::int32_t dressId, std::int32_t occupation);
    void ShowCreatureModel(int index, std::int32_t sheetID, int modleEntityType);
    // Not for the weapon that is there already.
    void ShowGodWeaponModel(std::int32_t weaponId, float showtime, const std::string& effect, bool statue,
                            std::int32_t scene_camer_id);
    void ShowMultipModel(std::int32_t weaponId, int style, std::int32_t dressId, std::int32_t weaponType, int index);
    void ShowMarryModel(int marryType, std::int32_t weaponId, int style, std::int32_t dressId, std::int32_t weaponType,
                        std::int32_t npcId);
    void ShowPlayerModel(std::int32_t weaponId, int style, std::int32_t dressId, std::int32_t weaponType,
                         bool canRotate, std::int32_t occu);
    void ShowPlayerWithWingModel(std::int32_t weaponId, int style, std::int32_t dressId, std::int32_t weaponType,
                                 std::int32_t wingId, bool canRotate, std::int32_t occu);
    void ClearActorInstance();

    // How the present panel sees a figure of that kind. None without a fitting entry.
    const Common::Config::CfgUISceneCameraInfo* GetCameraParams(ModleEntityType modleType, std::int32_t cameraId,
                                                                std::int32_t occupation);

    void OnInit() override;
    void DoUpdate(float frameTime) override;
    void OnReConnect() override { ClearObj(); }
    void Clear() override { ClearObj(); }

private:
    using ClientEvent = Common::ClientEvent::ClientEvent;

    void PreLoadUIScene();
    InterfaceScene& Bring(const std::string& bgName);
    void OnUISceneLoaded(const std::string& bgName, const Ref<engine::Object>& object);
    void OnUIScenePanelLoadComplete(const ClientEvent& event);
    // Shows what is current now, and tells scripts once it is complete.
    void Settle();
    void ShowCurrent();
    void HideWorld();
    void End(const std::vector<std::string>& scenes);
    static void Destroy(std::vector<InterfaceScene> scenes);
    // Of the present scene; one that nobody sees without one.
    ModelSelection& Selection();
    void Select(ModelSelection selection);
    void CreateModel();

    SceneRegistry m_scenes;
    Ref<engine::Object> m_uiSceneRoot;
    bool m_isShown = false, m_isFogShown = false;
    // Scripts have switched all scenes off.
    bool m_isOff = false;
    ModelSelection m_noSelection;
};

}
