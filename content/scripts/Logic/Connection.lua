-- The connection to the server is lost, and the player chooses what comes next.

local Client = require "Logic/Client"
local Events = require "Logic/Events"
local Panels = require "Logic/Panels"
local json = require "cjson"

local client, login = Voltis.CallCorvaneFromLua, Voltis.LuaHelper.GetLoginManager()

local Connection = {}

local function LogIn() login:Return2Login(1) end

-- Back into the game that was lost. While the server is away the client gives up, and stands at the login screen.
local isTrying = false
local function Reconnect()
    isTrying = true
    login:OnReConnectServer()
end
Events.On(Events.AtLogin, function()
    if isTrying then
        isTrying = false
        Panels.Ask("The server is still away. Enter again in a while.", "Close")
    end
end)
Events.On(Events.EnteredGame, function() isTrying = false end)

-- Whether the game has become newer while it was played. Where nobody answers it hasn't.
local function AskForUpdate(answer)
    client.LuaWebRequest(("%s?resVersion=%d"):format(Client.UpdateAddress, Client.UpdateVersion), function(text)
        local isRead, reply = pcall(json.decode, text)
        answer(isRead and type(reply) == "table" and reply.update_type == 1)
    end)
end

local function ReconnectUnlessOutdated()
    Panels.Open "ConnectingPanel"
    AskForUpdate(function(isOutdated)
        if not isOutdated then
            return Reconnect()
        end
        Panels.Close "ConnectingPanel"
        Panels.Ask("There is a new version of the game. It comes with the next start.", "Leave the game", "Connect again",
                   client.QuitGame, Reconnect)
    end)
end

function Connection.Lost(checksUpdate)
    Debugger.LogWarning "The connection is lost"
    Events.Push(Events.ConnectionLost)
    -- Whom the server has sent away, it would send away again.
    if login.disConnectRetCode ~= 0 then
        Panels.Ask("The server has ended the connection.", "Log in again", nil, LogIn)
    else
        Panels.Ask("The connection to the server is lost.", "Connect again", "Log in again",
                   checksUpdate and Client.UpdateAddress ~= "" and ReconnectUnlessOutdated or Reconnect, LogIn)
    end
end

return Connection
