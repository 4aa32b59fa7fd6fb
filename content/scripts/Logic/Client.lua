-- What the client has told about itself, the channel and the server.

local Client = {}

-- Gives a module a function "Set..." for each of these facts, which keeps the value here.
function Client.Take(module, facts)
    for _, fact in ipairs(facts) do
        module["Set" .. fact] = function(value)
            Client[fact] = value
        end
    end
end

-- The server's time is told now and then, in seconds, and runs on meanwhile.
Client.ServerTime = 0
UpdateBeat:Add(function(frameTime, unscaledTime)
    Client.ServerTime = Client.ServerTime + unscaledTime
end)

return Client
