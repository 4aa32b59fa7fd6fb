-- Leads a newcomer through his first fight: it shows one control after another, and waits until he has used it.

local Entities = require "Logic/Entities"
local Events = require "Logic/Events"
local Panels = require "Logic/Panels"
local Player = require "Logic/Player"

local manager, client = Voltis.PanelManager, Voltis.CallCorvaneFromLua
local panel = Panels.New "GuidePanel"

local MainLayer = 0
local Click, Nothing = 1, 0
local SeenKey = "GuideSeen"
local Reach, OutOfReach, Sight, Level = 3.5, 10, 25, 4
local LookEvery = 0.2

-- Not from the air.
local function IsOnLevelWith(id)
    local own, place = client.GetEntityPos(Player.entityId), client.GetEntityPos(id)
    return own and place and math.abs(own[1] - place[1]) < Level
end

-- To the nearest living monster that he can walk up to; none without one.
local function MonsterDistance()
    local nearest
    for id, entity in pairs(Entities.all) do
        local distance = entity.isMonster and entity.life ~= 0 and IsOnLevelWith(id) and Entities.Distance(id)
        if distance then
            nearest = math.min(nearest or distance, distance)
        end
    end
    return nearest
end

local skills = "MainWindowPanel/skillbar_panel/root/skill_root/"
-- A step ends when its control was used, or as it says itself: the last one once there was time to read it.
local steps = {
    {
        text = "A beast is about! Drag the stick, or hold W, A, S or D, and walk up to it.",
        control = "MainWindowPanel/PRo_Rocker/move/bg",
        isDone = function() return (MonsterDistance() or math.huge) < Reach end,
    },
    {text = "Strike it! The space bar does it, too.", control = skills .. "item_skill_atk/Button"},
    {
        text = "Your other skills, on the keys 1 to 4, can do more. Each needs a moment to come back.",
        control = skills .. "ak_root/item_skill_0/Button",
        seconds = 10,
    },
}
local current

-- The words are above a control on the left, and beside all of them on the right, over what is said.
local BesideSkills, OverTalk = 105, -220
local function Place()
    local place, size = manager.GetGuideTargetPosition(), manager.GetGuideTargetSize()
    if not place or not size then
        return
    end
    local x, y, width, height = place[0], place[1], size[0], size[1]
    local ring, tip = panel:Find("rect", "root/Ring"), panel:Find("rect", "root/Tip")
    ring:SetLocalPosition(x, y, 0)
    ring:SetDeltaSize(width + 40, height + 40)
    if x < 0 then
        tip:SetLocalPosition(x + 100, y + height / 2 + 90, 0)
    else
        tip:SetLocalPosition(math.min(x - width / 2 - 240, BesideSkills), math.max(y + 10, OverTalk), 0)
    end
end

local function ShowWords(isShown)
    panel:Find("rect", "root/Ring"):Show(isShown)
    panel:Find("rect", "root/Tip"):Show(isShown)
end

local function Finish()
    PlayerPrefsManager.SaveLocalDatabase(SeenKey, true, true)
    Panels.Close "GuidePanel"
end

local function ShowStep(number)
    current = steps[number]
    if not current then
        return Finish()
    end
    panel:Find("text", "root/Tip/Text"):SetTextValue(current.text)
    manager.ShowGuide(current.control, MainLayer, true, false, current.isDone and Nothing or Click)
    Place()
    ShowWords(true)
end

local function Next()
    for number, step in ipairs(steps) do
        if step == current then
            return ShowStep(number + 1)
        end
    end
end

-- Windows hide the controls, and with them what points at them. Who flies away from the beast hears no more of it, nor does
-- who has fallen.
local function IsOfUse()
    local isAlive = (Entities.all[Player.entityId] or {}).life ~= 0
    return isAlive and manager.IsShowMainRoot() and (current ~= steps[1] or (MonsterDistance() or math.huge) < Sight)
end

local function Watch()
    local read = 0
    while current do
        local isSeen = IsOfUse()
        ShowWords(isSeen)
        if current.seconds and isSeen then
            read = read + LookEvery
        end
        if current.isDone and current.isDone() or read > (current.seconds or math.huge) then
            Next()
        elseif current == steps[2] and (MonsterDistance() or math.huge) > OutOfReach then
            ShowStep(1)
        end
        coroutine.wait(LookEvery)
    end
end

function panel:Shown()
    ShowStep(1)
    coroutine.start(Watch)
end

CallMethodFromCS.OnClickGuide = Next
-- Who clicks on the beast strikes it, too.
panel:On(Events.BlowsInARow, function()
    if current == steps[2] then
        Next()
    end
end)
CallMethodFromCS.ResetEffectPosition = Place

local function IsSeen()
    return PlayerPrefsManager.ReadLocalDatabase(SeenKey, false, true)
end

-- Once for each role, when he can play and there is somebody to fight.
local isWaiting = false
local function Begin()
    if isWaiting or IsSeen() then
        return
    end
    isWaiting = true
    coroutine.start(function()
        repeat
            coroutine.wait(1)
        until not manager.GetLoadingState() and manager.IsShowMainRoot() and MonsterDistance()
        isWaiting = false
        if not IsSeen() then
            Panels.Open "GuidePanel"
        end
    end)
end
Events.On(Events.EnteredGame, Begin)

-- A journey to another place interrupts it.
function panel:Closed()
    current = nil
    manager.CloseGuide()
    Begin()
end
