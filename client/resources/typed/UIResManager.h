#pragma once

#include "client/resources/typed/SharedLoad.h"
#include "client/resources/typed/SpriteAtlas.h"
#include "engine/ui/Text.h"

namespace Ombrin::Common::Resource {

// What the interface shows: panels, the panels of its 3D scenes, sprite atlases and fonts by name; icons, which live
// just long enough to be copied into an atlas; and textures, which are counted. Whatever can't be loaded is delivered
// as absent.
class UIResManager : public VessorSingleton<UIResManager> {
    template <class T>
    using Callback = engine::Delegate<void(const std::string& name, const engine::Ref<T>&)>;

public:
    using PreloadCallback = engine::Delegate<void(const std::string& name, AssetResource&)>;
    using ObjectCallback = Callback<engine::Object>;
    using TextureCallback = Callback<engine::Texture>;
    using AtlasCallback = Callback<SpriteAtlas>;
    using FontCallback = Callback<engine::Font>;
    using IconCallback = engine::Delegate<void(const engine::Ref<engine::Texture>&, bool isFinal)>;

    // Each of these loads once a name, and stays until DestroyPrefab. An object is a new copy, inactive and called like
    // its panel.
    void PreloadUIPrefab(const std::string& panelName, const PreloadCallback& callBack = {});
    void LoadUIPanel(const std::string& panelName, const ObjectCallback& callBack);
    void LoadScenePanel(const std::string& scenePanelName, const ObjectCallback& callBack);
    void LoadSpriteAtlas(const std::string& atlasName, const AtlasCallback& callback);
    void LoadFont(const std::string& fontName, const FontCallback& callback);
    // Gives the text its font first.
    void LoadChangeFont(const std::string& fontName, const FontCallback& callback,
                        const engine::Ref<engine::Text>& text);
    void DestroyPrefab(const std::string& prefabName) { m_prefabLoadingTasks.erase(prefabName); }

    // "sword" is the texture "icon/sword".
    void LoadIcon(const std::string& iconName, const IconCallback& callback);

    // Each call counts one user of the texture, who leaves with RemoveRawImageResRef. What has none goes with the next
    // ClearAllUselessRes.
    void LoadTexture(const std::string& texKey, const TextureCallback& callback, bool isLoading = false);
    void RemoveRawImageResRef(const std::string& resKey);
    void RemoveTexResRef(const std::string& texName, const std::string& folder);
    void ClearAllUselessRes();

protected:
    void OnInit() override;

private:
    // What a caller of the first kind wants.
    struct FontWish {
        FontCallback callback;
        engine::Ref<engine::Text> text;
        friend bool operator==(const FontWish&, const FontWish&) = default;
    };
    using Wish = std::variant<PreloadCallback, ObjectCallback, AtlasCallback, FontWish>;
    struct UITexResInfo : SharedLoad<TextureCallback> {
        engine::Ref<engine::Texture> m_texture;
        int m_refCount = 0;
    };

    void Load(EBundleType type, const std::string& name, Wish wish);
    void OnPrefabLoaded(const std::string& name, AssetResource& resource);
    static void Deliver(const std::string& name, AssetResource& resource, const Wish& wish);

    void OnIconLoaded(const std::string& iconPath, AssetResource& resource);
    engine::Task DisposeIconLoadingTask(std::string iconPath);
    void OnTextureLoaded(const std::string& texKey, AssetResource& resource);

    std::map<std::string, SharedLoad<Wish>> m_prefabLoadingTasks;
    std::map<std::string, SharedLoad<IconCallback>> m_iconLoadingTasks;
    std::map<std::string, UITexResInfo> m_texResTemplates;
};

}
