local Events = require "Logic/Events"
local Looks = require "Logic/Looks"
local Panels = require "Logic/Panels"
local Player = require "Logic/Player"
local Portrait = require "Logic/Portrait"
local Texts = require "Logic/Texts"

local panel = Panels.New "RolePanel"

local doors = {Wardrobe = "silk", Companions = "deer", Soul = "soul", Wedding = "rings"}

local function ShowPortrait()
    Portrait.Show(panel, "Window/Portrait/Medal", Player.role)
    panel:Find("button", "Window/Portrait/Remove"):Show((Player.role.portrait_id or "") ~= "")
end

function panel:Started()
    self:Find("button", "Window/Close"):OnClick(function() Panels.Close "RolePanel" end)
    self:Find("button", "Window/Portrait/New"):OnClick(function()
        Panels.Close "RolePanel"
        Panels.TakePortrait()
    end)
    self:Find("button", "Window/Portrait/Remove"):OnClick(Portrait.Remove)
    for name, icon in pairs(doors) do
        self:Find("icon", "Window/Doors/" .. name .. "/Icon"):SetImageIcon(icon)
        self:Find("button", "Window/Doors/" .. name):OnClick(function()
            Panels.Close "RolePanel"
            Panels.Lead("RolePanel", name .. "Panel")
        end)
    end
end

function panel:Shown()
    local role = Player.role
    local function tell(place, value) self:Find("text", "Window/" .. place):SetTextValue(tostring(value)) end
    tell("Title", Texts.Plain(role.role_name))
    tell("Facts/Level/Value", role.role_lv or 1)
    tell("Facts/Calling/Value", Looks.callings[role.occup_type] or "")
    tell("Facts/Weapon/Value", Looks.Of(Looks.weapons, role.shenbing_id).name)
    tell("Facts/Power/Value", Player.Power())
    ShowPortrait()
    self:Find("avatar", "Window/Figure"):ShowUserAvatar(nil)
end

panel:On(Events.PortraitChanged, ShowPortrait)
