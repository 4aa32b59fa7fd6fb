-- What the player has chosen, kept on the device. A choice takes effect at once, and again with each start; what he never
-- touched is as the device has it.

local Events = require "Logic/Events"

local Settings = {}

-- By their names in the panel: the first choice, and who in the client hears of it.
local all = {
    Music = {true, "SetMusicEnable"}, MusicVolume = {0.8, "SetMusicVolume"},
    Audio = {true, "SetAudioEnable"}, AudioVolume = {0.8, "SetAudioVolume"},
    Bloom = {true, "SetBloom"}, MotionBlur = {true, "SetMotionBlur"}, Players = {20, "SetPlayerCount"},
}

function Settings.Get(name)
    return PlayerPrefsManager.ReadLocalDatabase("Setting" .. name, all[name][1])
end

function Settings.Set(name, value)
    PlayerPrefsManager.SaveLocalDatabase("Setting" .. name, value)
    SystemSettingManager[all[name][2]](value)
end

function Settings.Apply()
    for name, setting in pairs(all) do
        if PlayerPrefsManager.HasKey(PlayerPrefsManager.GetKey("Setting" .. name, false)) then
            SystemSettingManager[setting[2]](Settings.Get(name))
        end
    end
end

-- By then the device has been given what suits it.
Events.On(Events.AtLogin, Settings.Apply)

return Settings
