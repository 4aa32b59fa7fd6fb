-- The player's face. It stands on a canvas that nobody sees but in pictures.

local Panels = require "Logic/Panels"
local Portrait = require "Logic/Portrait"

local manager = Voltis.PanelManager
local panel = Panels.New "PortraitPanel"

local OfThatCanvas = 2
-- Until hair and clothes hang still.
local SecondsToSettle = 0.5

function Panels.TakePortrait()
    manager.ShowShareCanvas(true)
    Panels.Open "PortraitPanel"
end

function panel:Shown()
    self:Find("avatar", "Figure"):ShowUserAvatar(function()
        coroutine.start(function()
            coroutine.wait(SecondsToSettle)
            Panels.TakePhoto(OfThatCanvas, "My portrait", Portrait.Choose)
            Panels.Close "PortraitPanel"
        end)
    end)
end

function panel:Closed()
    manager.ShowShareCanvas(false)
end
