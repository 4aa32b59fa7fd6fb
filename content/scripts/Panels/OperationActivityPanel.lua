-- What there is to do besides one's way: below the doors to the player's own things.

local Panels = require "Logic/Panels"

local panel = Panels.New "OperationActivityPanel"
local entities = Voltis.EntityManagerToLua

local Meadow, Grotto = 1003, 1004
local Wolf, Anybody = 2002, 0

-- By their buttons. Who hunts goes to the beasts and fights them by himself, until he is told otherwise.
local doors = {
    Arena = function() Panels.Open "ArenaPanel" end,
    Hunt = function() entities.ExectuerMoveToAttack(Meadow, Wolf, false) end,
    Grotto = function() entities.ExecuteTaskDungeon1Action(Grotto, Anybody) end,
    Shop = function() Panels.Open "ShopPanel" end,
    Picture = function() Panels.TakePicture() end,
}

function panel:Started()
    for name, open in pairs(doors) do
        self:Find("button", "Doors/" .. name):OnClick(open)
    end
end
