local Chat = require "Logic/Chat"
local Entities = require "Logic/Entities"
local Events = require "Logic/Events"
local Login = require "Logic/Login"
local Mail = require "Logic/Mail"
local Mounts = require "Logic/Mounts"
local Panels = require "Logic/Panels"
local Player = require "Logic/Player"
local Portrait = require "Logic/Portrait"
local Skills = require "Logic/Skills"

local panel = Panels.New "MainInterfacePanel"

local LinesOfChat, LettersOfLine = 3, 50
local target
-- Whose portrait the target's frame has.
local portrayed

local function Share(value, full)
    return full and full > 0 and value / full or 0
end

-- Both frames have a name, a level and a bar. It moves, unless it is now that of another one.
local function ShowLife(place, entity, isAnother)
    local full = entity.fullLife or 0
    local life = entity.life or full
    local bar = panel:Find("movingBar", place .. "/Life")
    bar[isAnother and "QuickSetSliderValue" or "SetSliderValue"](bar, Share(life, full))
    panel:Find("text", place .. "/Life/Value"):SetTextValue(full > 0 and ("%d / %d"):format(life, full) or "")
end

local function ShowPlayer(entity)
    panel:Find("text", "Player/Name"):SetTextValue(entity.name or "")
    panel:Find("text", "Player/Level/Value"):SetTextValue(tostring(entity.level or 1))
    ShowLife("Player", entity)
end

-- Who is far away is not looked at, though he stays the target.
local FarAway = 25
local function ShowWhetherNear()
    panel:Find("object", "Target"):Show(Entities.all[target] ~= nil and (Entities.Distance(target) or FarAway) < FarAway)
end

local isWatching = false
local function Watch()
    isWatching = true
    while Entities.all[target] do
        ShowWhetherNear()
        coroutine.wait(0.5)
    end
    isWatching = false
end

local function ShowTarget(isAnother)
    local entity = Entities.all[target]
    ShowWhetherNear()
    if entity then
        -- What grows has neither.
        local hasLife = (entity.fullLife or 0) > 0
        local level = hasLife and entity.level and ("Level %d   "):format(entity.level) or ""
        panel:Find("text", "Target/Name"):SetTextValue(level .. (entity.name or ""))
        panel:Find("object", "Target/Life"):Show(hasLife)
        ShowLife("Target", entity, isAnother)
        panel:Find("button", "Target/Ride"):Show(Mounts.CanShare(target))
        panel:Find("object", "Target/Portrait"):Show(entity.isPlayer)
        if entity.isPlayer and portrayed ~= entity.person then
            portrayed = entity.person
            Portrait.Show(panel, "Target/Portrait", portrayed)
        end
    end
end

local function ShowPower()
    local id = Player.entityId
    panel:Find("movingBar", "Player/Power"):SetSliderValue(Share(Skills.Power(id), Skills.FullPower(id)))
end

local function ShowGrowth()
    local numbers = Player.numbers
    panel:Find("movingBar", "Growth"):SetSliderValue(Share(tonumber(numbers.cur_exp) or 0, tonumber(numbers.max_exp)))
end

local function ShowLetters()
    panel:Find("image", "Menu/Mail/New"):Show(Mail.HasNew())
end

local function ShowPortrait()
    Portrait.Show(panel, "Player/Portrait", Player.role)
end

-- The last ones that fit, whole.
local function ShowChat()
    local lines, room = {}, LinesOfChat
    for place = #Chat.lines, 1, -1 do
        local line = Chat.lines[place]
        local text = ("<color=#f2d08a>%s</color>  %s"):format(line.who, line.text)
        room = room - math.ceil(#text:gsub("<.->", "") / LettersOfLine)
        if room < 0 and #lines > 0 then
            break
        end
        table.insert(lines, 1, text)
    end
    panel:Find("richText", "Chat/View/Lines"):SetRichTextValue(table.concat(lines, "\n"))
end

function panel:Started()
    portrayed = nil
    self:Find("button", "Player"):OnClick(function() Panels.Open "RolePanel" end)
    for _, name in ipairs {"Bag", "Map", "Mail", "Chat", "Settings"} do
        self:Find("button", "Menu/" .. name):OnClick(function() Panels.Open(name .. "Panel") end)
    end
    self:Find("button", "Menu/Leave"):OnClick(function()
        Panels.Ask("Leave the world?", "Leave", "Stay", Login.Back)
    end)
    self:Find("button", "Target/Ride"):OnClick(function() Mounts.Share(target) end)
    self:Find("button", "Chat"):OnClick(function() Panels.Open "ChatPanel" end)
end

function panel:Shown()
    ShowPlayer(Entities.all[Player.entityId] or {})
    ShowPower()
    ShowTarget()
    ShowGrowth()
    ShowChat()
    ShowLetters()
    ShowPortrait()
end

panel:On(Events.EnteredGame, function() panel:Shown() end)
panel:On(Events.NumbersChanged, ShowGrowth)
panel:On(Events.PowerChanged, ShowPower)
panel:On(Events.Said, ShowChat)
panel:On(Events.LettersChanged, ShowLetters)
panel:On(Events.PortraitChanged, ShowPortrait)
panel:On(Events.TargetChosen, function(id)
    local isAnother = id ~= target
    target = id
    ShowTarget(isAnother)
    if not isWatching then
        coroutine.start(Watch)
    end
end)
panel:On(Events.EntityLeft, function(entity)
    if entity.id == target then
        ShowTarget()
    end
end)
panel:On(Events.EntityChanged, function(entity)
    if entity.id == Player.entityId then
        ShowPlayer(entity)
    end
    if target and (entity.id == target or entity.id == Player.entityId) then
        ShowTarget()
    end
end)
