-- A wolf cub that lives on this client only. It waits beside the innkeeper, follows whoever touches it, also to
-- other scenes, and stays where it is touched again.

local Entities = require "Logic/Entities"
local Events = require "Logic/Events"
local Panels = require "Logic/Panels"

local entities = Voltis.EntityManagerToLua

local Cub, Garden = 2009, 1001
local follows = false

Events.On(Events.EnteredGame, function()
    follows = false
    entities.InitClientEntity(Cub, follows, Garden, 2, 0.55, 0.7, 3.9)
end)

Events.On(Events.SpokenTo, function(id)
    if (Entities.all[id] or {}).sheet == Cub then
        follows = not follows
        entities.UpdateClientEntity(Cub, follows)
        Panels.Say(id, follows and "Yip!" or "Hff.")
    end
end)
