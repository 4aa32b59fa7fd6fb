-- What is said in the garden. The lines are rich texts: "<quad name=smile size=24 width=1/>" is a small picture, and
-- whoever touches a link tells CallMethodFromCS.OnClickTextEvent.

local Bag = require "Logic/Bag"
local Events = require "Logic/Events"
local Player = require "Logic/Player"
local Texts = require "Logic/Texts"
require "Net/Network"

local Chat = {lines = {}}

function Chat.Face(name)
    return ("<quad name=%s size=26 width=1/>"):format(name)
end

-- A link to a thing that somebody can carry.
function Chat.Thing(icon)
    return ("<color=#f2d08a><a href=thing:%s>[%s]</a></color>"):format(icon, Bag.kinds[icon].name)
end

-- What a player says comes with his role.
function Chat.Add(channel, who, text, role)
    table.insert(Chat.lines, {channel = channel, who = who, text = text, role = role, at = os.date "%H:%M"})
    Events.Push(Events.Said, channel)
end

-- The faces stand there as ":smile:".
local faces = {smile = true, laugh = true, wink = true, love = true, sad = true, wow = true, heart = true, bloom = true}
local function WithFaces(text)
    return (Texts.Plain(text):gsub(":(%a+):", function(name)
        return faces[name] and Chat.Face(name) or nil
    end))
end

-- The server's numbers for who hears it, and for what is said aloud.
local channels, Voice = {Garden = 1, Near = 2}, 2

local function Tell(channel, content)
    Network.Send("ChatRequest", {chat_channel = {channel_type = channels[channel]}, chat_content = content})
end

-- Only the garden's own people tell news.
function Chat.CanSay(channel)
    return channels[channel] ~= nil
end

function Chat.Say(channel, text)
    if not text:match "^%s*$" then
        Tell(channel, {chat_content = text})
    end
end

-- Its text is missing where nobody understood it.
Events.On(Events.VoiceMessage, function(file, seconds, text)
    Tell("Garden", {
        content_type = Voice, chat_content = text, chat_param = {file}, voice_sec = math.max(math.ceil(seconds), 1),
    })
end)

-- While nobody else is there the ferryman is company.
local answers = {
    "Well said. " .. Chat.Face "smile",
    "The carp think so too.",
    "Come over for a cup of " .. Chat.Thing "tea" .. "!",
    "I have to row. Later? " .. Chat.Face "wink",
}
local hasCompany = false
local function Answer(channel)
    coroutine.start(function()
        coroutine.wait(2)
        Chat.Add(channel, "The ferryman", answers[#Chat.lines % #answers + 1])
    end)
end

-- A touch lets one hear what was said aloud.
Network.On("ChatBroadcast", function(notice)
    local speaker, content = notice.chat_speaker.speaker_maindata, notice.chat_content
    local channel = notice.chat_channel.channel_type == channels.Near and "Near" or "Garden"
    local text = WithFaces(content.chat_content or "")
    if content.content_type == Voice then
        text = ("<color=#8ed8b0><a href=voice:%s>[ %d\" ]</a></color> %s"):format(
            (content.chat_param or {""})[1]:gsub("[<>]", ""), content.voice_sec or 1, text)
    end
    Chat.Add(channel, Texts.Plain(speaker.role_name), text, speaker)
    hasCompany = hasCompany or speaker.role_id ~= Player.role.role_id
    if not hasCompany then
        Answer(channel)
    end
end)

for _, line in ipairs {
    {"Garden", "The gardener", "Good morning! The lilies are open. " .. Chat.Face "bloom"},
    {"Garden", "The cook", "Whoever brings me a " .. Chat.Thing "fish" .. " gets lunch. " .. Chat.Face "laugh"},
    {"Near", "The ferryman", "I row over in five minutes, and again in ten. Nobody has to swim."},
    {"Garden", "A traveller", "Has anybody seen a " .. Chat.Thing "fan" .. "? I left it on the terrace, or on the other "
        .. "terrace, or on the way from one to the other. It is my grandmother's " .. Chat.Face "sad"},
    {"News", "The gardener", "Here is what the world makes of us: <color=#8ec8ff><a href=https://example.org/>"
        .. "a page about gardens</a></color>."},
    {"Garden", "The musicians", "Tonight on the terrace, when the sun goes down. Bring a " .. Chat.Thing "lantern"
        .. ". " .. Chat.Face "heart" .. Chat.Face "heart"},
    {"Near", "A child", "The heron looked at me. " .. Chat.Face "wow"},
} do
    Chat.Add(unpack(line))
end

return Chat
