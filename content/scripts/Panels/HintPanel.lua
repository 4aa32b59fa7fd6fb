local Panels = require "Logic/Panels"

local panel = Panels.New "HintPanel"
local thing
local Height = 170

-- Beside the pointer: a thing has an icon, and a kind that tells its name, its group and what it is.
function Panels.ShowHint(icon, kind)
    thing = {icon = icon, kind = kind}
    Panels.Open "HintPanel"
end

-- Beside the pointer, and all of it on the screen. The middle is at 0, and half of the interface is 360 high.
local function Place()
    local place = Voltis.CallCorvaneFromLua.GetMousePosition()
    local x, y = place[0], place[1]
    return x > 300 and x - 440 or x, math.max(y, Height - 350), 0
end

function panel:Started()
    self:Find("button", "Away"):OnClick(function() Panels.Close "HintPanel" end)
end

function panel:Shown()
    self:Find("rect", "Box"):SetLocalPosition(Place())
    self:Find("icon", "Box/Icon"):SetImageIcon(thing.icon)
    self:Find("text", "Box/Name"):SetTextValue(thing.kind.name)
    self:Find("text", "Box/Kind"):SetTextValue(thing.kind.group)
    self:Find("text", "Box/About"):SetTextValue(thing.kind.about)
end
