local Entities = require "Logic/Entities"
local Events = require "Logic/Events"
local Panels = require "Logic/Panels"
local Player = require "Logic/Player"

local manager = Voltis.PanelManager
local panel = Panels.New "HeadPanel"

-- By entity, and those that wait for one.
local bars, free = {}, {}

local own = {name = {1, 0.87, 0.6, 1}, life = {107, 209, 97, 255}}
local friend = {name = {0.85, 0.97, 0.77, 1}, life = {107, 209, 97, 255}}
local player = {name = {0.8, 0.9, 1, 1}, life = {90, 160, 235, 255}}
local monster = {name = {1, 0.72, 0.62, 1}, life = {219, 69, 51, 255}}

local function LookOf(entity)
    return entity.id == Player.entityId and own or entity.isMonster and monster or entity.isPlayer and player or friend
end

local function ShowLife(bar, entity)
    local full = entity.fullLife or 0
    local life = entity.life or full
    bar:Find("image", "Life"):Show(life > 0)
    if life > 0 then
        bar:Find("image", "Life/Left"):SetImageFillAmount(life / full)
    end
end

-- Who sits behind somebody has his name over that one's. Where there is no bar it is lower.
local places, OverDriver, WithoutBar = {Life = 8, Name = 28, Title = 70}, 76, -18
local function Place(bar, entity)
    local up = (entity.driver or 0) ~= 0 and OverDriver or (entity.fullLife or 0) > 0 and 0 or WithoutBar
    for name, place in pairs(bar.up ~= up and places or {}) do
        bar:Find("rect", name):SetLocalPosY(place + up)
    end
    bar.up = up
end

local function Fill(bar, entity)
    local look = LookOf(entity)
    bar:Find("text", "Name"):SetTextValue(entity.name or "")
    bar:Find("text", "Name"):SetTextColor(unpack(look.name))
    bar:Find("text", "Title"):SetTextValue(entity.title or "")
    bar:Find("image", "Life/Left"):SetImageColor(unpack(look.life))
    ShowLife(bar, entity)
    Place(bar, entity)
end

local function Take(entity)
    local bar = table.remove(free)
    local kind, id = entity.ownSheet and "ClientHeadInfo" or "HeadInfo", entity.ownSheet or entity.id
    if bar then
        manager["Fresh" .. kind](panel.panel, bar.part, id)
        return bar
    end
    return panel:Part(manager["Add" .. kind](panel.panel, panel:Find("object", "Head").id, id))
end

-- Without anybody to follow a bar is not seen.
local function Release(entity)
    local bar = bars[entity.id]
    bars[entity.id] = nil
    if bar then
        manager.FreshHeadInfo(panel.panel, bar.part, 0)
        free[#free + 1] = bar
    end
end

-- Over a dead beast its name would hang in the air.
local function Update(entity)
    if not entity.hasHead or entity.isMonster and entity.life == 0 then
        Release(entity)
    elseif bars[entity.id] then
        ShowLife(bars[entity.id], entity)
        Place(bars[entity.id], entity)
    elseif panel.panel then
        bars[entity.id] = Take(entity)
        Fill(bars[entity.id], entity)
    end
end

function panel:Started()
    for _, entity in pairs(Entities.all) do
        Update(entity)
    end
end

-- Somebody may come back under the same id.
Events.On(Events.EntityCame, function(entity)
    Release(entity)
    Update(entity)
end)
Events.On(Events.EntityLeft, Release)
Events.On(Events.EntityChanged, Update)
