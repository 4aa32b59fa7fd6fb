-- What there is to try next, for who has won his first fight: the innkeeper says it when he is near, until he knows it all.

local Entities = require "Logic/Entities"
local Events = require "Logic/Events"
local Panels = require "Logic/Panels"
local Player = require "Logic/Player"
require "Net/Network"

local Advice = {}
local manager = Voltis.PanelManager

local things = {
    {key = "KnowsArena", text = "Do you see the fox mask up there? It leads to the arena."},
    {key = "KnowsFlight", text = "Those wings are not for show. Touch the feather beside your stick!"},
}
local Nothing = "You know your way around. They say that the lord of the meadow's hill still wants to be woken."

local function Next()
    for _, thing in ipairs(things) do
        if not PlayerPrefsManager.ReadLocalDatabase(thing.key, false, true) then
            return thing
        end
    end
end

function Advice.Text()
    return (Next() or {text = Nothing}).text
end

local function Learn(key)
    if not PlayerPrefsManager.ReadLocalDatabase(key, false, true) then
        PlayerPrefsManager.SaveLocalDatabase(key, true, true)
    end
end

function Advice.KnowsArena()
    Learn "KnowsArena"
end

local Flying = 1
Network.On("FlyChangeStateNotify", function(notice)
    if notice.entity_id == Player.entityId and notice.fly_state == Flying then
        Learn "KnowsFlight"
    end
end)

local Innkeeper, Earshot = 2001, 14
local SoonAfter, Again = 2, 15

local function HasWon()
    return (tonumber(Player.numbers.cur_exp) or 0) > 0 or (Player.role.role_lv or 1) > 1
end

local function FindInnkeeper()
    for id, entity in pairs(Entities.all) do
        if entity.sheet == Innkeeper and (Entities.Distance(id) or math.huge) < Earshot then
            return id
        end
    end
end

local isTalking = false
local function Talk()
    isTalking = true
    while Next() and Player.entityId ~= 0 do
        coroutine.wait(SoonAfter)
        local innkeeper = HasWon() and manager.IsShowMainRoot() and not manager.GetLoadingState() and FindInnkeeper()
        if innkeeper and Next() then
            Panels.Say(innkeeper, Next().text)
            coroutine.wait(Again)
        end
    end
    isTalking = false
end

Events.On(Events.EnteredGame, function()
    if not isTalking then
        coroutine.start(Talk)
    end
end)

return Advice
