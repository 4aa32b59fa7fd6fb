-- A picture of the world as the player sees it, without the interface.

local Events = require "Logic/Events"
local Panels = require "Logic/Panels"
local Portrait = require "Logic/Portrait"

local panel = Panels.New "PicturePanel"

-- In the size of the screen. The panel opens when it is there.
function Panels.TakePicture()
    Voltis.PanelManager.TakePhoto(1, 1)
end

local function Keep()
    Panels.Close "PicturePanel"
    local isKept = Voltis.PanelManager.SavaShare2Photo() == 1
    if not isKept then
        Panels.Ask("There is no room for the picture.", "Close")
    end
    return isKept
end

function panel:Started()
    self:Find("button", "Window/Close"):OnClick(function() Panels.Close "PicturePanel" end)
    self:Find("button", "Window/Keep"):OnClick(Keep)
    self:Find("button", "Window/Portrait"):OnClick(function()
        if Keep() then
            Portrait.Choose()
        end
    end)
end

function panel:Shown()
    self:Find("rawImage", "Window/Picture"):SetShareRawImage()
end

Events.On(Events.PictureTaken, function() Panels.Open "PicturePanel" end)
