local Looks = require "Logic/Looks"
local Panels = require "Logic/Panels"
local Player = require "Logic/Player"
require "Net/Network"

local panel = Panels.New "WardrobePanel"
local stage = Voltis.CallCorvaneFromLua

local function Wish(text, id)
    Network.Send("GMCmdReport", {command = text .. " " .. id})
end

-- In the order of the tabs: the things, how one of them is put on, and how it stays on outside.
local kinds = {
    [0] = {
        name = "clothes", wear = stage.OnWardrobeFashionChange, camera = 1,
        keep = function(id)
            local noWeapon = 0
            Player.clothes = {{id = id}}
            stage.OnEntityFashionChange(Player.entityId, noWeapon, id)
            Network.Send("FashionDressRequest", {fashion_id = id})
        end,
    },
    {
        name = "weapons", wear = stage.OnWardrobeShenbingChange, camera = 1,
        keep = function(id)
            Player.role.shenbing_id = id
            Voltis.EntityManagerToLua.GodWeaponSwitch(Player.entityId, id)
            Wish("weapon", id)
        end,
    },
    {
        name = "wings", wear = stage.OnWardrobeWingChange, camera = 2, flies = true,
        keep = function(id) Wish("wings", id) end,
    },
}

-- Wings come and go on the ground, and stay in the air.
local Standing, Flying = 0, 1
local function LookAtIt()
    local kind = kinds[panel.kinds:SelectIndex()]
    stage.SetWardrobeCameraParam(kind.camera, Player.role.occup_type or 1)
    local flies = kind.flies and panel.worn.wings.id ~= 0
    stage.OnWardrobeFlyStateChange(flies and Flying or Standing, false, true)
end

-- On the stage, or outside, where the camera goes around the player.
local function Enter(isOutside)
    panel.isOutside = isOutside
    panel:Find("button", "Place"):SetButtonValue(isOutside and "Back inside" or "Out to the world")
    stage.InitDardrobeScene(isOutside)
    stage.CreateWardrobePlayerEntity(panel.worn.weapons.id, panel.worn.clothes.id, panel.worn.wings.id, 0, 0, 0)
    stage.OnWardrobeSetPlayerRotate(0, 1.2, 0, 1.4, 2.4)
    if isOutside then
        stage.InitWardrobeLight "Sun"
        stage.AddCameraInfo(4.2, 24, 0)
        stage.AddCameraInfo(2.6, 10, 0)
        stage.StartSimpleCamera(0, false, false)
    else
        LookAtIt()
    end
end

local function ShowThings()
    local kind = kinds[panel.kinds:SelectIndex()]
    Looks.Show(panel, "Things", Looks[kind.name], panel.worn[kind.name], function(thing)
        panel.worn[kind.name], panel.changed[kind] = thing, true
        kind.wear(thing.id)
        if not panel.isOutside then
            LookAtIt()
        end
    end)
    if not panel.isOutside then
        LookAtIt()
    end
end

function panel:Started()
    self.kinds = self:Find("tabs", "Kinds")
    self.kinds:SetUITabClick(ShowThings)
    self:Find("button", "Close"):OnClick(function() Panels.Leave "WardrobePanel" end)
    self:Find("button", "Place"):OnClick(function() Enter(not self.isOutside) end)
end

-- Puts on what was chosen elsewhere, by its icon.
local function Wear(icon)
    for tab = 0, #kinds do
        local kind = kinds[tab]
        for _, thing in ipairs(Looks[kind.name]) do
            if thing.icon == icon then
                panel.worn[kind.name], panel.changed[kind] = thing, true
                panel.kinds:SetActiveTab(tab)
            end
        end
    end
end

-- Nobody sees the world meanwhile: the player stands still in it.
function panel:Shown()
    Panels.HoldPlayer("WardrobePanel", true)
    local clothes = Player.clothes[1]
    self.changed = {}
    self.worn = {
        clothes = Looks.Of(Looks.clothes, clothes and clothes.id),
        weapons = Looks.Of(Looks.weapons, Player.role.shenbing_id),
        wings = Looks.Of(Looks.wings, Player.role.wing_id or 0),
    }
    local given = Panels.given.WardrobePanel or {}
    Panels.given.WardrobePanel = nil
    Wear(given[1])
    ShowThings()
end

function panel:Staged()
    Enter(false)
end

function panel:Closed()
    Panels.HoldPlayer("WardrobePanel", false)
    for kind in pairs(self.changed) do
        kind.keep(self.worn[kind.name].id)
    end
end
