/*
 * Notes each call to Lua as a line of text and passes it on to a function of the test, if there is
 * one. Begin wraps the function it finds in a noting one made by the script below, and the call
 * then runs through that wrapper. The wrapper writes the line before it answers, so calls made
 * from within an answer come after it.
 */
#include "tests/support/lua/LuaCallRecorder.h"

namespace Ombrin {

namespace {

// Tables are sorted by their entries' text, since pairs has no fixed order and the lines must be
// comparable. Arrays count from 0, as in native code. select("#") also counts nil at the end, so
// f(1, nil) is noted with both arguments.
const char* const NotingScript = R"lua(
local note = NoteCall

local function show(value)
    local kind = type(value)
    if kind == "string" then
        return (("%q"):format(value):gsub("\\\n", "\\n"))
    elseif kind == "function" then
        return kind
    elseif getmetatable(value) == "array" then
        local entries = {}
        for i = 0, value.Length - 1 do
            entries[i + 1] = show(value[i])
        end
        return "{" .. table.concat(entries, ", ") .. "}"
    elseif kind == "table" then
        local entries = {}
        for key, entry in pairs(value) do
            entries[#entries + 1] = tostring(key) .. " = " .. show(entry)
        end
        table.sort(entries)
        return "{" .. table.concat(entries, ", ") .. "}"
    end
    return tostring(value)
end

return function(name, answer)
    return function(...)
        local texts = {}
        for i = 1, select("#", ...) do
            texts[i] = show((select(i, ...)))
        end
        note(name .. "(" .. table.concat(texts, ", ") .. ")")
        if answer then
            return answer(...)
        end
    end
end
)lua";

}

LuaCallRecorder::LuaCallRecorder() {
    // NoteCall must be there before the script runs, as its first line takes it into a local.
    m_lua.Globals().Add({{"NoteCall", [this](const std::string& call) { m_calls.push_back(call); }}});
    m_makeNoting = m_lua.Run<LuaFunction>({NotingScript}, "=recorder");
    Answer();
}

LuaFunction LuaCallRecorder::Function(const std::string& name) {
    return m_makeNoting.Invoke<LuaFunction>(name, LuaFunction());
}

LuaInvocation LuaCallRecorder::Begin(std::string_view module, std::string_view function) {
    const std::string name = std::string(module) + "." + std::string(function);
    // The function is looked up anew at each call, so one that a later Run defines is used from
    // then on.
    return m_makeNoting.Invoke<LuaFunction>(name, m_lua.Find(name)).Begin();
}

}
