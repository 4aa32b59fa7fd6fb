-- Everybody in sight, as the server describes them, and how they fare. The client asks here for what only the server
-- says, and tells what its fights change.

local Events = require "Logic/Events"
local Player = require "Logic/Player"
local Sheets = require "Logic/Sheets"
local Texts = require "Logic/Texts"
require "Net/Network"

-- By their ids: `name`, `title`, `level`, `isMonster`, `isPlayer`, and for who can be hurt `life` and `fullLife`. Players
-- have a `role`, a `mount`, and the role of the `driver` behind whom they have a `seat`; 0 is none. Their `person` is all
-- that the server tells of the role. What can be gathered has a `harvest`. Who `hasHead` wears that over his head; who
-- `isNameless` never does. No server knows who has an `ownSheet`: he lives on this client only.
local Entities = {all = {}, Friend = 0, Enemy = 2}

local Monster, Bullet, DropItem = 2, 6, 7
local Numbers = {"life", "fullLife", [4] = "level"}

local function Describe(record)
    local isThing = record.entity_type == Bullet or record.entity_type == DropItem
    local entity = {id = record.entity_id, hasHead = not isThing, ownSheet = record.ownSheet}
    local role = record.role_main_data
    if not entity.hasHead then
        return entity
    end
    if role then
        entity.name, entity.level, entity.isPlayer = Texts.Plain(role.role_name), role.role_lv, true
        entity.role, entity.person, entity.mount = role.role_id, role, record.mount_id or 0
        entity.driver, entity.seat = record.driver_role_id or 0, record.seat_id
    elseif record.pet_main_data then
        entity.name = (Sheets.Pet(record.pet_main_data.pet_sheet_id).pet_client or {}).name
    else
        local sheet = Sheets.Creature(record.sheet_id or 0)
        local shown = sheet.client_info or {}
        local ownName = record.creature_name or ""
        entity.name = ownName ~= "" and Texts.Plain(ownName) or shown.show_name
        entity.sheet = record.sheet_id
        entity.title, entity.level, entity.isMonster = shown.show_title, sheet.level, sheet.creature_type == Monster
        entity.harvest = sheet.gather_data
        entity.isNameless = shown.head_type == 0
        entity.hasHead = not entity.isNameless
    end
    return entity
end

local function Take(entity, numbers)
    for _, number in ipairs(numbers or {}) do
        local name = Numbers[number.prop_type or 1]
        if name then
            entity[name] = number.prop_value or 0
        end
    end
end

function Entities.Add(record)
    local entity = Describe(record)
    Take(entity, record.view_prop)
    Entities.all[entity.id] = entity
    Events.Push(Events.EntityCame, entity)
end

function Entities.AddOwn(sheetId, id, isHere)
    Entities.Add {entity_id = id, sheet_id = sheetId, ownSheet = sheetId}
    Entities.SetHead(id, isHere ~= false)
end

function Entities.Remove(id)
    local entity = Entities.all[id]
    Entities.all[id] = nil
    if entity then
        Events.Push(Events.EntityLeft, entity)
    end
end

-- All whom the server knows, but for one who stays.
function Entities.RemoveOthers(staying)
    for id, entity in pairs(Entities.all) do
        if id ~= staying and not entity.ownSheet then
            Entities.Remove(id)
        end
    end
end

local function Change(id, change)
    local entity = Entities.all[id]
    if entity then
        change(entity)
        Events.Push(Events.EntityChanged, entity)
    end
end

function Entities.SetLife(id, life)
    Change(id, function(entity) entity.life = tonumber(life) end)
end

function Entities.SetFullLife(id, life)
    Change(id, function(entity) entity.fullLife = tonumber(life) end)
end

function Entities.SetHead(id, hasHead)
    Change(id, function(entity) entity.hasHead = hasHead and not entity.isNameless end)
end

function Entities.FullLife(id)
    local entity = Entities.all[id]
    return entity and entity.fullLife or 0
end

function Entities.Relation(id)
    local entity = Entities.all[id]
    return entity and entity.isMonster and Entities.Enemy or Entities.Friend
end

-- From the player, as seen from above; none for who has no place yet.
function Entities.Distance(id)
    local own, place = Voltis.CallCorvaneFromLua.GetEntityPos(Player.entityId), Voltis.CallCorvaneFromLua.GetEntityPos(id)
    return own and place and math.sqrt((place[0] - own[0]) ^ 2 + (place[2] - own[2]) ^ 2)
end

local function AddAll(notice)
    for _, record in ipairs(notice.entity_list or {}) do
        Entities.Add(record)
    end
end
Network.On("SceneSwitchSceneNotify", function(notice)
    Entities.RemoveOthers(Player.entityId)
    AddAll(notice)
end)
Network.On("SceneEntityInEyeshotNotify", AddAll)
Network.On("SceneEntityOutEyeshotNotify", function(notice)
    for _, id in ipairs(notice.entity_id or {}) do
        Entities.Remove(id)
    end
end)
Network.On("SceneViewPropNotify", function(notice)
    Change(notice.entity_id, function(entity) Take(entity, notice.view_prop) end)
end)
Network.On("ScenePlayerDataNotify", function(notice)
    Change(notice.entity_id, function(entity) entity.person = notice.main_data end)
end)

return Entities
