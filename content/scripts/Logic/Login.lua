-- The way from the login screen into the game, as the panels of the login take it step by step. The client opens the
-- panel of each step by itself.

local Texts = require "Logic/Texts"

local login = Voltis.LuaHelper.GetLoginManager()

local Login = {}

-- All servers with their zones' names, in the order of the list.
function Login.Servers()
    local list
    Voltis.Util.StartLoadServiceConf(function(bytes)
        list = pb.decode("Ombrin.StartUp.ServerZoneList", bytes)
    end)
    local servers, isKnown = {}, {}
    for _, zone in ipairs(list.m_ZoneInfoList) do
        for _, server in ipairs(zone.m_ServerInfo) do
            if not isKnown[server.m_ServerID] then
                isKnown[server.m_ServerID] = true
                local own = server.m_LoginAddr or ""
                table.insert(servers, {
                    id = server.m_ServerID, name = server.m_ServerName, opening = server.m_ServerOpen,
                    state = tonumber(server.m_ServerState) or 0, zone = zone.m_ZoneName,
                    -- One address may serve the whole list.
                    address = own ~= "" and own or list.m_LoginAddr,
                })
            end
        end
    end
    return servers
end

-- The one that was chosen last is there the next time, too. At first it is the first of the list.
local ServerKey = "Server"
function Login.Choose(server)
    Login.server = server
    PlayerPrefsManager.SaveLocalDatabase(ServerKey, server.id)
end

function Login.Server()
    if not Login.server then
        local servers, last = Login.Servers(), PlayerPrefsManager.ReadLocalDatabase(ServerKey, "")
        Login.server = servers[1]
        for _, server in ipairs(servers) do
            if server.id == last then
                Login.server = server
            end
        end
    end
    return Login.server
end

-- The game's own accounts have a password; a channel knows the player by itself.
function Login.Enter(account, password)
    local server = Login.Server()
    if not server then
        Debugger.LogWarning "The server list is empty"
        return
    end
    Debugger.Log(("Logging in at the server %s"):format(server.name))
    login:SelectServer(server.id, server.name, server.opening)
    login:LoginEntrance(account, password, server.address:match "^(.*):(%d+)$")
end

function Login.AskChannel()
    Debugger.Log "Logging in at the channel"
    login:LoginSDKEntrance()
end

-- The roles of the account: their texts, and how long until one is deleted, if somebody wants that.
function Login.Roles()
    local roles = {}
    for index = 0, login.roleCount - 1 do
        -- Each nil is the place of a text or number that the client gives back.
        local text, deletion = login:GetRoleInfoStr(index, nil, nil, nil, nil)
        local name, level = text:match "^(.*)\n(.*)$"
        roles[index + 1] = {name = Texts.Plain(name), level = level, deletion = deletion}
    end
    return roles
end

function Login.Play(index)
    Debugger.Log(("Entering the game as %s"):format(Login.Roles()[index].name))
    login:JoinGame(index - 1)
end

-- The kinds of roles are numbered as in the configuration.
function Login.Create(name, kind)
    Debugger.Log(("Making the role %s"):format(name))
    Login.created = name
    login:OnCreateRole(name, kind, kind)
end

-- The role that is made or chosen stands on the terrace, before a camera of its own.
local isOnStage = false

local function ShowStage()
    local stage, camera = engine.Object.Find "Role stage", engine.Object.Find "DummyCamera"
    if stage and camera then
        stage.Transform:Find("Camera").Object.IsActive = isOnStage
        camera:GetComponent("engine.Camera").IsEnabled = not isOnStage
    end
    return stage ~= nil
end

-- Roles are shown before their scene stands.
function Login.EnterStage()
    isOnStage = true
    coroutine.start(function()
        while isOnStage and not ShowStage() do
            coroutine.wait(0.1)
        end
    end)
end

function Login.LeaveStage()
    isOnStage = false
    ShowStage()
end

function Login.ShowNewRole(kind)
    local style = kind
    login.CreatePlayerInstance(kind, kind, style)
end

-- For coroutines: a name that the server proposes. When it has none the client makes one up, once it has given up waiting
-- for the server itself.
function Login.ProposeName(kind)
    local isSeer = kind == 2
    local proposed = Network.Ask("RoleRandomName", {male_num = 1, female_num = 1}) or {}
    local names = (isSeer and proposed.female_name or proposed.male_name) or {}
    local name = #names > 0 and names[Voltis.Util.Random(1, #names + 1)] or login:GetRandomName()
    while not name do
        coroutine.wait(0.5)
        name = login:GetRandomName()
    end
    return name
end

-- To the panel where roles are made.
function Login.BeginAnew()
    local creation = 3
    Voltis.CallCorvaneFromLua.SetGameActiveState(creation)
end

function Login.Back()
    local byWish = 0
    login:Return2Login(byWish)
end

return Login
