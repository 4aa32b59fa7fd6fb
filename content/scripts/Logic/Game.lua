-- The entry module: the client loads it first and knows it as "Game". When everything is told it calls OnInitOK, and
-- from then on it tells what happens to the game as a whole.

require "Beats"
local Client = require "Logic/Client"
local Events = require "Logic/Events"
local Panels = require "Logic/Panels"

Voltis.Util.GetMsgPBC(pb.load)
Voltis.Util.GetClientPBC(pb.load)

Game = {}
require "Logic/CallMethodFromCS"
require "Net/Network"
require "Logic/Cub"
require "Logic/Sounds"

-- A panel's script is there before the panel: the client calls it by the panel's name.
for _, name in ipairs {
    "LoginPanel", "ServerListPanel", "NoticePanel", "CreatePlayerPanel", "SelectPlayerPanel", "MainInterfacePanel",
    "OperationActivityPanel", "ScreenEffectPanel", "HeadPanel", "BubblePanel", "GuidePanel", "BagPanel", "MapPanel",
    "MailPanel", "ChatPanel", "SettingsPanel", "HintPanel", "MsgCodePanel", "QuestionPanel", "RolePanel",
    "WardrobePanel", "CompanionsPanel", "WeddingPanel", "SoulPanel", "CinemaPanel", "CinemaCaptionPanel",
    "TalkPanels", "ConversationPanel", "ArenaPanel", "WaitChangeScenePanel", "ShopPanel", "PicturePanel",
    "PortraitPanel",
} do
    require("Panels/" .. name)
end
-- It has nothing to say but that the client is connecting.
Panels.New "ConnectingPanel"

-- Game.SetUpdateVersion(7) makes Client.UpdateVersion 7, and so on.
Client.Take(Game, {
    "PlatForm", "PlatFormDefine", "ClientCodeVersion", "UpdateVersion", "AdIdString", "ChannelInfoUrl",
    "GameBanhaoInfo", "HideCustomerBtn", "SuperVIPOpen", "YoumiVoiceSwitch", "BackGroundStopLoginVideo",
})

function Game.SetVersion(application, resources, channel, updateAddress)
    Client.Version = {application = application, resources = resources}
    Client.Channel = channel
    Client.UpdateAddress = updateAddress
end

-- Editions of the client differ in what they have. This one has it all.
function Game.UseNewToLua(isNew) end
function Game.EnableCGCallBack() end
function Game.EnableCheckServiceRunning() end

function Game.OnInitOK()
    Debugger.Log(("The scripts run: channel %s, resources %d"):format(Client.Channel, Client.UpdateVersion))
end

-- The login screen opened, or the player came back from another application.
function Game.CheckRunningService()
    Events.Push(Events.AtLogin)
end

function Game.ReturnLogin()
    Events.Push(Events.ReturnedToLogin)
end

-- Whoever was spoken to has gone.
function Game.OnReConnect()
    Debugger.Log("The connection was lost; the client connects again")
    Panels.Close "ConversationPanel"
end

function Game.OnSwitchServer()
    Debugger.Log("The game goes on at another server")
    Panels.Close "ConversationPanel"
end

-- The client sets him free there. After a lost connection the panels of before are still open.
Game.OnChangeScene = Panels.KeepHolding

function Game.OnApplicationQuit()
    Debugger.Log("The scripts end")
end
