-- The beats of the client's frames. The client calls each of these tables as if it were a function, once a frame, and
-- whoever wants to live with the frames adds a function to one:
--
--     UpdateBeat:Add(function(frameTime, unscaledTime) ... end)    each frame
--     LateUpdateBeat:Add(function() ... end)                       after everything has moved
--     FixedUpdateBeat:Add(function(stepTime) ... end)              each step of the physics
--
-- One that fails is logged, and the others are called all the same.

local Beat = {}
Beat.__index = Beat

local function NewBeat()
    return setmetatable({listeners = {}}, Beat)
end

-- Both put a new list in the place of the old one, which a running beat may still walk through.
function Beat:Add(listener)
    self:Remove(listener)
    self.listeners[#self.listeners + 1] = listener
end

function Beat:Remove(listener)
    local others = {}
    for _, other in ipairs(self.listeners) do
        if other ~= listener then
            others[#others + 1] = other
        end
    end
    self.listeners = others
end

function Beat:__call(...)
    local listeners = self.listeners
    for i = 1, #listeners do
        local isFine, fault = xpcall(listeners[i], debug.traceback, ...)
        if not isFine then
            Debugger.LogError(fault)
        end
    end
end

UpdateBeat, LateUpdateBeat, FixedUpdateBeat = NewBeat(), NewBeat(), NewBeat()
