local Panels = require "Logic/Panels"

local panel = Panels.New "CinemaCaptionPanel"

function panel:Shown()
    self:Find("text", "Text"):SetTextValue(Panels.given.CinemaCaptionPanel[1] or "")
end
