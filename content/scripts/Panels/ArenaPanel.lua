local Arena = require "Logic/Arena"
local Events = require "Logic/Events"
local Journeys = require "Logic/Journeys"
local Panels = require "Logic/Panels"
local Sheets = require "Logic/Sheets"

local panel = Panels.New "ArenaPanel"
local PlaySound = Voltis.CallCorvaneFromLua.PlaySound

-- Choices that are still to be made. The arena stands still until the last of them.
local choices = 0

-- What lies over the arena. It goes on once nothing does: a level may come together with a chest or a fall.
local open = {Question = false}

local function Part(name, isShown)
    open[name] = isShown
    panel:Find("object", name):Show(isShown)
end

local function IsCovered()
    return open.Choice or open.Result or open.Question
end

local function GoOn()
    Arena.Pause(IsCovered())
end

-- The arena's own menu, which the player opens with Escape or the button.
local pause = Panels.New "ArenaPause"
function pause:Shown() Arena.StopClock(true) end
function pause:Closed() Arena.StopClock(IsCovered()) end

-- Between two cards, from the middle of one to that of the next. Near the end there may be fewer than three.
local Apart = 275
local function ShowChoice()
    Arena.Pause(true)
    Part("Choice", true)
    panel:Find("text", "Choice/Title"):SetTextValue(("Level %d"):format(Arena.level - choices + 1))
    local offer = Arena.Offer()
    for card = 1, 3 do
        local art = offer[card]
        local function find(kind, part) return panel:Find(kind, ("Choice/Card %d"):format(card) .. part) end
        find("button", ""):Show(art ~= nil)
        find("rect", ""):SetLocalPosX((card - (#offer + 1) / 2) * Apart)
        if art then
            local step = Arena.StepOf(art)
            find("icon", "/Icon"):SetImageIcon(art.icon)
            find("text", "/Name"):SetTextValue(art.name)
            find("text", "/About"):SetTextValue(art.about)
            find("text", "/Step"):SetTextValue(step and (step == 1 and "New" or ("Step %d of %d"):format(step, art.steps)) or "")
            find("button", ""):OnClick(function()
                Arena.Learn(art)
                choices = choices - 1
                if choices > 0 then
                    ShowChoice()
                else
                    Part("Choice", false)
                    GoOn()
                end
            end)
        end
    end
end

-- A window with one answer or two.
local function Tell(icon, title, text, yes, onYes, no, onNo)
    Arena.Pause(true)
    Part("Result", true)
    panel:Find("icon", "Result/Window/Icon"):SetImageIcon(icon)
    panel:Find("text", "Result/Window/Title"):SetTextValue(title)
    panel:Find("text", "Result/Window/Text"):SetTextValue(text)
    for name, answer in pairs {Yes = {yes, onYes}, No = {no, onNo}} do
        local button = panel:Find("button", "Result/Window/" .. name)
        button:Show(answer[1] ~= nil)
        button:SetButtonValue(answer[1] or "")
        button:OnClick(function()
            Part("Result", false)
            answer[2]()
        end)
    end
end

local function Warn(text)
    panel:Find("text", "Warning"):SetTextValue(text)
end

local function Begin()
    choices = 0
    for _, name in ipairs {"Choice", "Result"} do
        Part(name, false)
    end
    Warn ""
    Arena.Begin()
end

local function Rise()
    Arena.Rise()
    GoOn()
end

local function Leave()
    Arena.End()
    Panels.Close "ArenaPanel"
end

function panel:Started()
    -- Unseen, they load what a card or a chest will show at once.
    self:Fill("Loaded", "Icons", Arena.icons, function(copy, icon) copy:Find("icon", ""):SetImageIcon(icon) end)
    self:Find("button", "Leave"):OnClick(function()
        Tell("gourd", "Leave the meadow?", "What you have learnt here stays here.",
            "Stay", GoOn, "Leave", Leave)
    end)
end

-- The song of the chase takes the place of the scene's, which begins anew when the connection does.
local Song = 4
function panel:Shown()
    Arena.Enter()
    PlaySound(Song)
end
Network.On("SceneSwitchSceneNotify", function()
    if Arena.isHere then
        PlaySound(Song)
    end
end)
function panel:Closed()
    Arena.Leave()
    local scene = Sheets.Scene(Journeys.scene).client
    if scene then
        PlaySound(scene.music_id)
    end
end

function panel:Staged() Begin() end

-- The question what to do now covers the stick.
panel:On(Events.ConnectionLost, function()
    open.Question = true
    GoOn()
end)
panel:On(Events.EnteredGame, function()
    open.Question = false
    GoOn()
end)

Events.On(Events.ArenaLevel, function()
    Arena.level, choices = Arena.level + 1, choices + 1
    if choices == 1 then
        ShowChoice()
    end
end)

Events.On(Events.ArenaBoss, function()
    Warn "The ground trembles. He has heard you."
    PlaySound(403)
    Events.PushLater(4, Events.ArenaCalm)
end)
Events.On(Events.ArenaCalm, function() Warn "" end)

Events.On(Events.ArenaBox, function()
    local function take(art)
        return function()
            Arena.Learn(art)
            GoOn()
        end
    end
    local art, tea = Arena.Offer()[1], Arena.tea
    if art == tea then
        return Tell(tea.icon, tea.name, tea.about, "Drink it", take(tea))
    end
    Tell(art.icon, art.name, ("In the chest lies a scroll. %s Beside it, a cup of tea would heal a third of your life."):format(art.about),
        "Read the scroll", take(art), "Drink the tea", take(tea))
end)

local SecondsToFall = 1.8
local function TellDefeat()
    local text = ("You held out for %s, and rose to level %d."):format(Arena.Time(), Arena.level)
    if Arena.hasRisen then
        Tell("fan", "This time the pack won", text, "Once more", Begin, "Leave", Leave)
    else
        Tell("lotus", "You have fallen", text .. " Once, the lotus lends you its breath.", "Rise again", Rise, "Leave", Leave)
    end
end

Events.On(Events.ArenaDefeat, function()
    Arena.StopClock(true)
    local run = Arena.learnt
    coroutine.start(function()
        coroutine.wait(SecondsToFall)
        -- He may have left meanwhile, and come again.
        if Arena.isHere and run == Arena.learnt then
            TellDefeat()
        end
    end)
end)

Events.On(Events.ArenaWin, function()
    Tell("jade", "The old boar bows", ("%s, and level %d. The mountain will remember you."):format(Arena.Time(), Arena.level),
        "Go back", Leave, "Once more", Begin)
end)
