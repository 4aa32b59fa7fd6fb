-- Two panels that show what somebody says, or thinks, until the player has read it.

local Panels = require "Logic/Panels"

for _, name in ipairs {"CinemaDialogPanel", "AsidePanel"} do
    local panel = Panels.New(name)

    function panel:Started()
        self:Find("button", "Anywhere"):OnClick(function()
            local goOn = Panels.given[name][2]
            Panels.Close(name)
            if goOn then
                goOn()
            end
        end)
    end

    function panel:Shown()
        local words = Panels.given[name][1]
        self:Find("text", "Speaker"):SetTextValue(words.speaker or "")
        self:Find("text", "Text"):SetTextValue(words.text)
    end
end
