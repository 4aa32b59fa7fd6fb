/*
 * Holds the names that the client gives to Lua against a list in a text file, so that none that
 * scripts use goes missing unnoticed. The fixture opens a Lua state, adds the client to it and
 * defines a helper that turns results into text. The test reads the list line by line and asks a
 * Lua function about each name.
 */
#include "client/lua/api/ClientApi.h"
#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/base/Text.h"
#include "engine/files/File.h"
#include "engine/object/ObjectWorld.h"
#include "tests/support/ScratchFolder.h"

#include <gmock/gmock.h>

using namespace Ombrin;

namespace {

class ApiTest : public testing::Test {
protected:
    ApiTest() {
        lua.emplace();
        AddClientToScripts(*lua);
        // select('#', ...) counts the nils at the end as well, which #t might miss.
        lua->Run({"function show(...) local t = {...} for i = 1, select('#', ...) do t[i] = tostring(t[i]) end "
                  "return table.concat(t, ' ') end"},
                 "=show");
    }
    ~ApiTest() override {
        // The Lua state is closed first, while the objects and services that its values may refer
        // to still exist. It is an optional for this reason.
        lua.reset();
        engine::ObjectWorld::ClearScene();
        engine::EndServices();
    }

    // All results of an expression, or the first line of its error.
    std::string Show(const std::string& expression) {
        try {
            return lua->Run<std::string>({"return show(" + expression + ")"}, "=test");
        } catch (const LuaError& error) {
            const std::string text = error.what();
            return text.substr(0, text.find('\n'));
        }
    }

    engine::LogCapture log;
    ScratchFolder m_folder;
    std::optional<LuaState> lua;
};

}

// The file names them: an owner, then its functions, and its values after "=".
TEST_F(ApiTest, HasEveryNameThatScriptsCountOn) {
    const auto names = engine::ReadFile(OMBRIN_SOURCE_FOLDER "/tests/client/lua/api/names.txt");
    ASSERT_TRUE(names);
    // Walks from _G along the dotted owner and looks the name up there. A function has to be one.
    // For a value, a failed read counts as found, and only nil is missing.
    const LuaFunction find = lua->Run<LuaFunction>({R"(
        return function(owner, name, isValue)
            local place = _G
            for part in owner:gmatch '[^.]+' do
                place = place[part]
            end
            if isValue then
                -- Reading a value of the objects fails on their class.
                local isFine, value = pcall(function() return place[name] end)
                return not isFine or value ~= nil
            end
            return type(place[name]) == 'function'
        end)"},
                                                   "=find");
    std::string owner;
    int count = 0;
    for (const std::string_view line : engine::Split(*names, '\n')) {
        if (line.empty() || line.front() == '#')
            continue;
        // A line without an indent names the owner of the indented lines after it.
        if (line.front() != ' ') {
            owner = line;
            continue;
        }
        // A "=" at the start marks the whole line as values. It stands as a word of its own and is
        // skipped below.
        const bool areValues = engine::Trim(line).front() == '=';
        for (const std::string_view name : engine::Split(line, ' ')) {
            if (name.empty() || name == "=")
                continue;
            EXPECT_TRUE(find.Invoke<bool>(owner, name, areValues)) << owner << "." << name;
            ++count;
        }
    }
    // A list that is empty or read wrongly would pass without a single check, so the count has to
    // be plausible.
    EXPECT_GT(count, 800);
}
