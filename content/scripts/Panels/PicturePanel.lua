-- A picture of the world as the player sees it, without the interface.

local Events = require "Logic/Events"
local Panels = require "Logic/Panels"

local panel = Panels.New "PicturePanel"

function panel:Started()
    self:Find("button", "Window/Close"):OnClick(function() Panels.Close "PicturePanel" end)
    self:Find("button", "Window/Keep"):OnClick(function()
        if Voltis.PanelManager.SavaShare2Photo() ~= 1 then
            Panels.Ask("There is no room for the picture.", "Close")
        end
        Panels.Close "PicturePanel"
    end)
end

function panel:Shown()
    self:Find("rawImage", "Window/Picture"):SetShareRawImage()
end

Events.On(Events.PictureTaken, function() Panels.Open "PicturePanel" end)
