-- Far places, and how the player gets there: on foot, through gates to other scenes, and by air where nothing else helps.

local Events = require "Logic/Events"
local Panels = require "Logic/Panels"
local Player = require "Logic/Player"
local Sheets = require "Logic/Sheets"
require "Net/Network"

local Journeys = {scene = 0, line = 0}
local client, entities = Voltis.CallCorvaneFromLua, Voltis.EntityManagerToLua

local Garden, Court, Meadow, Grotto = 1001, 1002, 1003, 1004
local Merchant = 2003

-- By the numbers of scenes. Who is sought has no place of his own.
Journeys.places = {
    {name = "The terrace", scene = Garden, x = 0, y = 0.55, z = -3},
    {name = "The pavilion", scene = Garden, x = 4.3, y = 0.59, z = 14.6},
    {name = "The heron's perch", scene = Garden, x = -32, y = 9.2, z = 43},
    {name = "The merchant", scene = Meadow, creature = Merchant},
    {name = "The ring of stones", scene = Meadow, x = 18.5, y = 4.24, z = 20.5},
    {name = "The pavilion at dusk", scene = Court, x = 0.8, y = 0.58, z = 23.6},
    {name = "The light in the grotto", scene = Grotto, x = 0, y = 0.7, z = 17},
}

function Journeys.SceneName(scene)
    return (Sheets.Scene(scene).client or {}).scene_name or ""
end

-- Who was sent somewhere stands there in the end.
Events.On(Events.WayEnded, function() entities.CheckUserBattle2Ground() end)

-- Each has a spot of his own there.
local function SpotOf(place)
    local turn, Beside = (Player.role.role_id or 0) * 2.4, 0.9
    return place.x + math.cos(turn) * Beside, place.y, place.z + math.sin(turn) * Beside
end

-- Ends what he does by himself: his way, and his hunt, also while the player's hand interrupts it.
local NothingByHimself = 0
function Journeys.Stop()
    client.SetUserAutoState(NothingByHimself)
end

local byPortals = true
function Journeys.Go(place)
    Journeys.Stop()
    if place.creature then
        local noFunction = 0
        entities.ExecuteTaskNpcTalkAction(place.scene, place.creature, noFunction, byPortals, nil)
    else
        local x, y, z = SpotOf(place)
        entities.MoveToPosition(place.scene, x, y, z, byPortals, 0.5, 0)
    end
end

-- Of a scene that has several, the numbers of the others.
local MainCity, Lines = 1, 3
function Journeys.OtherLines()
    local lines = {}
    for line = 1, Sheets.Scene(Journeys.scene).scene_type == MainCity and Lines or 0 do
        if line ~= Journeys.line then
            table.insert(lines, line)
        end
    end
    return lines
end

function Journeys.ChangeLine(line)
    local x, y, z = client.GetEntityPosition(Player.entityId, nil, nil, nil)
    entities.MoveToPosition(Journeys.scene, line, x, y, z, false, 0.5, 0)
end

Network.On("SceneSwitchSceneNotify", function(notice)
    Journeys.scene, Journeys.line = notice.scene_id or 0, notice.line_id or 0
end)

Events.On(Events.ReturnedToLogin, function() Journeys.scene = 0 end)

-- The next scene can't be shown. The login screen stands without one, too.
local SceneIsMissing = 12
local function GoHome(reason)
    Panels.Ask(reason, "Close")
    Voltis.LuaHelper.GetLoginManager():Return2Login(SceneIsMissing)
end

function Journeys.GiveUp()
    if Journeys.scene ~= 0 then
        GoHome(("%s can't be shown."):format(Journeys.SceneName(Journeys.scene)))
    end
end

-- True when the operator has opened the place since the game began: who only asked for one stands somewhere.
function Journeys.MissesUpdate()
    local isNowhere = entities.GetUserSceneId() == 0
    if isNowhere then
        GoHome "The world has a new place. Start the game again to update."
    end
    return isNowhere
end

-- Everybody may fly where the scene allows it. Who has no wings yet wishes for some: they say how fast he is.
local FirstWings = 1
Events.On(Events.EnteredGame, function()
    client.OnFlyOpenStateChange(true)
    local wings = Player.role.wing_id or 0
    if wings == 0 then
        Network.Send("GMCmdReport", {command = "wings " .. FirstWings})
    else
        client.SetUserFlySpeedWing(wings)
    end
end)
Network.On("SceneWingChangeNotify", function(notice)
    if notice.entity_id == Player.entityId then
        client.SetUserFlySpeedWing(notice.wing_id or 0)
    end
end)

function Journeys.CanFly()
    return Sheets.Scene(Journeys.scene).flyable == true
end

-- Nobody flies to what he can walk to, unless it is far.
local FarOff = 60
function Journeys.FliesTo(x, y, z)
    local ownX, ownY, ownZ = client.GetEntityPosition(Player.entityId, nil, nil, nil)
    return Journeys.CanFly() and math.sqrt((x - ownX) ^ 2 + (y - ownY) ^ 2 + (z - ownZ) ^ 2) > FarOff
end

return Journeys
