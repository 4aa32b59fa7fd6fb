local Events = require "Logic/Events"
local Login = require "Logic/Login"
local Panels = require "Logic/Panels"
local Player = require "Logic/Player"

local panel = Panels.New "MainInterfacePanel"

local function Show()
    panel:Find("text", "Player/Name"):SetTextValue(Player.role.role_name or "")
    panel:Find("text", "Player/Level"):SetTextValue(("Level %d"):format(Player.role.role_lv or 1))
end

function panel:Started()
    self:Find("button", "Player"):OnClick(function() Panels.Open "RolePanel" end)
    for _, name in ipairs {"Bag", "Mail", "Chat", "Settings"} do
        self:Find("button", "Menu/" .. name):OnClick(function() Panels.Open(name .. "Panel") end)
    end
    self:Find("button", "Menu/Leave"):OnClick(function()
        Panels.Ask("Leave the world?", "Leave", "Stay", Login.Back)
    end)
end

function panel:Shown()
    Show()
end

-- It stands behind the panels of the login, which hide it.
Events.On(Events.EnteredGame, function()
    if panel.panel then
        Show()
    end
end)
