-- The player's role, as the server described it when it entered the game.

local Player = {entityId = 0, role = {}, numbers = {}}

-- In thousandths of a unit a second.
local WalkingSpeed = 4500

-- Gives the record that it is made from.
function Player.Enter(entityBytes)
    local entity = pb.decode("PBProto.PBEntityData", entityBytes)
    Player.entityId = entity.entity_id or 0
    Player.role = entity.role_main_data or {}
    return entity
end

-- Without a speed nobody moves.
function Player.StandUp()
    Voltis.CallCorvaneFromLua.SetEntityMoveSpeed(Player.entityId, WalkingSpeed)
end

function Player.Count(numberBytes)
    Player.numbers = pb.decode("PBProto.PBPlayerNumericalData", numberBytes)
end

return Player
