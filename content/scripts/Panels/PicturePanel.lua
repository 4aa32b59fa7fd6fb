-- A picture, at which the player looks before he keeps it.

local Events = require "Logic/Events"
local Panels = require "Logic/Panels"

local manager = Voltis.PanelManager
local panel = Panels.New "PicturePanel"

local World = 1
-- Names and bars stand in the world, but belong to the interface.
local InterfaceLayer = 5
local Width, Height, Around = 800, 450, 160

local word, onKept

-- Of a kind that TakePhoto knows. The panel opens when it is there, and its button says what the picture is for.
function Panels.TakePhoto(kind, use, kept)
    word, onKept = use, kept
    manager.TakePhoto(kind, 1)
end

-- Of the world as the player sees it, without the interface.
function Panels.TakePicture()
    manager.CloseMainCullingMask(InterfaceLayer)
    Panels.TakePhoto(World, "Keep it")
    manager.OpenMainCullingMask(InterfaceLayer)
end

local function Keep()
    Panels.Close "PicturePanel"
    if manager.SavaShare2Photo() == 0 then
        Panels.Ask("There is no room for the picture.", "Close")
    elseif onKept then
        onKept()
    end
end

function panel:Started()
    self:Find("button", "Window/Close"):OnClick(function() Panels.Close "PicturePanel" end)
    self:Find("button", "Window/Keep"):OnClick(Keep)
end

-- It has the shape of the screen.
function panel:Shown()
    local width, height = Voltis.CallCorvaneFromLua.GetScreenSize(0, 0)
    local scale = math.min(Width / width, Height / height)
    self:Find("rect", "Window/Picture"):SetDeltaSize(width * scale, height * scale)
    self:Find("rect", "Window"):SetHeight(height * scale + Around)
    self:Find("rawImage", "Window/Picture"):SetShareRawImage()
    self:Find("button", "Window/Keep"):SetButtonValue(word)
end

Events.On(Events.PictureTaken, function() Panels.Open "PicturePanel" end)
