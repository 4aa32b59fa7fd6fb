-- Who rides what, and who sits behind whom.

local Entities = require "Logic/Entities"
local Events = require "Logic/Events"
local Player = require "Logic/Player"
local Sheets = require "Logic/Sheets"
require "Net/Network"

local Mounts = {}
local client = Voltis.CallCorvaneFromLua

local OwnMount, NoMount = 1, 0

local function DriverOf(rider)
    for _, entity in pairs(Entities.all) do
        if rider.driver ~= 0 and entity.role == rider.driver then
            return entity
        end
    end
end

local function Sit(rider)
    local driver = DriverOf(rider)
    for _, seat in ipairs(driver and Sheets.Mount(driver.mount).seat_info.seat or {}) do
        if seat.seat_id == rider.seat then
            client.RideMultiMount(driver.id, rider.id, seat.stick_bone)
        end
    end
end

Network.On("SceneEntityMountUpdateNotify", function(notice)
    local rider = Entities.all[notice.entity_id]
    if not rider then
        return
    end
    local before = DriverOf(rider)
    if before then
        client.RestMultiMount(before.id, rider.id)
    end
    rider.driver, rider.seat = notice.driver_role_id or 0, notice.seat_id
    if rider.driver ~= 0 then
        Sit(rider)
    elseif not before then
        rider.mount = notice.mount_id or 0
        client.OnEntityMountUpdate(rider.id, rider.mount)
    end
    Events.Push(Events.EntityChanged, rider)
end)

-- Who comes rides already. Passengers sit down when both figures are there, whoever of the two has come.
local FigureComes = 1.5
Events.On(Events.EntityCame, function(entity)
    if not entity.isPlayer then
        return
    end
    if entity.mount ~= NoMount then
        local seat, isSilent = 0, true
        client.OnEntityMountUpdate(entity.id, entity.mount, seat, isSilent)
    end
    coroutine.start(function()
        coroutine.wait(FigureComes)
        for _, rider in pairs(Entities.all) do
            if rider == entity or rider.driver == entity.role then
                Sit(rider)
            end
        end
    end)
end)

-- What has no request of its own is a wish that the server grants.
local function Wish(what, number)
    Network.Send("GMCmdReport", {command = ("%s %d"):format(what, number)})
end

function Mounts.Ride()
    local own = Entities.all[Player.entityId]
    local isRiding = own.mount ~= NoMount or own.driver ~= 0
    Wish("ride", isRiding and NoMount or OwnMount)
end

-- Who fights does so on his own feet.
function Mounts.GetOff()
    Wish("ride", NoMount)
end

-- One of the two rides, and the other sits up behind.
function Mounts.CanShare(id)
    local own, other = Entities.all[Player.entityId], Entities.all[id]
    return own ~= nil and other ~= nil and (other.role or 0) ~= 0 and own ~= other and own.driver == 0 and other.driver == 0
        and (own.mount ~= NoMount) ~= (other.mount ~= NoMount)
end

local Reach, TooFar = 6, -5002
function Mounts.Share(id)
    local own, other = client.GetEntityPos(Player.entityId), client.GetEntityPos(id)
    if math.abs(own[1] - other[1]) > Reach or Entities.Distance(id) > Reach then
        Events.Push(Events.Message, TooFar, {})
    else
        Wish("join", id)
    end
end

return Mounts
