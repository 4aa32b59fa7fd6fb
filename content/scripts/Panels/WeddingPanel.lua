local Looks = require "Logic/Looks"
local Panels = require "Logic/Panels"

local panel = Panels.New "WeddingPanel"

-- Somebody who is dressed like this, or a person of the garden.
local partners = {
    {icon = "silk", name = "The Seer", about = "Knew it all along", style = 2, clothes = 1},
    {icon = "armour", name = "The Guard", about = "Off duty today", style = 1, clothes = 3},
    {icon = "tea", name = "The Innkeeper", about = "The guests sit already", npc = 2001},
    {icon = "purse", name = "The Merchant", about = "Gives a discount on rings", npc = 2003},
}

local function Present(partner)
    local isDressed = partner.npc == nil
    Voltis.PanelManager.ShowMarryModel(isDressed and 1 or 0, 4001, partner.style or 1, partner.clothes or 1, 0,
        partner.npc or 0)
end

function panel:Started()
    self:Find("button", "Close"):OnClick(function() Panels.Leave "WeddingPanel" end)
end

function panel:Shown()
    Looks.Show(self, "Partners", partners, partners[1], Present)
end

function panel:Staged()
    Present(partners[1])
end
