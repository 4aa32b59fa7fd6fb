local Looks = require "Logic/Looks"
local Panels = require "Logic/Panels"

local panel = Panels.New "CompanionsPanel"

-- In the order of the tabs, with the client's numbers for what stands on a stage.
local kinds = {[0] = {name = "mounts", model = 7}, {name = "pets", model = 3}}

local function Show()
    local kind = kinds[panel.kinds:SelectIndex()]
    local function present(thing) Voltis.PanelManager.Show3DModel(kind.model, thing.id, 0) end
    Looks.Show(panel, "Things", Looks[kind.name], Looks[kind.name][1], present)
    present(Looks[kind.name][1])
end

function panel:Started()
    self.kinds = self:Find("tabs", "Kinds")
    self.kinds:SetUITabClick(Show)
    self:Find("button", "Close"):OnClick(function() Panels.Leave "CompanionsPanel" end)
end

function panel:Staged()
    Show()
end
