local Events = require "Logic/Events"
local Login = require "Logic/Login"
local Panels = require "Logic/Panels"

local panel = Panels.New "CreatePlayerPanel"

local NameIsMissing, NameIsRefused, NameIsTaken = 58004, 80008, -408
-- In the order of the configuration.
local kinds = {"Wanderer", "Seer"}

local function Choose(kind)
    panel.kind = kind
    Login.ShowNewRole(kind)
    for index, name in ipairs(kinds) do
        panel:Find("image", "Window/" .. name .. "/Chosen"):Show(index == kind)
    end
end

local function ProposeName()
    local before = panel.name:GetInputFieldValue()
    coroutine.start(function()
        local name = Login.ProposeName(panel.kind)
        -- The player may have thought of one himself meanwhile.
        if panel.name:GetInputFieldValue() == before then
            panel.proposed = name
            panel.name:SetInputFieldValue(name)
        end
    end)
end

-- A proposed name goes with whom it was for, the player's own one stays.
local function ChooseAnother(kind)
    local needsName = kind ~= panel.kind and panel.name:GetInputFieldValue() == panel.proposed
    Choose(kind)
    if needsName then
        ProposeName()
    end
end

function panel:Started()
    self.name = self:Find("field", "Window/Name")
    for index, name in ipairs(kinds) do
        self:Find("button", "Window/" .. name):OnClick(function() ChooseAnother(index) end)
    end
    self:Find("button", "Window/Random"):OnClick(ProposeName)
    self:Find("button", "Window/Create"):OnClick(function()
        local name = self.name:GetInputFieldValue():match "^%s*(.-)%s*$"
        if name == "" then
            Events.Push(Events.Message, NameIsMissing, {})
        elseif name:find "[<>]" then
            Events.Push(Events.Message, NameIsRefused, {})
        else
            Login.Create(name, self.kind)
        end
    end)
    self:Find("button", "Back"):OnClick(function() Voltis.LuaHelper.GetLoginManager():OnCancelCreateRole() end)
end

function panel:Shown()
    Login.EnterStage()
    Choose(1)
    ProposeName()
end

function panel:Closed()
    Login.LeaveStage()
end

Events.On(Events.RoleNameRefused, function()
    Events.Push(Events.Message, NameIsTaken, {})
    -- His own one stays, to be corrected.
    if panel.name:GetInputFieldValue() == panel.proposed then
        ProposeName()
    end
end)
