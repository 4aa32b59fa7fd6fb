-- Messages of the game protocol for scripts. Those that native code does not know need nothing but a row here.

local network = Voltis.LuaHelper.GetNetManager()

Network = {}

-- By the name of the record without "PBMsg". A request's answer has the next number.
local ids = {
    APChangedNotify = 131216,
    RoleRandomNameRequest = 65905,
    RoleRandomNameResponse = 65906,
    RoleRandomNameNotify = 65920,
    SceneSwitchSceneNotify = 196624,
    SceneEntityInEyeshotNotify = 196656,
    SceneEntityOutEyeshotNotify = 196672,
    SceneEntityPropertyUpdateNotify = 196800,
    SceneViewPropNotify = 196816,
    SceneEntityModeChangeNotify = 196848,
    SceneFightModeNotify = 196864,
    SceneActorStateNotify = 196896,
    ScenePlayerDataNotify = 197008,
    SceneReviveRequest = 197025,
    SceneReviveNotify = 197040,
    SceneEntityMountUpdateNotify = 197072,
    SceneHoldStateNotify = 197088,
    SceneWingChangeNotify = 197472,
    SceneFabaoChangeNotify = 197504,
    PlayerPowerNotify = 262224,
    PlayerNumericalDataNotify = 262240,
    FlyChangeStateNotify = 983056,
    FashionDressRequest = 2097201,
    FashionSwitchNotify = 2097232,
    ChatBroadcast = 1376304,
    ChatRequest = 1376321,
    FlyInitNotify = 983072,
    GMCmdReport = 65779,
}

function Network.Send(name, message)
    network:Send(ids[name], pb.encode("PBProto.PBMsg" .. name, message))
end

-- The client knows one handler for each message; here any number may listen.
local listeners = {}

function Network.On(name, handler)
    if not listeners[name] then
        listeners[name] = Listeners()
        network:Register(ids[name], function(id, body)
            listeners[name](pb.decode("PBProto.PBMsg" .. name, body))
        end)
    end
    listeners[name]:Add(handler)
end

local SecondsToAnswer = 5
-- By the name of the request, who waits for its answer. The server answers in the order in which it was asked.
local askers = {}

-- For coroutines: sends a request and waits for its answer, nil when none comes.
function Network.Ask(name, message)
    if not askers[name] then
        askers[name] = {}
        Network.On(name .. "Response", function(answer)
            local first = table.remove(askers[name], 1)
            if first then
                first.answer = answer
            end
        end)
    end
    local asker = {}
    table.insert(askers[name], asker)
    Network.Send(name .. "Request", message)
    for _ = 1, SecondsToAnswer * 10 do
        coroutine.wait(0.1)
        if asker.answer then
            return asker.answer
        end
    end
    for place, other in ipairs(askers[name]) do
        if other == asker then
            table.remove(askers[name], place)
            break
        end
    end
end

-- From the framework's own socket, which this game does not open.
function Network.OnSocket(id, bytes) end
