local Panels = require "Logic/Panels"

local panel = Panels.New "HintPanel"
local thing

-- Beside the pointer: a thing has an icon, and a kind that tells its name, its group and what it is.
function Panels.ShowHint(icon, kind)
    thing = {icon = icon, kind = kind}
    Panels.Open "HintPanel"
end

function panel:Started()
    self:Find("button", "Away"):OnClick(function() Panels.Close "HintPanel" end)
end

function panel:Shown()
    local place = Voltis.CallCorvaneFromLua.GetMousePosition()
    self:Find("rect", "Box"):SetLocalPosition(place[0], place[1], 0)
    self:Find("icon", "Box/Icon"):SetImageIcon(thing.icon)
    self:Find("text", "Box/Name"):SetTextValue(thing.kind.name)
    self:Find("text", "Box/Kind"):SetTextValue(thing.kind.group)
    self:Find("text", "Box/About"):SetTextValue(thing.kind.about)
end
