-- What the bar of skills asks, and has to hear of.

local Entities = require "Logic/Entities"
local Events = require "Logic/Events"
local Panels = require "Logic/Panels"
local Player = require "Logic/Player"
local Sheets = require "Logic/Sheets"

local Skills = {}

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
        Voltis.CallCorvaneFromLua.PushEvent(Events.LevelChanged, true, 0, {})
    end
end)

-- Whoever arrives follows his task by himself. There are none here yet.
Events.On(Events.SceneEntered, function()
    Voltis.CallCorvaneFromLua.SetTaskAutoTrack(false)
end)

return Skills
