local Events = require "Logic/Events"
local Messages = require "Logic/Messages"
local Panels = require "Logic/Panels"

local panel = Panels.New "MsgCodePanel"

local SecondsToRead = 3
local shown = 0

function panel:Started()
    self.message, self.text = self:Find("object", "Message"), self:Find("text", "Message/Text")
end

panel:On(Events.Message, function(code, values)
    panel.text:SetTextValue(Messages.TextOf(code, values))
    panel.message:Show(true)
    shown = shown + 1
    local this = shown
    coroutine.start(function()
        coroutine.wait(SecondsToRead)
        if this == shown then
            panel.message:Show(false)
        end
    end)
end)
