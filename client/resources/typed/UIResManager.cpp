/*
 * Loads interface resources on request and lets requests for the same key share one load. Load,
 * LoadIcon and LoadTexture each work on a map of loads: the first request for a key starts the
 * task, later ones join its waiting list or are served from the finished task, and the matching
 * loaded handler empties the list and calls back. Lifetimes differ by map. Entries of Load stay
 * until DestroyPrefab or a failed load, icons go after a short delay, and textures go once their
 * count is zero and ClearAllUselessRes runs. Requests with an empty name are dropped without a
 * callback.
 */
#include "client/resources/typed/UIResManager.h"

#include "client/resources/loading/ResourceConst.h"
#include "client/resources/loading/ResourceManager.h"

namespace Ombrin::Common::Resource {

using engine::Bind;
using engine::Ref;
using engine::Texture;
using enum EBundleType;
using enum EAssetType;

namespace {

// In this time an icon is copied into its atlas.
constexpr double IconLife = 0.2;

}

void UIResManager::OnInit() {
    // The flag that comes with the call makes no difference. Only textures are swept here; panels,
    // atlases, fonts and icons stay as they are.
    ResourceManager::SetCacheOwner(ECacheOwner::InterfaceResources,
                                   engine::Delegate<void(bool)>(Bind(this, [this](bool) { ClearAllUselessRes(); })));
}

void UIResManager::PreloadUIPrefab(const std::string& panelName, const PreloadCallback& callBack) {
    Load(EBundle_UIPrefab, panelName, callBack);
}

void UIResManager::LoadUIPanel(const std::string& panelName, const ObjectCallback& callBack) {
    Load(EBundle_UIPrefab, panelName, callBack);
}

void UIResManager::LoadScenePanel(const std::string& scenePanelName, const ObjectCallback& callBack) {
    Load(EBundle_UIScenePanel, scenePanelName, callBack);
}

void UIResManager::LoadSpriteAtlas(const std::string& atlasName, const AtlasCallback& callback) {
    Load(EBundle_UIAtlas, atlasName, callback);
}

void UIResManager::LoadFont(const std::string& fontName, const FontCallback& callback) {
    Load(EBundle_Font, fontName, FontWish{callback, nullptr});
}

void UIResManager::LoadChangeFont(const std::string& fontName, const FontCallback& callback,
                                  const Ref<engine::Text>& text) {
    Load(EBundle_Font, fontName, FontWish{callback, text});
}

// The key is the name alone, without the type, so panels, atlases and fonts must not share a name:
// the second request would join the load of the first.
void UIResManager::Load(EBundleType type, const std::string& name, Wish wish) {
    if (name.empty())
        return;
    SharedLoad<Wish>& load = m_prefabLoadingTasks[name];
    if (load.task && load.task->isDone()) {
        if (const auto main = load.task->GetMainResource())
            Deliver(name, *main, wish);
        return;
    }
    // Joined before the task starts, so the wish is in the list however soon OnPrefabLoaded runs.
    load.Join(std::move(wish));
    if (!load.task)
        load.task = StartLoading(name, type, EAsset_UI,
                                 Bind(this, [this, name](AssetResource& main) { OnPrefabLoaded(name, main); }));
}

void UIResManager::OnPrefabLoaded(const std::string& name, AssetResource& resource) {
    // Taken out first, because DestroyPrefab erases the entry that holds them, and because a
    // callback may ask for the same name again while the loop runs.
    const std::vector<Wish> wishes = m_prefabLoadingTasks[name].TakeWaiting();
    // Whoever asks again may find that it has been downloaded.
    if (resource.isInvalid())
        DestroyPrefab(name);
    for (const Wish& wish : wishes)
        Deliver(name, resource, wish);
}

// Serves one wish according to the alternative that the variant holds. A main object of the wrong
// type still leads to the call, with an empty reference, so the caller learns that the load has
// ended.
void UIResManager::Deliver(const std::string& name, AssetResource& resource, const Wish& wish) {
    if (const auto* const preload = std::get_if<PreloadCallback>(&wish)) {
        engine::Guarded(preload->Name(), [&] { (*preload)(name, resource); });
    } else if (const auto* const opening = std::get_if<ObjectCallback>(&wish)) {
        // Checked before the copy is made, since without a callback nobody would take the new
        // object.
        if (!*opening)
            return;
        const auto main = resource.mainObject().As<engine::ObjectTemplate>();
        const Ref<engine::Object> object = main ? main->CopyInactive() : Ref<engine::Object>();
        if (object)
            object->SetName(name);
        CallGuarded(*opening, name, object);
    } else if (const auto* const atlas = std::get_if<AtlasCallback>(&wish)) {
        CallGuarded(*atlas, name, resource.Instantiate<SpriteAtlas>());
    } else if (const auto* const font = std::get_if<FontWish>(&wish); font && font->callback) {
        const Ref<engine::Font> loaded = resource.mainObject().As<engine::Font>();
        if (font->text)
            font->text->SetFont(loaded);
        CallGuarded(font->callback, name, loaded);
    }
}

void UIResManager::LoadIcon(const std::string& iconName, const IconCallback& callback) {
    if (iconName.empty())
        return;
    const std::string iconPath = std::string(ResourceConst::ResUIIconTex).append("/").append(iconName);
    SharedLoad<IconCallback>& load = m_iconLoadingTasks[iconPath];
    // Joins even when the task is done, because both branches below deliver through OnIconLoaded,
    // which serves the waiting list.
    load.Join(callback);
    if (!load.task)
        load.task =
            StartLoading(iconPath, EBundle_UIIcon, EAsset_Icon, Bind(this, [this, iconPath](AssetResource& main) {
                             // The delay counts from the end of the load. Requests within the next
                             // 0.2 seconds reuse this task; a later one finds no entry and loads
                             // anew.
                             StartTask(DisposeIconLoadingTask(iconPath));
                             OnIconLoaded(iconPath, main);
                         }));
    else if (load.task->isDone())
        OnIconLoaded(iconPath, *load.task->GetMainResource());
}

void UIResManager::OnIconLoaded(const std::string& iconPath, AssetResource& resource) {
    const Ref<Texture> texture = resource.Instantiate<Texture>();
    for (const IconCallback& callback : m_iconLoadingTasks[iconPath].TakeWaiting())
        CallGuarded(callback, texture, true);
}

// Takes the path by value, because the coroutine needs it after the wait, when the caller's string
// may be gone.
engine::Task UIResManager::DisposeIconLoadingTask(std::string iconPath) {
    co_await engine::Seconds(IconLife);
    m_iconLoadingTasks.erase(iconPath);
}

void UIResManager::LoadTexture(const std::string& texKey, const TextureCallback& callback, bool isLoading) {
    if (texKey.empty())
        return;
    UITexResInfo& info = m_texResTemplates[texKey];
    // Counted per call, before the result is known. Two calls for one key make 2; one release
    // leaves 1 and the texture stays, the second leaves 0 and the next sweep drops it.
    ++info.m_refCount;
    if (info.task && info.task->isDone()) {
        CallGuarded(callback, texKey, info.m_texture);
        return;
    }
    info.Join(callback);
    // The asset type is chosen by the call that starts the load; isLoading has no effect on calls
    // that join it.
    if (!info.task)
        info.task = StartLoading(texKey, EBundle_UIIcon, isLoading ? EAsset_LoadingTexture : EAsset_UITexture,
                                 Bind(this, [this, texKey](AssetResource& main) { OnTextureLoaded(texKey, main); }));
}

void UIResManager::OnTextureLoaded(const std::string& texKey, AssetResource& resource) {
    UITexResInfo& info = m_texResTemplates[texKey];
    const Ref<Texture> texture = info.m_texture = resource.Instantiate<Texture>();
    for (const TextureCallback& callback : info.TakeWaiting())
        CallGuarded(callback, texKey, texture);
}

void UIResManager::RemoveRawImageResRef(const std::string& resKey) {
    const auto found = m_texResTemplates.find(resKey);
    // An unknown key or a count of zero is ignored, so a surplus release cannot take the count
    // below zero and cancel out a later user.
    if (found != m_texResTemplates.end() && found->second.m_refCount > 0)
        --found->second.m_refCount;
}

void UIResManager::RemoveTexResRef(const std::string& texName, const std::string& folder) {
    // Must give the same key that LoadTexture got: folder "bag" and name "slot" release
    // "bag/slot", an empty folder releases "slot".
    RemoveRawImageResRef(folder.empty() ? texName : folder + "/" + texName);
}

void UIResManager::ClearAllUselessRes() {
    std::erase_if(m_texResTemplates, [](const auto& entry) { return entry.second.m_refCount <= 0; });
}

}
