local Panels = require "Logic/Panels"

-- The dark before it has nothing to do.
Panels.New "CinemaLoadingPanel"
local panel = Panels.New "CinemaPanel"
local client = Voltis.CallCorvaneFromLua

function panel:Started()
    self:Find("button", "Skip"):OnClick(client.SkipCurCutscene)
end

function panel:Shown()
    self:Find("button", "Skip"):Show(client.EnableSkipCurCutscene() == 1)
end
