-- What can be learnt in the arena, and what has been. The client plays the fight; a script decides what becomes of it.

local Advice = require "Logic/Advice"
local Events = require "Logic/Events"
local Journeys = require "Logic/Journeys"
local Looks = require "Logic/Looks"
local Player = require "Logic/Player"
require "Net/Network"

local client = Voltis.CallCorvaneFromLua

local Arena = {}

-- Each step is a row of the arena's table of abilities, from `first` on. One that `grows` takes the place of the step
-- before it; of the others all steps count.
local arts = {
    {name = "Petal darts", icon = "bloom", first = 11, steps = 4, grows = true, about = "Petals fly to whoever is nearest."},
    {name = "Petal ring", icon = "lotus", first = 21, steps = 3, grows = true, about = "Petals in all directions push the pack away."},
    {name = "Moon blades", icon = "moon", first = 31, steps = 3, grows = true, about = "Blades of moonlight circle around you."},
    {name = "Thunder", icon = "storm", first = 41, steps = 3, grows = true, about = "Strikes somewhere in the midst of them."},
    {name = "Jade discs", icon = "jade", first = 51, steps = 3, grows = true, about = "They come back from the edge of sight."},
    {name = "Light steps", icon = "wings", first = 71, steps = 3, about = "You run a tenth faster."},
    {name = "Deep roots", icon = "gourd", first = 81, steps = 3, about = "A quarter more life, and wounds close sooner."},
    {name = "Kind wind", icon = "fan", first = 91, steps = 3, about = "What lies about comes from farther away."},
    {name = "Sharp moon", icon = "strike", first = 101, steps = 3, about = "All that you do hurts more."},
}
Arena.tea = {name = "Peach tea", icon = "tea", about = "There is nothing left to learn. Heals a third of your life."}

Arena.icons = {Arena.tea.icon}
for _, art in ipairs(arts) do
    table.insert(Arena.icons, art.icon)
end

-- Nobody attacks him outside while he plays here, and he hunts nobody there.
local function TellServer()
    Network.Send("GMCmdReport", {command = "away " .. (Arena.isHere and 1 or 0)})
end

function Arena.Enter()
    Arena.isHere = true
    Advice.KnowsArena()
    Journeys.Stop()
    TellServer()
    Events.Push(Events.ArenaEntered)
end

function Arena.Leave()
    Arena.isHere = false
    TellServer()
end

-- After a lost connection the server has forgotten it.
Events.On(Events.EnteredGame, function()
    if Arena.isHere then
        TellServer()
    end
end)
Events.On(Events.ReturnedToLogin, function() Arena.isHere = false end)

local CraneStep, Level, Floor = 60, 1, 1
Arena.began = 0

function Arena.Begin()
    math.randomseed(os.time())
    -- The first step of the darts is there from the beginning.
    Arena.learnt = {[arts[1]] = 1}
    Arena.level, Arena.began, Arena.stopped, Arena.hasRisen = 1, os.time(), nil, false
    client.MiniGameSynLevelParam(Level, Floor)
    client.MiniGameSetPasused(false)
    local clothes = Looks.Of(Looks.clothes, Player.clothes[1] and Player.clothes[1].id)
    client.MiniGameCreatePlayer(Looks.Of(Looks.weapons, Player.role.shenbing_id).id, clothes.id, Player.role.wing_id or 0, 0, 0)
    client.MiniGamePlayerPowerChanged(Player.Power())
    client.MiniGameSetActiveSkillId(CraneStep)
end

-- Three different ones that are not learnt to their end, or fewer.
function Arena.Offer()
    local open = {}
    for _, art in ipairs(arts) do
        if (Arena.learnt[art] or 0) < art.steps then
            table.insert(open, art)
        end
    end
    local offer = {}
    while #offer < 3 and #open > 0 do
        table.insert(offer, table.remove(open, math.random(#open)))
    end
    return #offer > 0 and offer or {Arena.tea}
end

function Arena.StepOf(art)
    return art.steps and (Arena.learnt[art] or 0) + 1 or nil
end

function Arena.Learn(art)
    if art == Arena.tea then
        return client.MiniGameGainHitPoint(1 / 3)
    end
    local step = Arena.StepOf(art)
    if art.grows and step > 1 then
        client.SetMiniGameSkill(false, art.first + step - 2)
    end
    client.SetMiniGameSkill(true, art.first + step - 1)
    Arena.learnt[art] = step
end

-- How long it has lasted without the time in which it stood still, as "7:05".
function Arena.Time()
    local seconds = (Arena.stopped or os.time()) - Arena.began
    return ("%d:%02d"):format(math.floor(seconds / 60), seconds % 60)
end

function Arena.StopClock(isStopped)
    if isStopped then
        Arena.stopped = Arena.stopped or os.time()
    elseif Arena.stopped then
        Arena.began, Arena.stopped = Arena.began + os.time() - Arena.stopped, nil
    end
end

function Arena.Pause(isPaused)
    Arena.StopClock(isPaused)
    client.MiniGameSetPasused(isPaused)
end

function Arena.Rise()
    Arena.hasRisen = true
    client.MiniGameRevive()
end

function Arena.End()
    client.MiniGameOverToLua()
end

return Arena
