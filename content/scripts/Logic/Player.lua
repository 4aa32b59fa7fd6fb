-- The player's role, as the server described it when it entered the game.

local Player = {role = {}, numbers = {}}

function Player.Enter(entityBytes)
    Player.role = pb.decode("PBProto.PBEntityData", entityBytes).role_main_data or {}
end

function Player.Count(numberBytes)
    Player.numbers = pb.decode("PBProto.PBPlayerNumericalData", numberBytes)
end

return Player
