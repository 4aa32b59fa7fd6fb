-- What the player has chosen, kept on the device. A choice takes effect at once, and again with each start; what he never
-- touched is as the device has it.

local Events = require "Logic/Events"

local Settings = {}

-- The largest detail. The client counts the other way.
Settings.Richest = 4

-- By their names in the panel: the first choice, and who in the client hears of it.
local all = {
    Detail = {2, function(detail) SystemSettingManager.SetGraphicLevel(Settings.Richest - detail) end},
    Music = {true, "SetMusicEnable"}, MusicVolume = {0.8, "SetMusicVolume"},
    Audio = {true, "SetAudioEnable"}, AudioVolume = {0.8, "SetAudioVolume"},
    Bloom = {true, "SetBloom"}, MotionBlur = {true, "SetMotionBlur"}, Players = {20, "SetPlayerCount"},
}

function Settings.Get(name)
    return PlayerPrefsManager.ReadLocalDatabase("Setting" .. name, all[name][1])
end

local function Tell(name, value)
    local hears = all[name][2]
    if type(hears) == "string" then
        hears = SystemSettingManager[hears]
    end
    hears(value)
end

function Settings.Set(name, value)
    PlayerPrefsManager.SaveLocalDatabase("Setting" .. name, value)
    Tell(name, value)
end

-- What suits the device is the first choice.
function Settings.Suits(name, value)
    all[name][1] = value
end

function Settings.Apply()
    for name in pairs(all) do
        if PlayerPrefsManager.HasKey(PlayerPrefsManager.GetKey("Setting" .. name, false)) then
            Tell(name, Settings.Get(name))
        end
    end
end

-- By then the device has been given what suits it.
Events.On(Events.AtLogin, Settings.Apply)

return Settings
