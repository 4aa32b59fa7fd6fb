-- The client tells the scripts what happens, and asks them what it can't know, by calling these functions by their
-- names. It skips those that are missing; a question then has 0, false or an empty text as its answer.

local Bag = require "Logic/Bag"
local Client = require "Logic/Client"
local Connection = require "Logic/Connection"
local Cutscenes = require "Logic/Cutscenes"
local Entities = require "Logic/Entities"
local Events = require "Logic/Events"
local Fights = require "Logic/Fights"
local Gathering = require "Logic/Gathering"
local Hunting = require "Logic/Hunting"
local Journeys = require "Logic/Journeys"
local Messages = require "Logic/Messages"
local Mounts = require "Logic/Mounts"
local Panels = require "Logic/Panels"
local Player = require "Logic/Player"
local Portrait = require "Logic/Portrait"
local Settings = require "Logic/Settings"
local Skills = require "Logic/Skills"
local Talks = require "Logic/Talks"

CallMethodFromCS = {}

-- Start.
CallMethodFromCS.limits = {}
function CallMethodFromCS.SetServerLimit(id, minClient, maxClient, minResources, maxResources)
    CallMethodFromCS.limits[id] = {client = {minClient, maxClient}, resources = {minResources, maxResources}}
end

function CallMethodFromCS.OnAppropriateIconGotten(address)
    Client.AgeIcon = address
end

function CallMethodFromCS.IsXjUser(hasOwnAccounts)
    Client.HasOwnAccounts = hasOwnAccounts
end

function CallMethodFromCS.OnMiniClientInit(isMiniClient)
    Client.IsMiniClient = isMiniClient == 1
end

-- Some packages still come while one plays.
function CallMethodFromCS.GetMiniDownloadSceneTip()
    return "Fetching the way there: {2} of {3}"
end

function CallMethodFromCS.GetMiniDownloadAllTip()
    return "Fetching the rest of the game: {0} of {1}"
end

function CallMethodFromCS.ShowMiniClientUIResTips()
    Events.Push(Events.Message, 58003, {})
end

function CallMethodFromCS.OnMiniSceneResDownloadFail()
    Events.Push(Events.Message, 58003, {})
end

function CallMethodFromCS.MiniClientLocalSpaceNotEnough()
    Panels.Ask("There is no room for the rest of the game.", "Close")
end

-- Whether animations are saved and entities used again.
function CallMethodFromCS.GetGameModuleOptimize()
    return {true, true}
end

-- Events and messages.
function CallMethodFromCS.PushClientEvent(event, isImmediate, seconds, values)
    if isImmediate then
        Events.Push(event, unpack(values:ToTable()))
    else
        Events.PushLater(seconds, event, unpack(values:ToTable()))
    end
end

function CallMethodFromCS.ParseMsgCode(code, values)
    Debugger.LogWarning(Messages.TextOf(code, values))
    if code ~= Messages.UnknownScene or not Journeys.MissesUpdate() then
        Events.Push(Events.Message, code, values)
    end
end

-- Login. The game's number comes first of all that an account gets to know.
Client.Take(CallMethodFromCS, {"SDKLoginState", "ServerTime", "WorldLevel"})

function CallMethodFromCS.SetGameID(game)
    Client.GameID = game
    Events.Push(Events.LoggedIn)
end

function CallMethodFromCS.OnLoginSucSDK(user)
    Client.UserID = user[0]
end

function CallMethodFromCS.OnLoginPlatfrom(account) end
function CallMethodFromCS.LoginFail() end
function CallMethodFromCS.OnSwitchLogout() end

-- The game.
function CallMethodFromCS.KuaFuOpenState(isBetweenServers)
    Client.IsBetweenServers = isBetweenServers
end

-- Fights between servers are another game.
function CallMethodFromCS.IsRovazeriServerEx()
    return false
end

function CallMethodFromCS.SetCurGateWayId(gateway, game)
    Client.Gateway = gateway
end

function CallMethodFromCS.SetCampRoom(zone, game)
    Client.Zone = zone
end

function CallMethodFromCS.CreateUserEntity(bytes)
    Entities.RemoveOthers()
    Entities.Add(Player.Enter(bytes))
end

function CallMethodFromCS.OnUpdateUserNumerical(bytes)
    Player.Count(bytes)
    Events.Push(Events.NumbersChanged)
end

-- The last call on the way into the game.
function CallMethodFromCS.OnShowGMBtn(isGameMaster)
    Client.IsGameMaster = isGameMaster == 1
    Events.Push(Events.EnteredGame)
end

-- Those in sight.
CallMethodFromCS.RemoveEntity = Entities.Remove
CallMethodFromCS.SetEntityCurHp = Entities.SetLife
CallMethodFromCS.SetEntityMaxHp = Entities.SetFullLife
CallMethodFromCS.GetEntityMaxHp = Entities.FullLife
CallMethodFromCS.GetUserRelationType = Entities.Relation

