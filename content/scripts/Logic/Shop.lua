-- What the ingot house sells. An order gets a bill from the operator's shop; the channel takes the money for it, and the
-- game server brings the ingots.

local Events = require "Logic/Events"
local Panels = require "Logic/Panels"
local Player = require "Logic/Player"

local Shop = {goods = {
    {charge = 1, name = "A pouch", icon = "purse", ingots = 60, price = 6},
    {charge = 2, name = "A gourd", icon = "gourd", ingots = 300, price = 30},
    {charge = 3, name = "A lantern full", icon = "lantern", ingots = 980, price = 98},
    -- More than the shop accepts at once.
    {charge = 4, name = "The whole lake", icon = "lotus", ingots = 30000, price = 2998},
}}

local SecondsToAnswer = 12
local ordered

function Shop.Order(good)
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
