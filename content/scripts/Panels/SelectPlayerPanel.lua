local Events = require "Logic/Events"
local Login = require "Logic/Login"
local Panels = require "Logic/Panels"

local panel = Panels.New "SelectPlayerPanel"
local login = Voltis.LuaHelper.GetLoginManager()

local Show

local function Choose(index)
    panel.chosen = index
    login:OnSelectRole(index - 1)
    -- The loading screen gets its picture while the player looks at his roles.
    Voltis.CallCorvaneFromLua.SelectPlayerLoadTexture(index)
    Show()
end

function Show()
    local roles = Login.Roles()
    local chosen = roles[panel.chosen]
    panel.count = #roles
    panel:Find("button", "Window/Delete"):SetButtonValue(chosen and chosen.deletion ~= "" and "Keep" or "Delete")
    panel:Fill("Window/Row", "Window/List/View/Rows", roles, function(row, role, index)
        row:Find("text", "Name"):SetTextValue(role.name)
        row:Find("text", "State"):SetTextValue(role.deletion ~= "" and role.deletion or role.level .. ", by the lake")
        row:Find("image", "Chosen"):Show(index == panel.chosen)
        row:Find("button", ""):OnClick(function() Choose(index) end)
    end)
end

local function Delete()
    local role = Login.Roles()[panel.chosen]
    if not role then
        return
    elseif role.deletion ~= "" then
        login:OnCancelDeleteRole(panel.chosen - 1)
    else
        Panels.Ask(("Delete %s?"):format(role.name), "Delete", "Keep", function()
            login:OnDeleteRole(panel.chosen - 1)
        end)
    end
end

function panel:Started()
    self:Find("button", "Window/Enter"):OnClick(function() Login.Play(self.chosen) end)
    self:Find("button", "Window/New"):OnClick(Login.BeginAnew)
    self:Find("button", "Window/Delete"):OnClick(Delete)
    self:Find("button", "Back"):OnClick(Login.Back)
end

-- The role that was played last stands first.
function panel:Shown()
    Login.EnterStage()
    Choose(1)
end

function panel:Closed()
    Login.LeaveStage()
end

Events.On(Events.RolesChanged, function()
    if not Voltis.PanelManager.IsPanelVisible "SelectPlayerPanel" then
        return
    elseif login.roleCount == 0 then
        Login.BeginAnew()
    elseif login.roleCount < panel.count then
        Choose(math.min(panel.chosen, login.roleCount))
    else
        Show()
    end
end)
