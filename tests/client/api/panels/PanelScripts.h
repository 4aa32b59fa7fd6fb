#pragma once

#include "client/api/panels/PanelFunctions.h"
#include "client/lua/binding/LuaState.h"
#include "engine/base/Log.h"
#include "tests/support/panels/PanelWorld.h"

#include <gtest/gtest.h>

// A panel for scripts to play with: P is its id, PM the panel manager, find(code, place) gives a widget's id, and `row`
// is the id of a part that was copied into "List".
class PanelScripts : public testing::Test {
protected:
    explicit PanelScripts(const std::string& widgets);
    ~PanelScripts() override { lua.Run({"BagPanel = nil"}, "=test"); }

    void Run(const std::string& script) { lua.Run({script}, "=test"); }
    // All results of an expression, or the first line of its error. Arrays are shown as their entries.
    std::string Show(const std::string& expression);
    void Expect(std::initializer_list<std::pair<std::string, std::string>> cases);
    static engine::Ref<engine::Object> Find(const std::string& place) {
        return engine::Object::Find("Canvas/Pop/Canvas1/BagPanel/" + place);
    }

    PanelWorld world;
    engine::LogCapture log;
    Ombrin::LuaState lua;
};
