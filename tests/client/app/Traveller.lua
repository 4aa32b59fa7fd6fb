-- A player without a screen: goes into the game with the account of the channel SDK, to the first server and with the
-- role that was played last, and makes one when there is none.

local Client = require "Logic/Client"
local Events = require "Logic/Events"
local Login = require "Logic/Login"
local Player = require "Logic/Player"

local login = Voltis.LuaHelper.GetLoginManager()

local SecondsBetweenTries = 5
-- Without a channel the game has accounts of its own.
local Account, Password = "traveller", "traveller"

local isAtLogin, isInGame = false, false
-- The event that ends the step under way well, and how it ended; nil until then.
local goal, outcome

local function Reach(event)
    if event == goal then
        outcome = true
    end
end

local function Fail()
    outcome = false
end

Events.On(Events.AtLogin, function() isAtLogin = true end)
Events.On(Events.SdkLogin, function(isIn)
    if isIn then
        Reach(Events.SdkLogin)
    else
        Fail()
    end
end)
Events.On(Events.LoggedIn, function() Reach(Events.LoggedIn) end)
Events.On(Events.EnteredGame, function()
    isInGame = true
    Reach(Events.EnteredGame)
end)
Events.On(Events.ReturnedToLogin, function()
    isInGame = false
    Fail()
end)
Events.On(Events.RoleNameRefused, Fail)
Events.On(Events.Message, Fail)

local function Succeeds(step, event)
    goal, outcome = event, nil
    step()
    while outcome == nil do
        coroutine.step()
    end
    return outcome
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
    if not Login.Server() then
        outcome = false
    end
    Login.Enter(Account, Password)
end

local function IntoGame()
    if login.roleCount > 0 then
        -- Each nil is the place of a text or number that the client gives back.
        Debugger.Log(("Entering the game as %s"):format((login:GetRoleInfoStr(0, nil, nil, nil, nil))))
        return login:JoinGame(0)
    end
    local name = Login.ProposeName(1)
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
        if Succeeds(ToChannel, Events.SdkLogin) and Succeeds(ToServer, Events.LoggedIn) and
            Succeeds(IntoGame, Events.EnteredGame) then
            Debugger.Log(("%s is in the game"):format(Player.role.role_name))
        else
            Debugger.Log(("Trying again in %d seconds"):format(SecondsBetweenTries))
            coroutine.wait(SecondsBetweenTries)
        end
        -- A refused client may have come in by itself meanwhile.
        while isInGame do
            coroutine.step()
        end
    end
end
