#pragma once

#include "engine/base/Json.h"

// Object trees that begin with another one, so that a new export of a figure leaves what was added to it alone:
//
//     {"from": ":hero-figure", "name": "hero", "layer": "User",
//      "components": [{"type": "engine.Animator", "fields": {"culling": 1}}],
//      "at": {"body": {"components": [{"type": "engine.SkinnedRenderer", "fields": {"materials": [":cloth"]}}]},
//             "hips/spine/hand": {"children": [{"name": "weapon", "position": [0, 0.1, 0]}]}}}
//
// What is said of an object takes the place of what it has, a component's fields one by one; a component of a new type
// and children come in addition.

// `complain` is told each path that leads nowhere.
engine::Json Extended(engine::Json base, const engine::Json& additions,
                      const std::function<void(std::string_view path)>& complain);
