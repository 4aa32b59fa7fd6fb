local Panels = require "Logic/Panels"

local panel = Panels.New "WaitChangeScenePanel"

-- A server that does not answer must not keep the player from playing.
local Patience = 10
local turn = 0

function panel:Shown()
    turn = turn + 1
    local own = turn
    coroutine.start(function()
        coroutine.wait(Patience)
        if own == turn then
            Panels.Close "WaitChangeScenePanel"
        end
    end)
end

function panel:Closed()
    turn = turn + 1
end
