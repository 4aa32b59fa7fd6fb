-- Listeners() makes a list of functions that is called as if it were one of them:
--
--     local thunder = Listeners()
--     thunder:Add(function(distance) ... end)
--     thunder(2.5)
--
-- One that fails is logged, and the others are called all the same.

local List = {}
List.__index = List

function Listeners()
    return setmetatable({functions = {}}, List)
end

-- Both put a new list in the place of the old one, which a running call may still walk through.
function List:Add(listener)
    self:Remove(listener)
    self.functions[#self.functions + 1] = listener
end

function List:Remove(listener)
    local others = {}
    for _, other in ipairs(self.functions) do
        if other ~= listener then
            others[#others + 1] = other
        end
    end
    self.functions = others
end

-- Anything can be raised, even a table that fails to say what it is.
local function Explain(fault)
    local isFine, text = pcall(tostring, fault)
    return debug.traceback(isFine and type(text) == "string" and text or "a " .. type(fault), 2)
end

function List:__call(...)
    local functions = self.functions
    for i = 1, #functions do
        local isFine, fault = xpcall(functions[i], Explain, ...)
        if not isFine then
            Debugger.LogError(fault)
        end
    end
end

-- The beats of the client's frames, which the client calls:
--
--     UpdateBeat:Add(function(frameTime, unscaledTime) ... end)    each frame
--     LateUpdateBeat:Add(function() ... end)                       after everything has moved
--     FixedUpdateBeat:Add(function(stepTime) ... end)              each step of the physics
UpdateBeat, LateUpdateBeat, FixedUpdateBeat = Listeners(), Listeners(), Listeners()
