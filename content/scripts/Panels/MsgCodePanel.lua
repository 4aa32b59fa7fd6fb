local Events = require "Logic/Events"
local Messages = require "Logic/Messages"
local Panels = require "Logic/Panels"

local panel = Panels.New "MsgCodePanel"

local SecondsToRead = 3
-- Below whom the player fights, and above a window.
local Windows, Low, High = 1, -88, 4
local Around = 100
local shown = 0

function panel:Started()
    self.message, self.text = self:Find("object", "Message"), self:Find("text", "Message/Text")
    self.place = self:Find("rect", "Message")
end

panel:On(Events.Message, function(code, values)
    panel.text:SetTextValue(Messages.TextOf(code, values))
    panel.place:SetWidth(panel.text:GetTextPreferredWidth() + Around)
    panel.place:SetLocalPosY(Voltis.PanelManager.IsPanelLayerVisible(Windows) and High or Low)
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
