/*
 * Lays additions over an object tree and gives back the result. Extended replaces plain members,
 * merges components by type, changes the objects that "at" names, and last appends new children.
 * ChangeAt finds such an object and calls Extended on it again, so additions can nest.
 */
#include "tools/packer/Extend.h"

using namespace engine;

namespace {

void SetMembers(Json& to, const Json& from, std::initializer_list<std::string_view> but) {
    for (const auto& [name, value] : from.Fields()) {
        if (std::find(but.begin(), but.end(), name) == but.end())
            to.Set(name, value);
    }
}

Json WithComponents(const Json& base, const Json& additions) {
    Json::List components = base.Items();
    for (const Json& addition : additions.Items()) {
        // An addition whose type was pushed a moment ago is found here too, so the second merges
        // into the first.
        const auto known = std::find_if(components.begin(), components.end(),
                                        [&](const Json& one) { return one["type"] == addition["type"]; });
        if (known == components.end()) {
            components.push_back(addition);
            continue;
        }
        SetMembers(*known, addition, {"fields"});
        Json fields = (*known)["fields"];
        SetMembers(fields, addition["fields"], {});
        if (fields.Size() > 0)
            known->Set("fields", std::move(fields));
    }
    return components;
}

// Whether there is one.
bool ChangeAt(Json& object, std::string_view path, const auto& change) {
    if (path.empty()) {
        change(object);
        return true;
    }
    Json::List children = object["children"].Items();
    for (Json& child : children) {
        const std::string& name = child["name"].Text();
        // The slash test keeps "hips" from matching "hipster/hand". For "hips/spine" the rest is
        // "spine"; for "hips" it is empty, which ends the search.
        const bool isOnWay = path.starts_with(name) && (path.size() == name.size() || path[name.size()] == '/');
        if (!isOnWay || !ChangeAt(child, path.substr(std::min(name.size() + 1, path.size())), change))
            continue;
        // The children are a copy, so a change reaches the tree only when they are put back here.
        object.Set("children", std::move(children));
        return true;
    }
    return false;
}

}

Json Extended(Json base, const Json& additions, const std::function<void(std::string_view)>& complain) {
    SetMembers(base, additions, {"from", "at", "components", "children"});
    if (additions.Has("components"))
        base.Set("components", WithComponents(base["components"], additions["components"]));
    // This comes before the new children are appended, so these paths cannot lead to them.
    for (const auto& [path, changes] : additions["at"].Fields()) {
        if (!ChangeAt(base, path, [&](Json& object) { object = Extended(std::move(object), changes, complain); }))
            complain(path);
    }
    if (additions.Has("children")) {
        Json::List children = base["children"].Items();
        children.insert(children.end(), additions["children"].Items().begin(), additions["children"].Items().end());
        base.Set("children", std::move(children));
    }
    return base;
}
