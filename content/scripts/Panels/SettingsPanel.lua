local Panels = require "Logic/Panels"
local Settings = require "Logic/Settings"

local panel = Panels.New "SettingsPanel"

local pages = {[0] = "Sound", "Picture"}
local switches = {Music = "Sound", Audio = "Sound", Bloom = "Picture", MotionBlur = "Picture"}
local details = {[0] = "Plain", "Low", "Middle", "High", "Film"}
-- With the largest value of each, how it is told, and whether it is a whole number.
local sliders = {
    MusicVolume = {"Sound", 1, function(value) return ("%d%%"):format(value * 100 + 0.5) end},
    AudioVolume = {"Sound", 1, function(value) return ("%d%%"):format(value * 100 + 0.5) end},
    Players = {"Picture", 50, tostring, true},
    Detail = {"Picture", 4, function(value) return details[value] end, true},
}

local function ShowPage(chosen)
    for index, page in pairs(pages) do
        panel:Find("object", "Window/" .. page):Show(index == chosen)
    end
end

function panel:Started()
    self:Find("button", "Window/Close"):OnClick(function() Panels.Close "SettingsPanel" end)
    self:Find("tabs", "Window/Pages"):SetUITabClick(ShowPage)
    for name, page in pairs(switches) do
        local toggle = self:Find("toggle", ("Window/%s/%s/Toggle"):format(page, name))
        toggle:SetToggleisOn(Settings.Get(name))
        toggle:OnToggleValueChange(function(isOn) Settings.Set(name, isOn) end)
    end
    for name, row in pairs(sliders) do
        local page, largest, text, isWhole = unpack(row)
        local place = ("Window/%s/%s/"):format(page, name)
        local slider, value = self:Find("slider", place .. "Slider"), self:Find("text", place .. "Value")
        slider:SetSwitchBtnValue(Settings.Get(name) / largest)
        value:SetTextValue(text(Settings.Get(name)))
        slider:OnSwitchBtnValueChanged(function(share)
            local chosen = isWhole and math.floor(share * largest + 0.5) or share * largest
            if chosen ~= Settings.Get(name) then
                Settings.Set(name, chosen)
                value:SetTextValue(text(chosen))
            end
        end)
    end
end
