local Events = require "Logic/Events"
local Login = require "Logic/Login"
local Panels = require "Logic/Panels"

local panel = Panels.New "ServerListPanel"

local states = {[0] = "Closed", "Quiet", "Busy", "Recommended"}

local function Choose(server)
    Login.Choose(server)
    Events.Push(Events.ServerChosen)
    Panels.Close "ServerListPanel"
end

function panel:Started()
    self:Find("button", "Window/Close"):OnClick(function() Panels.Close "ServerListPanel" end)
end

function panel:Shown()
    self:Fill("Window/Row", "Window/List/View/Rows", Login.Servers(), function(row, server)
        row:Find("text", "Name"):SetTextValue(server.name)
        row:Find("text", "State"):SetTextValue(states[server.state] or "")
        row:Find("button", ""):OnClick(function() Choose(server) end)
    end)
end
