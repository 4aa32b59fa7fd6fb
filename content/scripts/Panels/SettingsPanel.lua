local Panels = require "Logic/Panels"
local Settings = require "Logic/Settings"

local panel = Panels.New "SettingsPanel"

local pages = {[0] = "Sound", "Picture"}
local switches = {Music = "Sound", Audio = "Sound", Bloom = "Picture", MotionBlur = "Picture"}
-- With the largest value of each, and how it is told.
local sliders = {
    MusicVolume = {"Sound", 1, function(value) return ("%d%%"):format(value * 100 + 0.5) end},
    AudioVolume = {"Sound", 1, function(value) return ("%d%%"):format(value * 100 + 0.5) end},
    Players = {"Picture", 50, function(value) return tostring(math.floor(value + 0.5)) end},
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
        local page, largest, text = unpack(row)
        local place = ("Window/%s/%s/"):format(page, name)
        local slider, value = self:Find("slider", place .. "Slider"), self:Find("text", place .. "Value")
        slider:SetSwitchBtnValue(Settings.Get(name) / largest)
        value:SetTextValue(text(Settings.Get(name)))
        slider:OnSwitchBtnValueChanged(function(share)
            Settings.Set(name, share * largest)
            value:SetTextValue(text(share * largest))
        end)
    end
end
