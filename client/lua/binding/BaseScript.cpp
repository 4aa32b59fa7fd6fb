/*
 * Holds the Lua text that prepares a machine for scripts. The chunk receives findChunk, log,
 * logError and clock, replaces global functions such as print, load and tostring, and adds
 * coroutine.start, wait and step. Waiting coroutines share one list, and only resumeWaiting goes
 * through it, so it has to be called again and again for waits to end. The functions returned at
 * the end go to the native side, and their order has to match the slots from MakeInteger on in
 * LuaContext.
 */
#include "client/lua/binding/BaseScript.h"

// The local ffi is fetched before package.loaded is cleared, as the integer helpers still need it:
// makeInteger(1, 5) gives 1 * 4294967296 + 5 = 4294967301. A wait that starts at time 10 for 2
// seconds is stored with time 12 and frame 0, and resumes in the first pass whose clock is at
// least 12; step() in frame 7 stores time 0 and frame 8. resumeWaiting starts a fresh list before
// resuming anyone, so a coroutine that waits again is left for the next pass. An entry woken by
// other means is marked isOver and dropped when due.
const char* const Ombrin::LuaBaseScript = R"lua(
-- `clock` gives the time and the number of the running frame.
local findChunk, log, logError, clock = ...

-- 64-bit integers. Scripts don't get `ffi` itself, which reaches all memory.
local ffi = require "ffi"
package.loaded.ffi, package.preload.ffi, package.loadlib = nil, nil, nil
-- Nor do they look into other functions, where it still is.
for _, name in ipairs {"getregistry", "getupvalue", "setupvalue", "upvalueid", "upvaluejoin", "getlocal", "setlocal",
                       "sethook", "getfenv", "setfenv"} do
    debug[name] = nil
end
package.preload["jit.util"], jit.attach = nil, nil
local int64, uint64 = ffi.typeof("int64_t"), ffi.typeof("uint64_t")

local function makeInteger(high, low, isUnsigned)
    local value = int64(high) * 4294967296LL + low
    return isUnsigned and ffi.cast(uint64, value) or value
end

local function isInteger(value)
    return ffi.istype(int64, value) or ffi.istype(uint64, value)
end

local plainText = tostring
function tostring(value)
    local text = plainText(value)
    return type(value) == "cdata" and text:gsub("U?LL$", "") or text
end

function print(...)
    local texts = {...}
    for i = 1, select("#", ...) do
        texts[i] = tostring(texts[i])
    end
    log(table.concat(texts, "\t"))
end

-- Chunks come from the client's packages. Text that a script has at hand never runs as byte code.
local load = load
function _G.load(chunk, name, _, environment)
    return load(chunk, name, "t", environment)
end
loadstring = _G.load

function loadfile(name)
    local chunk = findChunk(name)
    if type(chunk) == "function" then
        return chunk
    end
    return nil, chunk
end

function dofile(name)
    return assert(loadfile(name))()
end

package.loaders = {package.loaders[1], findChunk}

-- Coroutines that wait for time or frames.
local waiting = {}

local function textOf(value)
    local isFine, text = pcall(plainText, value)
    return isFine and type(text) == "string" and text or "a script raised a " .. type(value)
end

local function resume(routine, ...)
    local isFine, message = coroutine.resume(routine, ...)
    if not isFine then
        logError(debug.traceback(routine, textOf(message)))
    end
end

local function waitUntil(time, frame)
    local routine = assert(coroutine.running(), "only a coroutine can wait")
    assert(coroutine.isyieldable(), "a coroutine can't wait while native code runs in it")
    local wait = {routine = routine, time = time, frame = frame}
    waiting[#waiting + 1] = wait
    coroutine.yield()
    -- Whoever woke it: this wait wakes nobody any more.
    wait.isOver = true
end

function coroutine.start(body, ...)
    local routine = coroutine.create(body)
    resume(routine, ...)
    return routine
end

function coroutine.wait(seconds)
    local time = clock()
    waitUntil(time + seconds, 0)
end

function coroutine.step(frames)
    local _, frame = clock()
    waitUntil(0, frame + (frames or 1))
end

local function resumeWaiting()
    if #waiting == 0 then
        return
    end
    local time, frame = clock()
    local earlier = waiting
    waiting = {}
    for _, wait in ipairs(earlier) do
        if wait.time > time or wait.frame > frame then
            waiting[#waiting + 1] = wait
        elseif not wait.isOver then
            resume(wait.routine)
        end
    end
end

-- A class's objects have its functions; `read` knows their values.
local function makeObjectIndex(class, read)
    return function(object, name)
        local found = rawget(class, name)
        if found ~= nil then
            return found
        end
        return read(object, name)
    end
end

local function openLibrary(name, open)
    package.loaded[name] = open(name) or package.loaded[name] or true
end

return makeInteger, isInteger, makeObjectIndex, openLibrary, resumeWaiting
)lua";