function CallMethodFromCS.AddEntityHeadInfo(id)
    Entities.SetHead(id, true)
end

function CallMethodFromCS.RemoveEntityHeadInfo(id)
    Entities.SetHead(id, false)
end

-- The same for those who live on this client only.
CallMethodFromCS.AddClientHeadInfo = Entities.AddOwn
CallMethodFromCS.InitClientHeadInfo = Entities.AddOwn
CallMethodFromCS.DestoryClientHeadInfo = Entities.Remove
function CallMethodFromCS.ShieldClientEntityHeadInfo(id, isHere)
    Entities.SetHead(id, isHere == 1)
end

-- Fights, ways and what was found.
CallMethodFromCS.UpdateEntityState = Fights.SetDead
CallMethodFromCS.HandleTouchEntity = Fights.Touch
CallMethodFromCS.OpenClickSelectPanel = Fights.TouchFirst
CallMethodFromCS.OnMountJoystickClick = Mounts.Ride
CallMethodFromCS.OnUserRestMount = Mounts.GetOff
CallMethodFromCS.ItemFlyBag = Bag.Find
CallMethodFromCS.LoadSceneFailed = Journeys.GiveUp

-- Pets only keep company: none has a skill of its own.
function CallMethodFromCS.GetPetJie()
    return 0
end

function CallMethodFromCS.GetPetSpeed()
    return 6.5
end

function CallMethodFromCS.IsMountOpen()
    return true
end

-- He has come to somebody.
CallMethodFromCS.OpenNPCFunc = Talks.Begin
CallMethodFromCS.SetAutoGatherStatus = Gathering.Begin
CallMethodFromCS.GetCanGatherList = Gathering.Around
-- He has walked into something that could be operated, or away from it.
function CallMethodFromCS.OnEntityTriggerEnter(id) end
function CallMethodFromCS.OnEntityTriggerExit(id) end

-- Cutscenes.
CallMethodFromCS.GetXinShouCinema = Cutscenes.ForNewcomer
CallMethodFromCS.PlayCutsceneCaption = Cutscenes.ShowCaption
CallMethodFromCS.PlayCutsceneDialoge = Cutscenes.Talk
CallMethodFromCS.PlayCutsceneAside = Cutscenes.Think
CallMethodFromCS.ShowAside = Cutscenes.ShowAside
CallMethodFromCS.GetCinemraReplaceInfo = Cutscenes.Looks
CallMethodFromCS.GetCinemaReplayRoleIDList = Cutscenes.Roles

function CallMethodFromCS.ShowPanel(panel, isShown, parameter)
    if isShown == 1 then
        Panels.OpenWith(panel, parameter)
    else
        Panels.Close(panel)
    end
end

-- The bar of skills. Everybody has one weapon.
CallMethodFromCS.OnLongPressSkill = Skills.ShowHint
CallMethodFromCS.OnEnterSkill = Skills.ShowHint
CallMethodFromCS.OnExitSkill = Skills.HideHint
CallMethodFromCS.GetEntityCurAp = Skills.Power
CallMethodFromCS.GetEntityMaxAp = Skills.FullPower

-- What lies on him is seen on him. What keeps him from acting is also said.
local Told, hindrances = 58005, {[2] = "You are dazed. It will be over soon."}
local laid = {}
function CallMethodFromCS.UserBuffEffectChange(effects)
    local before = laid
    laid = {}
    for _, effect in ipairs(effects:ToTable()) do
        laid[effect] = true
        if hindrances[effect] and not before[effect] then
            Events.Push(Events.Message, Told, {hindrances[effect]})
        end
    end
end

-- His skills are always there to be seen.
function CallMethodFromCS.ShowHudSkill() end
CallMethodFromCS.StopUserFollow = Hunting.Interrupt

function CallMethodFromCS.GetUserActiveOccu()
    return 1
end

function CallMethodFromCS.UpdateEntityTargetID(id)
    Events.Push(Events.TargetChosen, id)
end

CallMethodFromCS.LostConnectionPrompt = Connection.Lost

function CallMethodFromCS.OnQuitGame() end

-- There are no tasks to follow here.
function CallMethodFromCS.StopTaskAutoTrack() end

function CallMethodFromCS.InitSelectPlayerPanel()
    Events.Push(Events.RolesChanged)
end

-- Panels that gave way to another one come back when that closes.
local displaced = {}
function CallMethodFromCS.AddUIPanelToBackspace(panel, names)
    displaced[panel] = names:ToTable()
end

function CallMethodFromCS.CloseWindowToBackspace(panel)
    Panels.Close(panel)
    local names = displaced[panel] or {}
    displaced[panel] = nil
    for _, name in ipairs(names) do
        Panels.Open(name)
    end
end

