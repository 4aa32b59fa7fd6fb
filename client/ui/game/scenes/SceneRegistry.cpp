/*
 * Keeps scenes in the order of their use and, apart from them, the holds that panels have on them;
 * the two lists meet only by scene name. Use moves a scene to the back, so Take, which walks from
 * the front, comes to the longest unused ones first and passes over those with a hold. What it
 * takes leaves the list and belongs to the caller.
 */
#include "client/ui/game/scenes/SceneRegistry.h"

namespace Ombrin {

InterfaceScene* SceneRegistry::Find(std::string_view scene) {
    const auto found = std::ranges::find(m_scenes, scene, &InterfaceScene::name);
    return found != m_scenes.end() ? &*found : nullptr;
}

InterfaceScene& SceneRegistry::Use(const std::string& scene) {
    const auto found = std::ranges::find(m_scenes, scene, &InterfaceScene::name);
    if (found == m_scenes.end())
        return m_scenes.emplace_back(InterfaceScene{scene, {}, {}});
    // Splicing moves the list node itself, so pointers that Find gave out stay valid.
    m_scenes.splice(m_scenes.end(), m_scenes, found);
    return m_scenes.back();
}

template <class Which>
std::vector<InterfaceScene> SceneRegistry::Take(Which which) {
    std::vector<InterfaceScene> taken;
    for (auto scene = m_scenes.begin(); scene != m_scenes.end();) {
        if (!IsHeld(scene->name) && which(*scene)) {
            taken.push_back(std::move(*scene));
            scene = m_scenes.erase(scene);
        } else {
            ++scene;
        }
    }
    return taken;
}

void SceneRegistry::Forget(const std::string& scene) {
    m_scenes.remove_if([&scene](const InterfaceScene& each) { return each.name == scene; });
}

// The size is read anew for each scene: with limit 3 and four scenes that nobody holds, two go and
// two stay. Held scenes can keep it at the limit or above.
std::vector<InterfaceScene> SceneRegistry::MakeRoom(std::size_t limit) {
    return Take([this, limit](const InterfaceScene&) { return m_scenes.size() >= limit; });
}

std::vector<InterfaceScene> SceneRegistry::TakeIdle(const std::set<std::string>& kept) {
    return Take([&kept](const InterfaceScene& scene) { return !kept.contains(scene.name); });
}

std::vector<engine::Ref<engine::Object>> SceneRegistry::Objects() const {
    std::vector<engine::Ref<engine::Object>> objects;
    for (const InterfaceScene& scene : m_scenes) {
        if (scene.object)
            objects.push_back(scene.object);
    }
    return objects;
}

SceneRegistry::Hold& SceneRegistry::Add(Hold hold) {
    // An earlier hold of the same pair goes first, so the new one lands at the back, becomes the
    // current one and starts with its own flags.
    std::erase_if(m_holds, [&hold](const Hold& each) { return each.scene == hold.scene && each.panel == hold.panel; });
    return m_holds.emplace_back(std::move(hold));
}

bool SceneRegistry::IsHeld(std::string_view scene) const {
    return std::ranges::any_of(m_holds, [scene](const Hold& hold) { return hold.scene == scene; });
}

template <class Which>
std::vector<std::string> SceneRegistry::EndHolds(Which which) {
    std::vector<std::string> released;
    for (const Hold& hold : m_holds) {
        if (which(hold))
            released.push_back(hold.scene);
    }
    std::erase_if(m_holds, which);
    // Asked only after the holds are gone: a scene that another panel still holds drops out here.
    std::erase_if(released, [this](const std::string& scene) { return IsHeld(scene); });
    return released;
}

std::vector<std::string> SceneRegistry::Release(const std::string& panel) {
    return EndHolds([&panel](const Hold& hold) { return hold.panel == panel; });
}

std::vector<std::string> SceneRegistry::EndPreview() {
    return EndHolds([](const Hold& hold) { return hold.isPreview; });
}

void SceneRegistry::PanelIsReady(const std::string& panel) {
    for (Hold& hold : m_holds) {
        if (hold.panel == panel)
            hold.isPanelReady = true;
    }
}

}
