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
    self:Fill("Window/Row", "Window/Goods", Shop.goods, function(row, good)
        row:Find("icon", "Icon"):SetImageIcon(good.icon)
        row:Find("text", "Name"):SetTextValue(good.name)
        row:Find("text", "Count"):SetTextValue(good.ingots .. " ingots")
        row:Find("button", "Buy"):SetButtonValue("¥ " .. good.price)
        row:Find("button", "Buy"):OnClick(function() Shop.Order(good) end)
    end)
end

function panel:Shown()
    ShowPurse()
end

Events.On(Events.NumbersChanged, function()
    if panel.panel then
        ShowPurse()
    end
end)