-- A link in a text was touched. "thing:tea" is something that can be carried, "voice:..." something that was said.
function CallMethodFromCS.OnClickTextEvent(link, x, y, z)
    local voice = link:match "^voice:(.*)$"
    if voice then
        Voltis.PanelManager.PlayReocrdFile(voice)
    end
    local icon = link:match "^thing:(.*)$"
    if Bag.kinds[icon] then
        Panels.ShowHint(icon, Bag.kinds[icon])
    end
end

-- A window of the main interface was closed, a text has been written to its end.
function CallMethodFromCS.CloseUICheckTaskAutoTrack() end
function CallMethodFromCS.CurContextPlayEnd() end

-- The loading screen shows where the journey goes. An empty name keeps its picture; 1 lets it show tips.
local pictures = {
    [1001] = "loading/garden", [1002] = "loading/court", [1003] = "loading/meadow", [1004] = "loading/grotto",
}
local tips = {
    "The garden is at its best just before the sun is up.",
    "Whoever stands still on the terrace hears the fish.",
    "The ferryman rows for nothing, but he likes company.",
}
local lastTip = 0
function CallMethodFromCS.GetLoadingBgTexPath(scene, current)
    return {pictures[scene] or "", 1}
end

function CallMethodFromCS.GetPreLoadingBgTexPath()
    return ""
end

-- The scene has a picture, whatever the level.
function CallMethodFromCS.GetLoadingBgTexPathByLevel(level)
    return ""
end

function CallMethodFromCS.GetRandomLoadingTip()
    lastTip = lastTip % #tips + 1
    return tips[lastTip]
end

-- The next journey goes on with the next one.
function CallMethodFromCS.ResetLoadingTips() end

-- The settings: what suits the device holds until the game runs slowly.
local device = {effects = 0, players = 20}

function CallMethodFromCS.SystemSettingInitGraphic(colours, resolution, samples, effects, depth, bloom, motion)
    device.effects = effects
    SystemSettingManager.SetResolution(PlayerPrefsManager.ReadLocalDatabase("ResolutionScale", resolution))
    SystemSettingManager.SetCameraColor(colours)
    SystemSettingManager.SetAntiLevel(samples)
    SystemSettingManager.SetBloom(bloom)
    SystemSettingManager.SetMotionBlur(motion)
    Settings.Suits("Bloom", bloom)
    Settings.Suits("MotionBlur", motion)
end

function CallMethodFromCS.SystemSettingInitFixed(level, mostPlayers, players)
    device.players = players
    SystemSettingManager.SetPlayerCount(players)
    Settings.Suits("Players", players)
    Settings.Suits("Detail", Settings.Richest - level)
end

function CallMethodFromCS.SilentlyLower()
    SystemSettingManager.SetFxLevel(0)
    SystemSettingManager.SetPlayerCount(math.min(device.players, 5))
end

function CallMethodFromCS.RecoverSetting()
    SystemSettingManager.SetFxLevel(device.effects)
    SystemSettingManager.SetPlayerCount(device.players)
    Settings.Apply()
end

-- How pictures are finished: names of profiles.
function CallMethodFromCS.GetPostName(bloom, colours, depth)
    return {"normal"}
end

-- Automatic ways. The place is x, y and z.
function CallMethodFromCS.CheckCanFly()
    return Journeys.CanFly()
end

function CallMethodFromCS.CanAutoFly(place)
    return Journeys.FliesTo(place[0], place[1], place[2])
end

function CallMethodFromCS.CanAutoRide(place)
    return false
end

-- Questions about the player, for reports and for what the client shows.
function CallMethodFromCS.GetUserLevel()
    return Player.role.role_lv
end

function CallMethodFromCS.GetUserVipLevel()
    return Player.role.vip_level
end

CallMethodFromCS.GetUserPower = Player.Power

function CallMethodFromCS.GetUserBangPaiName()
    return Player.role.bangpai_name
end

function CallMethodFromCS.GetYuanBao()
    return Player.numbers.yuanbao
end

-- Payments, pictures and voices.
function CallMethodFromCS.ChargeReadySuc(code, bill, charge)
    if code == 0 then
        Events.Push(Events.Ordered, charge, bill)
    else
        Events.Push(Events.OrderRefused, charge, code)
    end
end

function CallMethodFromCS.TakePhotoSuc()
    Events.Push(Events.PictureTaken)
end

CallMethodFromCS.OnCustomHeadUploaded = Portrait.Uploaded

function CallMethodFromCS.BeginRecording()
    Events.Push(Events.Speaking)
end

-- What a role does on the role screen that has a recording of its own, and the fashion for it; 0 for its own clothes.
function CallMethodFromCS.GetDongbuSimpleAniFsm(occupation, weapon, gender, wings, model)
    return {2, 0}
end

-- 6 has its text, 7 has none.
function CallMethodFromCS.OnSpeechToText(status, file, seconds, text)
    Events.Push(Events.VoiceMessage, file, seconds, text)
end
