-- What cutscenes leave to the scripts: which one a newcomer sees, what is said in them, and who appears.

local Login = require "Logic/Login"
local Panels = require "Logic/Panels"
local Player = require "Logic/Player"

local client = Voltis.CallCorvaneFromLua

local Cutscenes = {}

local Arrival = 1

local captions = {
    "They say the lake remembers everybody who has ever crossed it.",
    "The garden is yours. Stay as long as you like.",
}
local talks = {
    {speaker = "Innkeeper", text = "There you are. The water has been restless since dawn."},
}
local asides = {
    {text = "The air smells of peach blossom, and of rain that has not fallen yet."},
    {title = "The stones hum", text = "Something old has woken up."},
    {title = "The hill is quiet", text = "Until the moss has grown again."},
}

-- The cutscene for who comes into the game now.
function Cutscenes.ForNewcomer()
    local isNew = Login.created ~= nil and Login.created == Player.role.role_name
    Login.created = nil
    return isNew and Arrival or 0
end

function Cutscenes.ShowCaption(id)
    Panels.OpenWith("CinemaCaptionPanel", captions[id])
end

-- These two have stopped the cutscene.
function Cutscenes.Talk(id)
    Panels.OpenWith("CinemaDialogPanel", talks[id] or {text = ""}, client.ContinueCurCutscene)
end

function Cutscenes.Think(id)
    Panels.OpenWith("AsidePanel", asides[id] or {text = ""}, client.ContinueCurCutscene)
end

-- One that the server wishes to be heard, while the game goes on.
function Cutscenes.ShowAside(id)
    if asides[id] then
        Panels.Tell(asides[id].title or "", asides[id].text)
    end
end

-- Who plays along, as the server writes it: "1:4001:1,502" is a wanderer with his weapon and his clothes, and the player
-- of role 502.
local function Cast(key)
    return key:gmatch "[^,]+"
end

function Cutscenes.Looks(key)
    local looks = {}
    for one in Cast(key) do
        local kind, weapon, clothes = one:match "^(%d+):(%d+):(%d+)$"
        if not kind then
            break
        end
        for _, number in ipairs {kind, weapon, clothes} do
            table.insert(looks, tonumber(number))
        end
    end
    return looks
end

function Cutscenes.Roles(key, count)
    local roles = {}
    for one in Cast(key) do
        table.insert(roles, tonumber(one) or 0)
    end
    return roles
end

return Cutscenes
