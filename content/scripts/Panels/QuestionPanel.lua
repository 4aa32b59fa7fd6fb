local Panels = require "Logic/Panels"

local panel = Panels.New "QuestionPanel"
local question
local BesideNo, AboveHim = 122, 215

-- With one answer where `no` is missing. The functions may be missing too. Who is asked above his head still sees himself.
function Panels.Ask(text, yes, no, onYes, onNo, isAboveHim)
    question = {text = text, yes = yes, no = no, onYes = onYes, onNo = onNo, isAboveHim = isAboveHim}
    Panels.Open "QuestionPanel"
    if panel.panel then
        panel:Shown()
    end
end

-- It has answered itself.
function Panels.StopAsking(text)
    if question and question.text == text then
        Panels.Close "QuestionPanel"
    end
end

local function Answer(answer)
    Panels.Close "QuestionPanel"
    if answer then
        answer()
    end
end

function panel:Started()
    self:Find("button", "Window/Yes"):OnClick(function() Answer(question.onYes) end)
    self:Find("button", "Window/No"):OnClick(function() Answer(question.onNo) end)
end

function panel:Shown()
    self:Find("object", "Shade"):Show(not question.isAboveHim)
    self:Find("rect", "Window"):SetLocalPosY(question.isAboveHim and AboveHim or 0)
    self:Find("text", "Window/Text"):SetTextValue(question.text)
    self:Find("button", "Window/Yes"):SetButtonValue(question.yes)
    self:Find("button", "Window/No"):SetButtonValue(question.no or "")
    self:Find("button", "Window/No"):Show(question.no ~= nil)
    self:Find("rect", "Window/Yes"):SetLocalPosX(question.no and BesideNo or 0)
end
