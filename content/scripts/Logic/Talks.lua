-- What people say. A talk has steps by their names and begins with "hello". A step is a text with the answers to it, each
-- with the step that it leads to; without one the talk is over, and the panel that the answer `opens` takes its place, with
-- what it `shows`. A step with `next` goes on by itself, to "over" at the end, and `own` ones are said by
-- the player. A text may be a function.

local Advice = require "Logic/Advice"
local Entities = require "Logic/Entities"
local Events = require "Logic/Events"
local Journeys = require "Logic/Journeys"
local Panels = require "Logic/Panels"
local Player = require "Logic/Player"
local Shop = require "Logic/Shop"

local Talks = {}
local client, entities = Voltis.CallCorvaneFromLua, Voltis.EntityManagerToLua

-- By the people's creature sheets.
local talks = {
    [2001] = {
        hello = {
            text = "Welcome to the garden. Sit down or walk about: nobody here is in a hurry.",
            answers = {
                {"Who are you?", "who"},
                {"There is a wolf on your terrace.", "wolf"},
                {"What else is there to do?", "advice"},
                {"I will look around."},
            },
        },
        advice = {text = Advice.Text, answers = {{"I will try that."}, {"Who are you?", "who"}}},
        who = {
            text = "I keep the inn behind the pavilion. I pour the tea, and I remember who drank it.",
            answers = {{"Do you remember me?", "remember"}, {"About that wolf ...", "wolf"}, {"Thank you."}},
        },
        remember = {own = true, text = "Have I been here before? It feels as if I had.", next = "before"},
        before = {
            text = "Everybody asks that. The lake knows, but it only tells at dawn.",
            next = "wait",
        },
        wait = {own = true, text = "Then I will wait for the dawn.", next = "over"},
        wolf = {
            text = "He comes for the fish and stays for the view. Should he bite, the orange button is your friend.",
            answers = {{"Who are you, anyway?", "who"}, {"I will take care of him."}},
        },
    },
    [2003] = {
        hello = {
            text = "Silk, fans, lanterns! All of it dry, which is no small thing on a lake.",
            answers = {{"Show me.", opens = "ShopPanel", shows = Shop.merchant}, {"Another time."}},
        },
    },
}

local scene = 0
Events.On(Events.SceneEntered, function(id) scene = id end)

-- The player walks there first.
Events.On(Events.SpokenTo, function(id)
    local sheet = (Entities.all[id] or {}).sheet
    if talks[sheet] then
        Journeys.Stop()
        local anything, withCamera = 0, false
        entities.ExecuteTaskTalkAction(scene, sheet, anything, withCamera)
    end
end)

-- Who came by air may have stopped where nobody can stand. Then he flies on to a free place beside the other one.
local Beside, Sides = 1.5, 8
local function ComeDown(sheet)
    local own = client.GetEntityPos(Player.entityId)
    for id, entity in pairs(Entities.all) do
        local other = entity.sheet == sheet and client.GetEntityPos(id)
        if other and client.IsBlock(own[0], other[1], own[2], false) then
            for side = 1, Sides do
                local turn = side * 2 * math.pi / Sides
                local x, z = other[0] + math.cos(turn) * Beside, other[2] + math.sin(turn) * Beside
                if not client.IsBlock(x, other[1], z, false) then
                    return entities.MoveToPosition(scene, x, other[1], z, false, 0.5, 0)
                end
            end
        end
    end
end

function Talks.Begin(sheet)
    if talks[sheet] then
        ComeDown(sheet)
        Panels.OpenWith("ConversationPanel", sheet, talks[sheet])
    end
end

return Talks
