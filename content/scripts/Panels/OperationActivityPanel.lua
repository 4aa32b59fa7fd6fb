-- What there is to do besides one's way: below the doors to the player's own things.

local Hunting = require "Logic/Hunting"
local Panels = require "Logic/Panels"
local Shop = require "Logic/Shop"

local panel = Panels.New "OperationActivityPanel"
local entities = Voltis.EntityManagerToLua

local Grotto, Anybody = 1004, 0

-- By their buttons.
local doors = {
    Arena = function() Panels.Open "ArenaPanel" end,
    Hunt = Hunting.Begin,
    Grotto = function() entities.ExecuteTaskDungeon1Action(Grotto, Anybody) end,
    Shop = function() Panels.OpenWith("ShopPanel", Shop.house) end,
    Picture = function() Panels.TakePicture() end,
}

function panel:Started()
    for name, open in pairs(doors) do
        self:Find("button", "Doors/" .. name):OnClick(open)
    end
end
