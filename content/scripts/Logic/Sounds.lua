-- What is heard of beasts. Steps are heard with their animations, blades and blows with their skills, music with its scene.

local Entities = require "Logic/Entities"
local Events = require "Logic/Events"

local client = Voltis.CallCorvaneFromLua

-- A beast that is hurt near by cries now and then, and once when it falls.
local Cry, LastCry, CriesOf, Earshot = 402, 404, 3, 20
local lives = {}
Events.On(Events.EntityChanged, function(entity)
    if not entity.isMonster or not entity.life then
        return
    end
    local before = lives[entity.id] or entity.fullLife or 0
    lives[entity.id] = entity.life
    if entity.life >= before or (Entities.Distance(entity.id) or Earshot) >= Earshot then
        return
    end
    if entity.life <= 0 then
        client.PlaySound(LastCry)
    elseif math.random(CriesOf) == 1 then
        client.PlaySound(Cry)
    end
end)
Events.On(Events.EntityLeft, function(entity) lives[entity.id] = nil end)
