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

return Client
