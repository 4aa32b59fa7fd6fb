-- What the player is told in the middle of the screen: where he is, a new level, how many blows he has landed in a row,
-- how far he has got with what he is doing, and a red light when he is badly hurt.

local Arena = require "Logic/Arena"
local Entities = require "Logic/Entities"
local Events = require "Logic/Events"
local Panels = require "Logic/Panels"
local Player = require "Logic/Player"
local Sheets = require "Logic/Sheets"

local panel = Panels.New "ScreenEffectPanel"

local SmallestRow = 2
local BadlyHurt = 0.25
local SecondsOfBanner = 2.4

-- Over everybody's heads for a moment. The later one takes the place of one that is still there.
local banners = 0
function Panels.Tell(title, text)
    panel:Find("text", "Banner/Title"):SetTextValue(title)
    panel:Find("text", "Banner/Text"):SetTextValue(text)
    local banner = panel:Find("rect", "Banner")
    banner:DOPlayAlphaGroup(1, 0.4, 0)
    banners = banners + 1
    local this = banners
    coroutine.start(function()
        coroutine.wait(SecondsOfBanner)
        if this == banners then
            banner:DOPlayAlphaGroup(0, 0.8, 0)
        end
    end)
end

panel:On(Events.SceneEntered, function(scene)
    local name = (Sheets.Scene(scene).client or {}).scene_name or ""
    if name ~= "" then
        Panels.Tell(name, "")
    end
end)

local row = 0
local function ShowRow(count)
    local combo = panel:Find("rect", "Combo")
    if count >= SmallestRow then
        panel:Find("text", "Combo/Count"):SetTextValue(tostring(count))
        panel:FindMotion("pop", "Combo/Count"):SarvelAnimationRestart()
    end
    if (count >= SmallestRow) ~= (row >= SmallestRow) then
        combo:DOPlayAlphaGroup(count >= SmallestRow and 1 or 0, 0.15, 0)
    end
    row = count
end
panel:On(Events.BlowsInARow, function(count) ShowRow(Arena.isHere and 0 or count) end)

-- What he is doing has a name and takes some seconds; nothing once it is over.
panel:On(Events.Busy, function(name, seconds)
    local bar = panel:Find("slider", "Task")
    bar:Show(name ~= nil)
    if name then
        panel:Find("text", "Task/Text"):SetTextValue(name)
        bar:SetSliderValueAnim(0, 1, seconds)
    end
end)

local function ShowHurt(own)
    local life, full = own.life or 0, own.fullLife or 0
    panel:Find("object", "Hurt"):Show(not Arena.isHere and full > 0 and life > 0 and life < full * BadlyHurt)
end

-- What a fight outside has left on the screen says nothing of the one in the arena.
panel:On(Events.ArenaEntered, function()
    ShowRow(0)
    ShowHurt(Entities.all[Player.entityId] or {})
end)

local level
panel:On(Events.EntityChanged, function(entity)
    if entity.id ~= Player.entityId then
        return
    end
    ShowHurt(entity)
    if level and entity.level and entity.level > level then
        Panels.Tell(("Level %d"):format(entity.level), "You feel stronger.")
    end
    level = entity.level
end)

Events.On(Events.EnteredGame, function() level = Player.role.role_lv end)
