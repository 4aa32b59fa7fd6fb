-- Two who sell. For the ingots of the house an order gets a bill from the operator's shop; the channel takes the money for
-- it, and the game server brings the ingots. The merchant takes ingots for what he has.

local Bag = require "Logic/Bag"
local Events = require "Logic/Events"
local Panels = require "Logic/Panels"
local Player = require "Logic/Player"
local Sheets = require "Logic/Sheets"
require "Net/Network"

local Shop = {}

local ingots = {
    {charge = 1, name = "A pouch", icon = "purse", ingots = 60, price = 6},
    {charge = 2, name = "A gourd", icon = "gourd", ingots = 300, price = 30},
    {charge = 3, name = "A lantern full", icon = "lantern", ingots = 980, price = 98},
    -- More than the shop accepts at once.
    {charge = 4, name = "The whole lake", icon = "lotus", ingots = 30000, price = 2998},
}

local SecondsToAnswer = 12
local ordered

local function Order(good)
    -- The client places one order at a time.
    if ordered then
        return
    end
    ordered = good
    Voltis.Util.ChargeReadyRequest(good.charge, "ingots-" .. good.ingots, good.price, good.ingots)
    coroutine.start(function()
        coroutine.wait(SecondsToAnswer)
        if ordered == good then
            ordered = nil
            Panels.Ask("The shop does not answer. Nothing was bought.", "Close")
        end
    end)
end

-- Of the merchant, by their records.
local wares = {6, 7, 8}

-- What is being paid for, and how many ingots are left afterwards.
local bought, left

local function Buy(id)
    local item = Sheets.Item(id)
    local price, purse = item.item_basics.sell_price, Player.numbers.yuanbao or 0
    if purse < price then
        return Panels.Ask(("This costs %d ingots, and you have %d."):format(price, purse), "Buy ingots", "Another time",
            function() Panels.OpenWith("ShopPanel", Shop.house) end)
    end
    bought, left = item, purse - price
    Network.Send("GMCmdReport", {command = "buy " .. id})
end

local Told = 58005
Events.On(Events.NumbersChanged, function()
    if bought and Player.numbers.yuanbao == left then
        Bag.Find(bought.id)
        Events.Push(Events.Message, Told, {bought.item_client.show_name .. ": it is in your bag."})
        bought = nil
    end
end)

-- Each has a `title` and gives the lines of its goods: `icon`, `name`, `about`, `price`, and what happens when one is
-- bought.
Shop.house = {title = "The ingot house", hasHelp = true, Goods = function()
    local goods = {}
    for _, good in ipairs(ingots) do
        table.insert(goods, {
            icon = good.icon, name = good.name, about = good.ingots .. " ingots", price = "¥ " .. good.price,
            Buy = function() Order(good) end,
        })
    end
    return goods
end}
Shop.merchant = {title = "Silk, fans, lanterns", Goods = function()
    local goods = {}
    for _, id in ipairs(wares) do
        local item = Sheets.Item(id)
        table.insert(goods, {
            icon = item.item_client.icon, name = item.item_client.show_name, about = item.item_client.description,
            price = item.item_basics.sell_price .. " ingots", Buy = function() Buy(id) end,
        })
    end
    return goods
end}

-- A chat with people who know the customer.
function Shop.AskForHelp()
    local role = Player.role
    Voltis.PanelManager.SendCustomer("", role.gateway_id or 0, role.role_name, role.role_id, role.role_lv or 1,
        role.vip_level or 0)
end

Events.On(Events.Ordered, function(charge, bill)
    local good = ordered
    ordered = nil
    if good and good.charge == charge then
        Voltis.PanelManager.Payment(charge, good.ingots, good.price, good.name, bill, "ingots-" .. good.ingots, "")
    end
end)

Events.On(Events.OrderRefused, function()
    ordered = nil
    Panels.Ask("The shop does not accept this order.", "Close")
end)

return Shop
