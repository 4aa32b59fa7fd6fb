-- The player's role, as the server described it when it entered the game.

local Player = {entityId = 0, role = {}, clothes = {}, numbers = {}}

-- Gives the record that it is made from.
function Player.Enter(entityBytes)
    local entity = pb.decode("PBProto.PBEntityData", entityBytes)
    Player.entityId = entity.entity_id or 0
    Player.role = entity.role_main_data or {}
    Player.clothes = entity.fashion_view and entity.fashion_view.show_data or {}
    return entity
end

-- How strong he is.
function Player.Power()
    return tonumber(Player.role.role_power) or 0
end

function Player.Count(numberBytes)
    Player.numbers = pb.decode("PBProto.PBPlayerNumericalData", numberBytes)
end

return Player
