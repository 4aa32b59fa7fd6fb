/*
 * Finds the cheapest way between scenes with Dijkstra's algorithm, taking scenes as nodes and
 * portals as one-way links with a weight. GetProtalPath makes one Place for each scene of the
 * config and gives the start a weight of 0. Next and Leave then settle one scene after another
 * until none that was reached is left. The path is read backwards from the target. Places live
 * only for one search, but the portals in the result still belong to the config.
 */
#include "client/world/navigation/PortalManager.h"

#include "client/config/CurrentScene.h"
#include "client/config/XmlCfgManager.h"
#include "engine/base/Log.h"

namespace Portal {

namespace {

// A scene in a search.
struct Place {
    const Ombrin::Common::Config::CfgScenePortalInfo* scene;
    // Empty until some way here is known, so that an unreached scene is never taken for a cheap
    // one.
    std::optional<std::int32_t> weight = {};
    bool isSettled = false;
    // How one gets here.
    const CfgPortal* portal = nullptr;
    // Empty for the start, which ends the walk back. It points into the vector of places, which
    // must not grow once the search has begun.
    Place* from = nullptr;
};

Place* Find(std::vector<Place>& places, std::int32_t scene) {
    const auto found =
        std::ranges::find_if(places, [=](const Place& place) { return place.scene->scene_id() == scene; });
    return found == places.end() ? nullptr : &*found;
}

// The cheapest that was reached; among equals the first.
Place* Next(std::vector<Place>& places) {
    Place* next = nullptr;
    for (Place& place : places) {
        if (place.weight && !place.isSettled && (!next || *place.weight < *next->weight))
            next = &place;
    }
    return next;
}

void Leave(std::vector<Place>& places, Place& place) {
    // From now on its weight is final. That is right only while no portal has a negative weight.
    place.isSettled = true;
    for (const CfgPortal& portal : place.scene->portal()) {
        Place* const target = Find(places, portal.scene_id());
        if (!target) {
            engine::LogError("Scene ID : {0} don't exist, please check the config：scene_portal_config.xml",
                             portal.scene_id());
            return;
        }
        const std::int32_t weight = *place.weight + portal.weight();
        // An equal weight does not replace the way found first. With 3 to here and a portal of 4,
        // a target known at 9 drops to 7, while one at 7 stays as it is.
        if (target->isSettled || (target->weight && *target->weight <= weight))
            continue;
        target->weight = weight;
        target->portal = &portal;
        target->from = &place;
    }
}

}

std::string PortalPathInfo::ToString() const {
    std::string text = engine::Format("[SceneID:{0} isPorcessed:{1} weight:{2}]", sceneID, true, weight);
    for (const CfgPortal* const portal : cfgPortalList)
        text += engine::Format("\n Node ====> position:({0},{1},{2}) scene_id:{3}", portal->posx(), portal->posy(),
                               portal->posz(), portal->scene_id());
    return text;
}

void PortalManager::OnInit() {
    // Fetches the config ahead of the first search; ScenePortals would otherwise do it then.
    ScenePortals();
    isInited = true;
}

const PortalManager::Config& PortalManager::ScenePortals() {
    // Asks again on each call until the config is there. Until then an empty one stands in, and
    // searches find no way.
    if (!m_cfgScenePortalConfig)
        m_cfgScenePortalConfig =
            Ombrin::Common::XmlCfgManager::GetInstance().GetXmlConfigByName<Config>("scene_portal_config");
    return m_cfgScenePortalConfig ? *m_cfgScenePortalConfig : Config::default_instance();
}

std::optional<PortalPathInfo> PortalManager::GetProtalPath(std::int32_t targetSceneID) {
    return GetProtalPath(Ombrin::CurrentScene().id(), targetSceneID);
}

std::optional<PortalPathInfo> PortalManager::GetProtalPath(std::int32_t startSceneID, std::int32_t targetSceneID) {
    std::vector<Place> places;
    // All places are added before a pointer to any is taken, since a growing vector would move
    // them. The scenes are taken by reference because each Place keeps the address.
    for (const auto& scene : ScenePortals().scene())
        places.push_back({&scene});
    // An unknown start gives no place a weight. The search then ends at once and the warning below
    // follows.
    if (Place* const start = Find(places, startSceneID))
        start->weight = 0;
    else
        engine::LogError("Can't find the start node!!!");
    // Does not stop at the target but settles all that can be reached.
    while (Place* const place = Next(places))
        Leave(places, *place);

    const Place* const target = Find(places, targetSceneID);
    if (!target || !target->weight) {
        engine::LogWarning("Can't find the valid path!!! startSceneID:{0}    targetSceneID:{1}", startSceneID,
                           targetSceneID);
        return {};
    }
    PortalPathInfo path{targetSceneID, *target->weight, {}};
    // Goes from the target to the start, so each portal is put in front of those found before.
    // From 1 over 2 to 3, the portal to 3 goes in first and the one to 2 ahead of it. If start and
    // target are the same known scene, the list stays empty and the weight is 0, which still
    // counts as a path.
    for (const Place* place = target; place->from; place = place->from)
        path.cfgPortalList.insert(path.cfgPortalList.begin(), place->portal);
    return path;
}

}
