local Bag = require "Logic/Bag"
local Panels = require "Logic/Panels"

local panel = Panels.New "BagPanel"

local groups = {[0] = false, "Gear", "Food", "Treasure"}

local function ShowChosen()
    local thing = panel.chosen
    local function find(kind, name) return panel:Find(kind, "Window/Detail/" .. name) end
    for _, name in ipairs {"Icon", "Glow"} do
        find("rect", name):Show(thing ~= nil)
    end
    find("text", "Name"):SetTextValue(thing and thing.kind.name or "")
    find("text", "Kind"):SetTextValue(thing and thing.kind.group or "")
    find("text", "About"):SetTextValue(thing and thing.kind.about or "Touch a thing to look at it.")
    find("button", "Use"):Show(thing ~= nil and thing.kind.use ~= nil)
    if thing then
        find("icon", "Icon"):SetImageIcon(thing.icon)
        find("button", "Use"):SetButtonValue(thing.kind.use or "")
    end
end

local function FillCell(cell, index)
    local thing = panel.things[index]
    local icon = cell:Find("icon", "Icon")
    icon:Show(thing ~= nil)
    if thing then
        icon:SetImageIcon(thing.icon)
    end
    cell:Find("text", "Count"):SetTextValue(thing and thing.count > 1 and tostring(thing.count) or "")
    cell:Find("image", "Chosen"):Show(thing ~= nil and thing == panel.chosen)
    cell:Find("button", ""):OnClick(function()
        panel.chosen = panel.things[index]
        panel.items:ChangeAllWarpContent()
        ShowChosen()
    end)
end

local function Show()
    local group = groups[panel.kinds:SelectIndex()]
    panel.things = Bag.Of(group or nil)
    panel:Find("text", "Window/Space"):SetTextValue(("%d of %d places"):format(#Bag.things, Bag.size))
    panel.items:FillList(group and #panel.things or Bag.size, FillCell)
    ShowChosen()
end

function panel:Started()
    self.items, self.kinds = self:Find("list", "Window/Items"), self:Find("tabs", "Window/Kinds")
    self.kinds:SetUITabClick(function() self:Shown() end)
    self:Find("button", "Window/Close"):OnClick(function() Panels.Close "BagPanel" end)
    self:Find("button", "Window/Detail/Use"):OnClick(function()
        if self.chosen.kind.opens then
            Panels.Close "BagPanel"
            return Panels.Lead("BagPanel", self.chosen.kind.opens, self.chosen.icon)
        end
        Bag.Use(self.chosen)
        if self.chosen.count == 0 then
            self.chosen = nil
        end
        Show()
    end)
end

function panel:Shown()
    self.chosen = nil
    Show()
end
