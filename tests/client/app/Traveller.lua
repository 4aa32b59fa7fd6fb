-- A player without a screen: goes into the game with the account of the channel SDK, to the first server and with the
-- role that was played last, and makes one when there is none.

local Client = require "Logic/Client"
local Events = require "Logic/Events"
local Player = require "Logic/Player"

local login = Voltis.LuaHelper.GetLoginManager()

local SecondsBetweenTries = 5
-- Without a channel the game has accounts of its own.
local Account, Password = "traveller", "traveller"

local isAtLogin, isInGame = false, false
-- How the step that is under way ended; nil until then.
local outcome

Events.On(Events.AtLogin, function() isAtLogin = true end)
Events.On(Events.SdkLogin, function(isIn) outcome = isIn end)
Events.On(Events.LoggedIn, function() outcome = true end)
Events.On(Events.EnteredGame, function() outcome, isInGame = true, true end)
Events.On(Events.ReturnedToLogin, function() outcome, isInGame = false, false end)
Events.On(Events.RoleNameRefused, function() outcome = false end)
Events.On(Events.Message, function() outcome = false end)

local function Succeeds(step)
    outcome = nil
    step()
    while outcome == nil do
        coroutine.step()
    end
    return outcome
end

local function FindServer()
    local list
    Voltis.Util.StartLoadServiceConf(function(bytes)
        list = pb.decode("Ombrin.StartUp.ServerZoneList", bytes)
    end)
    for _, zone in ipairs(list.m_ZoneInfoList) do
        if zone.m_ServerInfo[1] then
            return zone.m_ServerInfo[1]
        end
    end
end

local function ToChannel()
    if Client.HasOwnAccounts then
        outcome = true
        return
    end
    Debugger.Log "Logging in at the channel"
    login:LoginSDKEntrance()
end

local function ToServer()
    local server = FindServer()
    if not server then
        Debugger.LogWarning "The server list is empty"
        outcome = false
        return
    end
    Debugger.Log(("Logging in at the server %s"):format(server.m_ServerName))
    login:SelectServer(server.m_ServerID, server.m_ServerName, server.m_ServerOpen)
    login:LoginEntrance(Account, Password, server.m_LoginAddr:match "^(.*):(%d+)$")
end

local function IntoGame()
    if login.roleCount > 0 then
        -- Each nil is the place of a text or number that the client gives back.
        Debugger.Log(("Entering the game as %s"):format((login:GetRoleInfoStr(0, nil, nil, nil, nil))))
        return login:JoinGame(0)
    end
    local names = Network.Ask("RoleRandomName", {male_num = 1})
    local name = names and names.male_name[Voltis.Util.Random(1, #names.male_name + 1)] or login:GetRandomName()
    Debugger.Log(("The account has no role yet: making %s"):format(name))
    login:OnCreateRole(name, 1, 1)
end

function CallMethodFromCS.LostConnectionPrompt()
    Debugger.LogWarning "The connection is lost"
    login:Return2Login(1)
end

return function()
    while not isAtLogin do
        coroutine.step()
    end
    while true do
        if Succeeds(ToChannel) and Succeeds(ToServer) and Succeeds(IntoGame) then
            Debugger.Log(("%s is in the game"):format(Player.role.role_name))
            while isInGame do
                coroutine.step()
            end
        end
        Debugger.Log(("Trying again in %d seconds"):format(SecondsBetweenTries))
        coroutine.wait(SecondsBetweenTries)
    end
end
