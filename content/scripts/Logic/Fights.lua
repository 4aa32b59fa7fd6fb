-- Fights, ways and outfits: what the server says of them goes to the client, which shows it. What only players decide is
-- asked here.

local Entities = require "Logic/Entities"
local Events = require "Logic/Events"
local Panels = require "Logic/Panels"
local Player = require "Logic/Player"
require "Net/Network"

local Fights = {}
local client = Voltis.CallCorvaneFromLua

-- Notices that say one thing of somebody: its name, and the function that wants to know it.
local told = {
    SceneEntityModeChangeNotify = {"modes", "OnUpdateFightMode"},
    SceneFightModeNotify = {"fight_mode", "SetFightMode"},
    SceneActorStateNotify = {"state", "OnEntityStateChange"},
    SceneWingChangeNotify = {"wing_id", "OnWingChange"},
    SceneFabaoChangeNotify = {"fabao_id", "OnMagicWeaponChange"},
}
for name, row in pairs(told) do
    local field, tell = row[1], client[row[2]]
    Network.On(name, function(notice) tell(notice.entity_id, notice[field] or 0) end)
end

Network.On("SceneReviveNotify", function(notice) client.OnEntityRevive(notice.entity_id) end)

-- Who comes while somebody flies doesn't see what floats beside that one before he lands.
local OnTheGround = 0
Network.On("SceneFabaoChangeNotify", function(notice)
    local player = Entities.all[notice.entity_id]
    if player then
        player.person.fabao_id = notice.fabao_id or 0
    end
end)
Network.On("FlyChangeStateNotify", function(notice)
    local player = Entities.all[notice.entity_id]
    if player and player.id ~= Player.entityId and (notice.fly_state or OnTheGround) == OnTheGround then
        client.OnMagicWeaponChange(player.id, player.person.fabao_id or 0)
    end
end)

local CurrentLife = 1
Network.On("SceneViewPropNotify", function(notice)
    for _, number in ipairs(notice.view_prop or {}) do
        if (number.prop_type or CurrentLife) == CurrentLife then
            client.OnEntityCurHpChange(notice.entity_id, number.prop_value or 0)
        end
    end
end)

-- In thousandths of a unit a second. Without one nobody moves.
local MoveSpeed = 37
Network.On("SceneEntityPropertyUpdateNotify", function(notice)
    for _, number in ipairs(notice.prop_info or {}) do
        if number.prop_type == MoveSpeed then
            client.SetEntityMoveSpeed(notice.entity_id, number.prop_value)
        end
    end
end)

Network.On("SceneWingChangeNotify", function(notice)
    if notice.entity_id == Player.entityId then
        Player.role.wing_id = notice.wing_id or 0
    end
end)
Network.On("FashionSwitchNotify", function(notice)
    local noWeapon = 0
    client.OnEntityFashionChange(notice.entity_id, noWeapon, notice.fashion_show.show_data[1].id)
end)
-- Comes when one arrives somewhere, and after other wings.
Network.On("FlyInitNotify", function(notice)
    client.SetUserFlySpeedWing(Player.role.wing_id or 0)
    client.OnFlyOpenStateChange(notice.fly_data.is_open or false)
end)
Network.On("FlyChangeStateNotify", function(notice)
    local marksServer, changes = false, true
    client.OnEntityFlyStateChange(notice.entity_id, notice.fly_state or 0, marksServer, changes)
end)

-- Whom the client counts among what, for its choice of targets and of those that it shows; and the life that he brings.
local Kinds = {player = 2, npc = 11, plant = 15, monster = 20}
Events.On(Events.EntityCame, function(entity)
    local kind = entity.isPlayer and Kinds.player or entity.isMonster and Kinds.monster or entity.harvest and Kinds.plant
        or Kinds.npc
    if entity.id ~= Player.entityId and entity.hasHead then
        client.OnEntityLogicTypeChange(entity.id, kind)
    end
    if entity.life then
        client.OnEntityCurHpChange(entity.id, entity.life)
    end
end)

-- Experience, and now and then a new level.
Network.On("PlayerNumericalDataNotify", function(notice)
    for number, value in pairs(notice.num_data or {}) do
        if value ~= -1 then
            Player.numbers[number] = value
        end
    end
    Events.Push(Events.NumbersChanged)
end)

Network.On("PlayerPowerNotify", function(notice) Player.role.role_power = notice.role_power end)

-- All around see it.
local LevelEffects = 5
Events.On(Events.EntityCame, function(entity) entity.shownLevel = entity.level end)
Events.On(Events.EntityChanged, function(entity)
    if entity.isPlayer and entity.level ~= entity.shownLevel then
        entity.shownLevel = entity.level
        client.PlayAnimationFxSet(entity.id, LevelEffects)
    end
    if entity.id == Player.entityId and entity.level ~= Player.role.role_lv then
        Player.role.role_lv = entity.level
        Voltis.LuaHelper.GetLoginManager():UpdateRoleLevel(entity.level)
    end
end)

-- Where one gets up again.
local Here, AtGate = 1, 2
local Fallen = "You have fallen."
function Fights.SetDead(id, isDead)
    if id == Player.entityId and isDead == 1 then
        local function GetUp(where)
            return function() Network.Send("SceneReviveRequest", {revive_type = where}) end
        end
        local isAboveHim = true
        Panels.Ask(Fallen, "Get up", "At the gate", GetUp(Here), GetUp(AtGate), isAboveHim)
    end
end

-- Somebody else may have helped him up.
Network.On("SceneReviveNotify", function(notice)
    if notice.entity_id == Player.entityId then
        Panels.StopAsking(Fallen)
    end
end)

-- Somebody or something was touched.
function Fights.Touch(id)
    if Entities.Relation(id) == Entities.Enemy then
        Voltis.EntityManagerToLua.UserUseSkillBySlot(0)
    else
        Events.Push(Events.SpokenTo, id)
    end
end

-- Several stand behind one another: the first is meant, other players last.
function Fights.TouchFirst()
    local ids = client.GetTarget():ToTable()
    local first = ids[1]
    for _, id in ipairs(ids) do
        if not (Entities.all[id] or {}).isPlayer then
            first = id
            break
        end
    end
    client.LuaSetTarget(first)
    Fights.Touch(first)
end

return Fights
