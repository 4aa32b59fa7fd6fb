/*
 * Loads a scene's listed effects by name, hangs them on their objects, and thins out LOD groups
 * for weaker devices. StartDynamicLoadNode passes each usable entry to StartLoadFx, which plays
 * the effect and records it in m_fxInstanceList; ClearAllResRef later hands the recorded ones to
 * the cache. The LOD methods share no state with the effects and change the scene's objects for
 * good.
 */
#include "client/world/scene/NodeLevelInfo.h"

#include "client/characters/effects/FxManager.h"
#include "client/config/CurrentScene.h"
#include "client/core/base/OmbrinGame.h"

namespace Ombrin {

using Common::FxInstance;
using Common::FxManager;
using engine::LodGroup;
using engine::Ref;
using engine::Renderer;
using engine::Transform;

namespace {

// Works on a copy, so the caller's level stays as it was, and an empty result means that nothing
// in it is left to show.
std::vector<Ref<Renderer>> Living(std::vector<Ref<Renderer>> renderers) {
    std::erase(renderers, nullptr);
    return renderers;
}

// The entries are used without a null check, so lists have to go through Living first.
void Move(const std::vector<Ref<Renderer>>& renderers, Transform& to) {
    for (const Ref<Renderer>& renderer : renderers)
        renderer->GetTransform().SetParent(&to);
}

}

void NodeLevelInfo::StartDynamicLoadNode() {
    for (auto info = fx_list.rbegin(); info != fx_list.rend(); ++info) {
        if (info->m_obj)
            StartLoadFx(*info);
    }
}

void NodeLevelInfo::StartLoadFx(const SceneFxInfo& info) {
    const Ref<FxInstance> fx =
        FxManager::GetInstance().GetFxInstance(info.m_FxName, Common::EFxType::EFx_Scene, info.m_obj->Layer());
    if (!fx)
        return;
    // Recorded before it has loaded, so that ClearAllResRef also hands back an effect that is
    // still on its way.
    m_fxInstanceList.push_back(fx);
    fx->Play();
    // The parent comes first, because the local place counts from it: zero and no rotation then
    // put the effect exactly on its object.
    fx->GetTransform().SetParent(&info.m_obj->GetTransform());
    fx->GetTransform().SetLocalPlace(engine::Vector3(0), engine::NoRotation);
    if (FxInstance::s_enable_fx_visable)
        fx->AddLoadedCallback(engine::Bind<&NodeLevelInfo::OnFxLoaded>());
}

// An effect whose key is in the scene's list is played without being registered through
// AddSceneFxVisiable.
void NodeLevelInfo::OnFxLoaded(FxInstance& fx) {
    if (!fx.fx_setting())
        return;
    const auto& always = CurrentScene().client().disable_fx_visiable();
    if (std::ranges::find(always, fx.Key()) == always.end())
        fx.fx_setting()->AddSceneFxVisiable();
    fx.Play();
}

void NodeLevelInfo::ClearAllResRef() {
    // The member is emptied before the loop, so a later call, such as the one from Destroyed,
    // can't cache the same effects twice.
    for (const Ref<FxInstance>& fx : std::exchange(m_fxInstanceList, {}))
        FxManager::GetInstance().AddCache(fx);
}

void NodeLevelInfo::Destroyed() {
    if (OmbrinGame::is_playing)
        ClearAllResRef();
}

void NodeLevelInfo::DisposeAllLODGroup(EDeviceLevel levelType) const {
    if (levelType < EDeviceLevel::Zhong)
        return;
    for (const Ref<LodGroup>& group : GetObject().GetComponentsInChildren<LodGroup>(engine::Search::WithInactive)) {
        // One may stand below another.
        if (group)
            levelType == EDeviceLevel::Zhong ? LODGroupDeleteHigh(*group) : LODGroupKeepLow(*group);
    }
}

void NodeLevelInfo::LODGroupDeleteHigh(LodGroup& group) {
    const std::vector<LodGroup::Level> levels = group.Levels();
    if (levels.size() < 2 || levels.front().renderers.empty())
        return;
    std::vector<LodGroup::Level> kept;
    // With heights 0.6, 0.3 and 0.1, where the middle level has only null renderers, kept ends up
    // with 0.1 alone.
    for (auto level = levels.begin() + 1; level != levels.end(); ++level) {
        if (const auto renderers = Living(level->renderers); !renderers.empty())
            kept.push_back({level->height, renderers});
    }
    // Nothing rougher could take over, so the finest level stays.
    if (kept.empty())
        return;
    // Moved before anything is destroyed: a kept renderer that hangs below one of the finest level
    // would otherwise go with it.
    for (const LodGroup::Level& level : kept)
        Move(level.renderers, group.GetTransform());
    for (const Ref<Renderer>& renderer : Living(levels.front().renderers))
        renderer->GetObject().DestroyNow();
    // A single level leaves nothing to choose by distance, so only the group component goes and
    // its renderers stay.
    if (kept.size() > 1)
        group.SetLevels(std::move(kept));
    else
        group.DestroyNow();
}

// Puts a new object with the same name, parent and local place where the group was, and saves the
// roughest usable level into it. What else hangs on the old object is destroyed with it, so the
// move has to come first.
void NodeLevelInfo::LODGroupKeepLow(LodGroup& group) {
    const std::vector<LodGroup::Level> levels = group.Levels();
    if (levels.size() < 2)
        return;
    Transform& place = group.GetTransform();
    const Ref<engine::Object> left = engine::Object::Create(group.GetObject().Name(), place.Parent());
    left->GetTransform().SetLocalPlace(place.LocalPosition(), place.LocalRotation(), place.LocalScale());
    // Goes from the roughest level towards the finest and stops at the first with a living
    // renderer. If there is none, the new object stays empty.
    for (auto level = levels.rbegin(); level != levels.rend(); ++level) {
        if (const auto renderers = Living(level->renderers); !renderers.empty()) {
            Move(renderers, left->GetTransform());
            break;
        }
    }
    group.GetObject().DestroyNow();
}

void NodeLevelInfo::SceneFxInfo::Fields(engine::FieldList& fields) {
    fields.Add("object", &SceneFxInfo::m_obj);
    fields.Add("fx", &SceneFxInfo::m_FxName);
}

void NodeLevelInfo::Fields(engine::FieldList& fields) {
    SceneNodes::Fields(fields);
    fields.Add("fx", &NodeLevelInfo::fx_list);
}

}
