-- Who fights by himself leaves beasts alone that are too strong for him, and goes back to rest when he is near death.

local Entities = require "Logic/Entities"
local Events = require "Logic/Events"
local Journeys = require "Logic/Journeys"
local Player = require "Logic/Player"
local Sheets = require "Logic/Sheets"

local Hunting = {}
local client, entities = Voltis.CallCorvaneFromLua, Voltis.EntityManagerToLua

local Anybody, Told = 0, 58005
-- So many levels a beast may be above him; a lord is as strong as an ordinary one so far above it.
local Bold, Lords = 2, 8
-- Shares of his life.
local NearDeath, Rested = 0.35, 0.95
local NearPlace, LongestRest = 3, 60

local function Strength(sheet)
    return (sheet.level or 1) + ((sheet.monster_type or 1) > 1 and Lords or 0)
end

local function IsBeatable(sheet)
    return Strength(sheet) <= (Player.role.role_lv or 1) + Bold
end

-- The kind of beast that he is a match for, the strongest first; anybody, where he is one for all in sight.
local function Quarry()
    local best, isMatchForAll = nil, true
    for _, entity in pairs(Entities.all) do
        if entity.isMonster then
            local sheet = Sheets.Creature(entity.sheet)
            if not IsBeatable(sheet) then
                isMatchForAll = false
            elseif not best or Strength(sheet) > Strength(best) then
                best = sheet
            end
        end
    end
    return not isMatchForAll and best and best.id or Anybody
end

local function Health()
    local own = Entities.all[Player.entityId]
    return own and (own.fullLife or 0) > 0 and own.life and own.life / own.fullLife or 1
end

-- Somebody wild has come so near that he has to defend himself, whoever it is.
local function IsThreatened()
    for id, entity in pairs(Entities.all) do
        local sheet = entity.isMonster and entity.life ~= 0 and Sheets.Creature(entity.sheet)
        if sheet and sheet.attack_type == 2 and (Entities.Distance(id) or math.huge) < (sheet.warn_radius or 8) then
            return true
        end
    end
    return false
end

-- Where he came into this scene, and from where he hunts again once he has rested; none while he doesn't rest.
local entrance, rest
-- Somebody has followed him there: then he fights to the end.
local isAtBay = false

local function Say(text)
    Events.Push(Events.Message, Told, {text})
end

local function IsAt(place)
    local x, _, z = client.GetEntityPosition(Player.entityId, nil, nil, nil)
    return x and math.sqrt((x - place.x) ^ 2 + (z - place.z) ^ 2) < NearPlace
end

local function Rest()
    local this = {x = entrance.x, y = entrance.y, z = entrance.z, scene = Journeys.scene}
    entities.StopAutoFight()
    Say "You are badly hurt, and go back to rest."
    entities.MoveToPosition(this.scene, this.x, this.y, this.z, false, 0.5, 0)
    rest = this
    for _ = 1, LongestRest do
        local before = Health()
        coroutine.wait(1)
        if rest ~= this or Health() == 0 or Journeys.scene ~= this.scene then
            break
        elseif IsAt(this) and (Health() >= Rested or Health() < before) then
            isAtBay = Health() < before
            Say(isAtBay and "There is no rest: you are followed." or "You are well again. The hunt goes on.")
            entities.StartAutoFight()
            break
        end
    end
    rest = nil
end

-- He has other plans.
function Hunting.Interrupt()
    rest = nil
end

local isWatching = false
local function Watch()
    isWatching = true
    while client.IsAutoFight() do
        entities.SetAutoFightLimitNPC(IsThreatened() and Anybody or Quarry())
        isAtBay = isAtBay and Health() < Rested
        if Health() > 0 and Health() < NearDeath and entrance and not isAtBay then
            Rest()
        end
        coroutine.wait(0.3)
    end
    isWatching = false
end

local Fights = 2
Events.On(Events.PlansChanged, function(state)
    if state == Fights and not isWatching then
        entities.SetAutoFightLimitNPC(Quarry())
        coroutine.start(Watch)
    end
end)

Network.On("SceneSwitchSceneNotify", function(notice)
    entrance = notice.pos and {x = notice.pos.x or 0, y = notice.pos.y or 0, z = notice.pos.z or 0}
end)

-- To the beasts of the meadow, which he fights until he is told otherwise. Who is a match for the grotto's moths and is
-- there stays.
local Meadow, Grotto, Wolf, Boar, Moth = 1003, 1004, 2002, 2004, 2005
function Hunting.Begin()
    local staysHere = Journeys.scene == Grotto and IsBeatable(Sheets.Creature(Moth))
    local ground = staysHere and Grotto or Meadow
    entities.ExectuerMoveToAttack(ground, IsBeatable(Sheets.Creature(Boar)) and Boar or Wolf, false)
end

return Hunting
