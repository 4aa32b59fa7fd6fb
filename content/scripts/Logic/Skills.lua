-- What the bar of skills asks, and has to hear of.

local Entities = require "Logic/Entities"
local Events = require "Logic/Events"
local Panels = require "Logic/Panels"
local Player = require "Logic/Player"
local Sheets = require "Logic/Sheets"

require "Net/Network"

local Skills = {}
local client = Voltis.CallCorvaneFromLua

-- It grows with blows. When it is full the player can use his great skill.
local FullPower = 100
local power = 0
Network.On("APChangedNotify", function(notice)
    local before = power
    power = tonumber(notice.cur_ap) or 0
    -- The button goes on shining until the bar is shown anew.
    client.PushEvent(power < before and Events.SkillsChanged or Events.PowerChanged, true, 0, {})
    Events.Push(Events.PowerChanged)
end)
Events.On(Events.EnteredGame, function() power = 0 end)

function Skills.Power(id)
    return id == Player.entityId and power or 0
end

function Skills.FullPower(id)
    return id == Player.entityId and FullPower or 0
end

function Skills.ShowHint(id)
    local shown = Sheets.Skill(id).ui_info
    if shown then
        Panels.ShowHint(shown.icon, {name = shown.skillName, group = "Skill", about = shown.skill_des or ""})
    end
end

function Skills.HideHint()
    Panels.Close "HintPanel"
end

local level
Events.On(Events.EntityChanged, function(entity)
    if entity.id == Player.entityId and entity.level ~= level then
        level = entity.level
        client.PushEvent(Events.LevelChanged, true, 0, {})
    end
end)

-- Whoever arrives follows his task by himself. There are none here yet.
Events.On(Events.SceneEntered, function()
    client.SetTaskAutoTrack(false)
end)

return Skills
