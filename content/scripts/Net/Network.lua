-- Messages of the game protocol for scripts. Those that native code does not know need nothing but a row here.

local network = Voltis.LuaHelper.GetNetManager()

Network = {}

-- By the name of the record without "PBMsg". A request's answer has the next number.
local ids = {
    RoleRandomNameRequest = 65905,
    RoleRandomNameResponse = 65906,
    RoleRandomNameNotify = 65920,
}

function Network.Send(name, message)
    network:Send(ids[name], pb.encode("PBProto.PBMsg" .. name, message))
end

function Network.On(name, handler)
    network:Register(ids[name], function(id, body)
        handler(pb.decode("PBProto.PBMsg" .. name, body))
    end)
end

-- For coroutines: sends a request and waits for its answer, nil when none comes.
function Network.Ask(name, message)
    local answer
    Network.On(name .. "Response", function(given) answer = given end)
    Network.Send(name .. "Request", message)
    for _ = 1, 50 do
        if answer then break end
        coroutine.wait(0.1)
    end
    network:UnRegister(ids[name .. "Response"])
    return answer
end

-- From the framework's own socket, which this game does not open.
function Network.OnSocket(id, bytes) end
