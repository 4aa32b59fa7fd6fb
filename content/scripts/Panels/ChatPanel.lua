local Chat = require "Logic/Chat"
local Client = require "Logic/Client"
local Events = require "Logic/Events"
local Panels = require "Logic/Panels"
local Portrait = require "Logic/Portrait"

local panel = Panels.New "ChatPanel"
local voices = Voltis.PanelManager

local channels = {[0] = "Garden", "Near", "News"}
local faces = {"smile", "laugh", "wink", "love", "sad", "wow", "heart", "bloom"}

-- What a line needs beside its text.
local Around = 44
local BesidePortrait = 36

local function Channel()
    return channels[panel.channels:SelectIndex()]
end

local function HeightOf(line)
    panel.measure:SetTextValue(line.text)
    return Around + panel.measure:GetTextPreferredHeight()
end

local function FillRow(row, index)
    local line = panel.lines[index]
    row:Find("rect", ""):SetHeight(HeightOf(line))
    row:Find("text", "Who"):SetTextValue(line.who)
    row:Find("rect", "Who"):SetLocalPosX(line.role and BesidePortrait or 0)
    row:Find("object", "Portrait"):Show(line.role ~= nil)
    if line.role then
        Portrait.Show(row, "Portrait", line.role)
    end
    row:Find("text", "When"):SetTextValue(line.at)
    row:Find("richText", "Text"):SetRichTextValue(line.text)
end

local function Show()
    panel.lines = {}
    for _, line in ipairs(Chat.lines) do
        if line.channel == Channel() then
            table.insert(panel.lines, line)
        end
    end
    for _, name in ipairs {"Say", "Send", "Face", "Speak"} do
        panel:Find("object", "Window/" .. name):Show(Chat.CanSay(Channel()))
    end
    panel.list:FillList(#panel.lines, FillRow)
    panel.list:DynamicMoveToEnd()
end

local function ShowFaces(isShown)
    panel:Find("object", "Window/Faces"):Show(isShown)
end

local function Say()
    ShowFaces(false)
    Chat.Say(Channel(), panel.field:GetInputFieldValue())
    panel.field:SetInputFieldValue ""
end

-- Everybody who listens in hears the others, and is heard by them.
local Room = "garden"
local isInRoom = false

local function ToggleRoom()
    isInRoom = not isInRoom
    if isInRoom then
        voices.AnchorJoinGuildRoom(Room)
    else
        voices.LeaveGuildRoom()
    end
    panel:Find("button", "Window/Room"):SetButtonValue(isInRoom and "Leave" or "Listen in")
end

-- Who draws the finger up and away while he speaks takes it back.
local isMeant
local function ShowSpeaking(isSpeaking)
    panel:Find("object", "Window/Speaking"):Show(isSpeaking)
    panel:Find("text", "Window/Speaking/Text"):SetTextValue(
        isMeant and "Speak now. Let go to send." or "Let go, and nobody hears it.")
end

-- Less is no message.
local SecondsToSpeak, HoldToSpeak = 0.5, 58002
local function LetSpeak(button)
    local since
    button:SetOnPressEventListener(function()
        isMeant, since = true, Client.ServerTime
        if voices.StartRecording() ~= 0 then
            Panels.Ask("There is no microphone.", "Close")
        end
    end)
    button:SetOnReleaseEventListener(function()
        ShowSpeaking(false)
        if voices.IsSpeaking() == 1 then
            voices.StopRecording(isMeant)
        end
        if not since or isMeant and Client.ServerTime - since < SecondsToSpeak then
            Events.Push(Events.Message, HoldToSpeak, {})
        end
        since = nil
    end)
end

function panel:Started()
    self.list, self.measure = self:Find("longList", "Window/Lines"), self:Find("richText", "Window/Measure")
    self.channels, self.field = self:Find("tabs", "Window/Channels"), self:Find("field", "Window/Say")
    self.list:SetDynamicWarpGetItemSize(function(index) return HeightOf(self.lines[index + 1]) end)
    self.channels:SetUITabClick(Show)
    self:Find("button", "Window/Close"):OnClick(function() Panels.Close "ChatPanel" end)
    self:Find("button", "Window/Send"):OnClick(Say)
    self:Find("button", "Window/Room"):OnClick(ToggleRoom)
    LetSpeak(self:Find("object", "Window/Speak"))
    local choice = self:Find("object", "Window/Faces")
    self:Find("button", "Window/Face"):OnClick(function() choice:Show(choice:ActiveSelf(choice.kind) == 0) end)
    for _, name in ipairs(faces) do
        self:Find("button", "Window/Faces/" .. name):OnClick(function()
            self.field:AddInputFieldValue((":%s:"):format(name))
            choice:Show(false)
        end)
    end
end

function panel:Shown()
    self:Find("button", "Window/Room"):SetButtonValue(isInRoom and "Leave" or "Listen in")
    Show()
end

Events.On(Events.ReturnedToLogin, function() isInRoom = false end)
Events.On(Events.Speaking, function() ShowSpeaking(true) end)
Events.On(Events.SpeechDrawn, function(isMeantNow)
    isMeant = isMeantNow
    ShowSpeaking(voices.IsSpeaking() == 1)
end)

Events.On(Events.Said, function(channel)
    if Voltis.PanelManager.IsPanelVisible("ChatPanel", 1) and channel == Channel() then
        Show()
    end
end)
