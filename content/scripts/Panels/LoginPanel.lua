local Client = require "Logic/Client"
local Events = require "Logic/Events"
local Login = require "Logic/Login"
local Panels = require "Logic/Panels"

local panel = Panels.New "LoginPanel"

local function ShowServer()
    local server = Login.Server()
    panel:Find("text", "Form/Server/Name"):SetTextValue(server and server.name or "No server is open")
end

local function Enter()
    if Client.HasOwnAccounts then
        Login.Enter(panel.account:GetInputFieldValue(), panel.password:GetInputFieldValue())
    else
        panel.asksChannel = true
        Login.AskChannel()
    end
end

function panel:Started()
    self.account, self.password = self:Find("field", "Form/Account"), self:Find("field", "Form/Password")
    self.message = self:Find("text", "Form/Message")
    self:Find("button", "Form/Enter"):OnClick(Enter)
    self:Find("button", "Form/Server"):OnClick(function() Panels.Open "ServerListPanel" end)
    self:Find("button", "Back"):OnClick(function()
        Panels.Ask("Leave the game?", "Leave", "Stay", function() Voltis.LuaHelper.GetLoginManager():OnQuitGame() end)
    end)
    self:Find("button", "Notice"):OnClick(function() Panels.Open "NoticePanel" end)
    self:Find("button", "Film"):OnClick(function() Voltis.CallCorvaneFromLua.PlayVideo("lake", true) end)
    self:Find("text", "Version"):SetTextValue(("Version %s, resources %d"):format(
        Client.Version and Client.Version.application or "", Client.UpdateVersion or 0))
    -- For whoever asks where something goes wrong.
    self:Find("object", "Version"):SetEventListener(Voltis.CallCorvaneFromLua.ShowDebugInfos)
end

function panel:Shown()
    self.account:SetInputFieldValue(PlayerPrefsManager.ReadLocalDatabase("USER", ""))
    self.password:SetInputFieldValue ""
    self.account:Show(Client.HasOwnAccounts)
    self.password:Show(Client.HasOwnAccounts)
    self:Find("text", "Form/Channel"):Show(not Client.HasOwnAccounts)
    self.message:SetTextValue ""
    ShowServer()
end

Events.On(Events.ServerChosen, ShowServer)
-- Who is known to the channel still has to log in at the server.
Events.On(Events.SdkLogin, function(isIn)
    if isIn and panel.asksChannel then
        Login.Enter("", "")
    end
    panel.asksChannel = false
end)
