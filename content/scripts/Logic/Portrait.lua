-- The pictures of players. The operator keeps them, and the server their numbers: who shows a role asks for both.

local Client = require "Logic/Client"
local Events = require "Logic/Events"
local Looks = require "Logic/Looks"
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

-- Where a panel has the part "portrait". Without a picture of his own a player has the emblem of his calling.
function Portrait.Show(panel, place, role)
    panel:Find("icon", place .. "/Emblem"):SetImageIcon(Looks.emblems[role.occup_type] or Looks.emblems[1])
    panel:Find("portrait", place .. "/Face"):SetCustomHead(role.role_id or 0, role.portrait_id or "")
end

return Portrait
