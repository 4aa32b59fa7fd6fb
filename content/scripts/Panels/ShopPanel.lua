local Events = require "Logic/Events"
local Panels = require "Logic/Panels"
local Player = require "Logic/Player"
local Shop = require "Logic/Shop"

local panel = Panels.New "ShopPanel"

local function ShowPurse()
    panel:Find("text", "Window/Purse"):SetTextValue(("You have %d ingots"):format(Player.numbers.yuanbao or 0))
end

function panel:Started()
    self:Find("button", "Window/Close"):OnClick(function() Panels.Close "ShopPanel" end)
    self:Find("button", "Window/Help"):OnClick(Shop.AskForHelp)
end

function panel:Shown()
    local shop = Panels.given.ShopPanel and Panels.given.ShopPanel[1] or Shop.house
    self:Find("text", "Window/Title"):SetTextValue(shop.title)
    self:Find("button", "Window/Help"):Show(shop.hasHelp == true)
    self:Fill("Window/Row", "Window/Goods", shop.Goods(), function(row, good)
        row:Find("icon", "Icon"):SetImageIcon(good.icon)
        row:Find("text", "Name"):SetTextValue(good.name)
        row:Find("text", "Count"):SetTextValue(good.about)
        row:Find("button", "Buy"):SetButtonValue(good.price)
        row:Find("button", "Buy"):OnClick(good.Buy)
    end)
    ShowPurse()
end

Events.On(Events.NumbersChanged, function()
    if panel.panel then
        ShowPurse()
    end
end)
