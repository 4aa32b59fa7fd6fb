local Chat = require "Logic/Chat"
local Entities = require "Logic/Entities"
local Events = require "Logic/Events"
local Panels = require "Logic/Panels"

local manager = Voltis.PanelManager
local panel = Panels.New "BubblePanel"

local SecondsToRead = 4.6
local WidestText, Margin = 260, {32, 22}
-- Over the name, which is higher where there is a bar below it.
local OverName, OverBar = 30, 46

-- By number: what the server lets somebody say.
local lines = {
    "Welcome to the lake garden!",
    "The wolf keeps coming back. Could you see to it?",
    "Mind the carp.",
    "Who walks on my moss?",
    "Wolves along the path, boars behind the pond. On the hill sleeps worse.",
    "The merchant sells silk. The lake sells nothing.",
}
-- By number: what is said by whom, a creature's sheet, when the server lets it be said to all.
local talks = {{sheet = 2010, line = 4}}
-- What somebody says who is spoken to, in turn.
local answers, lastAnswer = {Innkeeper = {1, 2, 3}, ["Gate guard"] = {5, 6}}, {}

-- By entity, and those that wait for one.
local bubbles, free = {}, {}
local count = 0

local function New()
    count = count + 1
    local name = "Bubble" .. count
    local bubble = panel:Part(manager.GetPanelCloneGameObjectSetName(panel.panel, panel:Find("object", "Bubble").id,
        panel:Find("object", "").id, name))
    bubble.box = panel:Find("object", name .. "/Box")
    return bubble
end

local function Fill(bubble, text)
    local box, words = bubble:Find("rect", "Box"), bubble:Find("richText", "Box/Text")
    words:SetRichTextValue(text)
    box:SetWidth(math.min(words:GetTextPreferredWidth(), WidestText) + Margin[1])
    box:SetHeight(words:GetTextPreferredHeight() + Margin[2])
end

-- Over an entity's head, in place of what it said before.
function Panels.Say(entityId, text)
    local bubble = bubbles[entityId] or table.remove(free) or New()
    bubbles[entityId] = bubble
    manager.InitUIEntityFollowItem(panel.panel, bubble.part, entityId, 0, 0, 0)
    Fill(bubble, text)
    local hasBar = ((Entities.all[entityId] or {}).fullLife or 0) > 0
    bubble:Find("rect", "Box"):SetLocalPosY(hasBar and OverBar or OverName)
    bubble.box:Show(true)
    bubble.box:PlayAnimationClip "bubble"
    local said = {}
    bubble.said = said
    coroutine.start(function()
        coroutine.wait(SecondsToRead)
        if bubble.said == said then
            bubble.box:Show(false)
            bubbles[entityId], free[#free + 1] = nil, bubble
        end
    end)
end

function CallMethodFromCS.ShowTalkAlone(entityId, line)
    if lines[line] then
        Panels.Say(entityId, lines[line])
    end
end

function CallMethodFromCS.CreateBubbleTalk(number)
    local talk = talks[number]
    for id, entity in pairs(talk and Entities.all or {}) do
        if entity.sheet == talk.sheet then
            CallMethodFromCS.ShowTalkAlone(id, talk.line)
        end
    end
end

Events.On(Events.SpokenTo, function(entityId)
    local entity = Entities.all[entityId]
    local own = entity and answers[entity.name]
    if own then
        lastAnswer[entity.name] = (lastAnswer[entity.name] or 0) % #own + 1
        Panels.Say(entityId, lines[own[lastAnswer[entity.name]]])
    end
end)

-- What players say to those nearby.
Events.On(Events.Said, function(channel)
    local line = Chat.lines[#Chat.lines]
    for id, entity in pairs(channel == "Near" and Entities.all or {}) do
        if entity.isPlayer and entity.name == line.who then
            Panels.Say(id, line.text)
        end
    end
end)
