-- The player's picture of himself. The operator keeps it, and the server its number: who shows a role asks for both.

local Client = require "Logic/Client"
local Events = require "Logic/Events"
local Player = require "Logic/Player"
require "Net/Network"

local Portrait = {}
local client = Voltis.CallCorvaneFromLua

local function Change(number)
    Player.role.portrait_id = number == 0 and "" or tostring(number)
    Network.Send("GMCmdReport", {command = "portrait " .. number})
    Events.Push(Events.PortraitChanged)
end

-- From the album. Uploaded tells when the operator has it.
Portrait.Choose = client.CustomHeadPickFromAlbum

function Portrait.Uploaded()
    local number = math.floor(Client.ServerTime)
    client.CopyUserCustomHead(Player.role.role_id, tostring(number))
    Change(number)
end

function Portrait.Remove()
    client.DeleteCustomHead()
    Change(0)
end

function Portrait.Show(widget)
    widget:SetCustomHead(Player.role.role_id or 0, Player.role.portrait_id or "")
end

return Portrait
