-- What is heard of the player's way and of beasts. Blades and blows are heard with their skills, music with its scene.

local Entities = require "Logic/Entities"
local Events = require "Logic/Events"
local Player = require "Logic/Player"
require "Net/Network"

local client = Voltis.CallCorvaneFromLua

-- Steps, by the way that he has gone. Nobody hears them while he flies.
local Steps = {201, 202, 203}
local Stride, Leap, Look = 1.4, 6, 0.1
local isFlying = false
Network.On("FlyChangeStateNotify", function(notice)
    if notice.entity_id == Player.entityId then
        isFlying = (notice.fly_state or 0) ~= 0
    end
end)

local function Walk()
    local lastX, lastZ, way, step = 0, 0, 0, 0
    while true do
        coroutine.wait(Look)
        local place = client.GetEntityPos(Player.entityId)
        if place then
            local gone = math.sqrt((place[0] - lastX) ^ 2 + (place[2] - lastZ) ^ 2)
            lastX, lastZ = place[0], place[2]
            way = (isFlying or gone > Leap) and 0 or way + gone
            if way > Stride then
                way = way - Stride
                step = step % #Steps + 1
                client.PlaySound(Steps[step])
            end
        end
    end
end
coroutine.start(Walk)

-- A beast that is hurt cries now and then, and once when it falls.
local Cry, LastCry, CriesOf = 402, 404, 3
local lives = {}
Events.On(Events.EntityChanged, function(entity)
    if not entity.isMonster or not entity.life then
        return
    end
    local before = lives[entity.id] or entity.fullLife or 0
    lives[entity.id] = entity.life
    if entity.life <= 0 and before > 0 then
        client.PlaySound(LastCry)
    elseif entity.life < before and math.random(CriesOf) == 1 then
        client.PlaySound(Cry)
    end
end)
Events.On(Events.EntityLeft, function(entity) lives[entity.id] = nil end)
