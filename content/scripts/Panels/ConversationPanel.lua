local Panels = require "Logic/Panels"
local Player = require "Logic/Player"
local Sheets = require "Logic/Sheets"
local Texts = require "Logic/Texts"

local panel = Panels.New "ConversationPanel"
local partner, talk, step

local function Show(name)
    step = talk[name]
    if not step then
        Panels.Close "ConversationPanel"
        return
    end
    local speaker
    if step.own then
        speaker = Texts.Plain(Player.role.role_name)
        panel.camera:SetUserDialogCamera()
    else
        speaker = Sheets.Creature(partner).client_info.show_name
        panel.camera:SetNpcDialogCamera(partner)
    end
    panel:Find("text", "Words/Speaker"):SetTextValue(speaker)
    panel:Find("text", "Words/Text"):SetTextValue(type(step.text) == "function" and step.text() or step.text)
    panel:Find("image", "Words/More"):Show(step.next ~= nil)
    panel:Fill("Answer", "Answers", step.answers or {}, function(row, answer)
        row:Find("text", "Text"):SetTextValue(answer[1])
        row:Find("button", ""):OnClick(function()
            Show(answer[2])
            if answer.opens then
                Panels.OpenWith(answer.opens, answer.shows)
            end
        end)
    end)
end

function panel:Started()
    self.camera = self:Find("object", "Camera")
    self:Find("button", "Anywhere"):OnClick(function()
        if step.next then
            Show(step.next)
        end
    end)
end

function panel:Shown()
    Panels.HoldPlayer("ConversationPanel", true)
    partner, talk = unpack(Panels.given.ConversationPanel)
    Show "hello"
end

function panel:Closed()
    Panels.HoldPlayer("ConversationPanel", false)
    self.camera:SetDialogCameraActive(false)
end
