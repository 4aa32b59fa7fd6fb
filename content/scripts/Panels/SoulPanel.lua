local Events = require "Logic/Events"
local Panels = require "Logic/Panels"

local panel = Panels.New "SoulPanel"
local stage = Voltis.CallCorvaneFromLua

local Lights = 10
-- By their grades; the last one stays.
local souls = {{npc = 2005, name = "Lantern moth"}, {npc = 2101, name = "Crane of the lake"}}

-- No server keeps it yet.
local grade, lit = 1, 3

local function Tell()
    panel:Find("text", "Grade"):SetTextValue(("%s   %d of %d lights"):format(souls[grade].name, lit, Lights))
end

local function Train()
    if lit < Lights then
        lit = lit + 1
        stage.ZhanhunPinUpgrade(lit, "soul-flare", "soul-light")
    elseif souls[grade + 1] then
        grade, lit = grade + 1, 1
        stage.ZhanhunUpgrade("levelup", souls[grade].npc, 0, "soul-light", "soul-flare")
    end
    Tell()
end

function panel:Started()
    self:Find("button", "Close"):OnClick(function() Panels.Leave "SoulPanel" end)
    self:Find("button", "Train"):OnClick(Train)
end

function panel:Shown()
    Tell()
end

function panel:Staged()
    stage.CreateZhanhunNpc(souls[grade].npc, 0)
    stage.ShowPinEffect(lit, "soul-light")
end

-- A touch on a light.
Events.On(Events.SoulTouched, Train)
