/*
 * Loads each cutscene once and keeps its single inactive object for all who ask. The first request
 * starts the load and later ones join its waiting list; OnCutsceneResLoaded builds the object and
 * answers them together. After that, requests are answered at once from the entry. Entries leave
 * through DestoryCutscene, the sweep or Clear, which destroy the object too.
 */
#include "client/resources/typed/CinemaResManager.h"

#include "client/resources/loading/ResourceManager.h"

namespace Ombrin::Common::Resource {

using engine::Bind;
using engine::Ref;

void CinemaResManager::OnInit() {
    ResourceManager::SetCacheOwner(ECacheOwner::Cutscenes, Bind(this, [this](bool) { ClearAllUselessRes(); }));
}

engine::Transform& CinemaResManager::rootTransform() {
    // Made on first use and persisted, so the cutscenes below it outlast a change of scene.
    if (!m_rootTransform) {
        const Ref<engine::Object> root = engine::Object::Create("Cinema_Root");
        root->Persist();
        m_rootTransform = root->GetTransform();
    }
    return *m_rootTransform;
}

void CinemaResManager::LoadCutsceneRes(const std::string& cutsceneName, const CinemaResComplete& callback) {
    if (cutsceneName.empty()) {
        CallGuarded(callback, cutsceneName, Ref<CutsceneRoot>());
        return;
    }
    Cutscene& cutscene = m_cutscenes[cutsceneName];
    // Done without info means that the load failed. The caller gets an absent cutscene, and no new
    // load starts until the entry is removed.
    if (cutscene.info || (cutscene.task && cutscene.task->isDone())) {
        CallGuarded(callback, cutsceneName, cutscene.info);
        return;
    }
    // Joined before the load starts, so that one which finishes at once already finds this
    // callback.
    cutscene.Join(callback);
    if (!cutscene.task)
        cutscene.task = StartLoading(
            cutsceneName, EBundleType::EBundle_Cinema, EAssetType::EAsset_Cinema,
            Bind(this, [this, cutsceneName](AssetResource& main) { OnCutsceneResLoaded(cutsceneName, main); }));
}

void CinemaResManager::OnCutsceneResLoaded(const std::string& key, AssetResource& resource) {
    Cutscene& cutscene = m_cutscenes[key];
    // The local reference serves all callbacks, even if one of them destroys the cutscene and its
    // entry goes.
    const Ref<CutsceneRoot> info = cutscene.info = Make(key, resource);
    for (const CinemaResComplete& callback : cutscene.TakeWaiting())
        CallGuarded(callback, key, info);
}

Ref<CutsceneRoot> CinemaResManager::Make(const std::string& key, const AssetResource& resource) {
    const Ref<engine::Object> made = resource.Instantiate<engine::Object>();
    if (!made)
        return {};
    made->SetName(key);
    made->GetTransform().SetParent(&rootTransform());
    // Kept inactive so that nothing plays before somebody shows it.
    made->SetActive(false);
    const Ref<CutsceneRoot> info = made->GetComponent<CutsceneRoot>();
    if (!info) {
        engine::LogError("剧情资源错误，没有挂接CutsceneInfo：{0}", key);
        // Without the component nobody could find the object again, and it would stay below the
        // root.
        made->DestroyNow();
    }
    return info;
}

void CinemaResManager::Cutscene::Destroy() {
    if (info)
        info->GetObject().DestroyNow();
}

void CinemaResManager::DestoryCutscene(const std::string& key) {
    // An unknown key does nothing.
    if (const auto entry = m_cutscenes.extract(key))
        entry.mapped().Destroy();
}

void CinemaResManager::ClearAllUselessRes() {
    // The map is emptied first and those to keep are put back. A failed load has neither waiting
    // callbacks nor info, so it is dropped here and can be tried again.
    for (auto& [name, cutscene] : std::exchange(m_cutscenes, {})) {
        if (!cutscene.waiting.empty() || (cutscene.info && cutscene.info->isShown))
            m_cutscenes.emplace(name, std::move(cutscene));
        else
            cutscene.Destroy();
    }
}

void CinemaResManager::Clear() {
    // Also takes what is shown or still loading; callbacks that wait are dropped without an
    // answer.
    for (auto& [name, cutscene] : std::exchange(m_cutscenes, {}))
        cutscene.Destroy();
}

}
