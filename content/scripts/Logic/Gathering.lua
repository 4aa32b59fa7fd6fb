-- What grows in a scene can be gathered: the player walks there and stays with it for a moment.

local Entities = require "Logic/Entities"
local Events = require "Logic/Events"
local Journeys = require "Logic/Journeys"
local Player = require "Logic/Player"
require "Net/Network"

local Gathering = {}
local client, entities = Voltis.CallCorvaneFromLua, Voltis.EntityManagerToLua

Events.On(Events.SpokenTo, function(id)
    local thing = Entities.all[id]
    if thing and thing.harvest then
        local x, y, z = client.GetEntityPosition(id, nil, nil, nil)
        entities.ExecuteGatherActionByPos(Journeys.scene, thing.sheet, false, x, y, z)
    end
end)

-- He stands before it.
function Gathering.Begin()
    local near = entities.UpdateUserEntityGatherNearby(nil)
    if near then
        Network.Send("GMCmdReport", {command = "gather " .. near[0]})
    end
end

-- For who hunts by himself: what he could gather meanwhile, the nearest first.
function Gathering.Around(radius)
    local own, near, distances = client.GetEntityPos(Player.entityId), {}, {}
    for id, thing in pairs(Entities.all) do
        local place = thing.harvest and client.GetEntityPos(id)
        if place then
            distances[id] = math.sqrt((place[0] - own[0]) ^ 2 + (place[2] - own[2]) ^ 2)
            if distances[id] < radius then
                table.insert(near, id)
            end
        end
    end
    table.sort(near, function(a, b) return distances[a] < distances[b] end)
    return near
end

-- Of anybody in sight.
Network.On("SceneHoldStateNotify", function(notice)
    local holder, thing = notice.holder_id, Entities.all[notice.target_id]
    if thing then
        client.LookAtTarget(holder, thing.id)
        entities.PlayGatherState(holder, thing.sheet)
    else
        client.ResetEntityState(holder)
    end
    if holder == Player.entityId then
        client.SetUserGatherState(thing ~= nil)
        if thing then
            Events.Push(Events.Busy, thing.harvest.gather_desc, thing.harvest.gather_time / 1000)
        else
            Events.Push(Events.Busy)
        end
    end
end)

-- Whoever comes anew, or has left, is at nothing.
for _, event in ipairs {Events.EnteredGame, Events.ReturnedToLogin} do
    Events.On(event, function() Events.Push(Events.Busy) end)
end

return Gathering
