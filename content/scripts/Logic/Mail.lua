-- Letters to the player, the newest first. No server sends any yet: these lie there from the beginning. What a role has
-- done with them is kept on this device.

local Events = require "Logic/Events"

local Mail = {
    {
        title = "Welcome to the garden", from = "The gardener", isNew = true, gift = {icon = "tea", count = 5},
        text = "Dear guest,\nthe paths are swept and the carp are fed. If you walk around the lake once, you have seen "
            .. "everything; if you walk around it twice, you have begun to look. A little tea for the way is enclosed.",
    },
    {
        title = "The bridge", from = "The ferryman", isNew = true,
        text = "One board of the bridge is loose. I have marked it with a stone. Please do not take the stone away.",
    },
    {
        title = "Found at the shore", from = "A child", isNew = true, gift = {icon = "gem", count = 1},
        text = "This lay in the sand. It is too cold to play with. You can have it.",
    },
    {
        title = "Of lanterns, and how to hang them", from = "The lamplighter", gift = {icon = "lantern", count = 1},
        text = "Many people hang a lantern where they want to see something. That is a mistake. Hang it where you want to "
            .. "be found. The one that I enclose has a good wick. Keep it dry, turn it down when the moon is out, and "
            .. "never light it with a letter, not even with a long one like this.",
    },
    {title = "Tonight", from = "The cook", text = "Carp."},
    {
        title = "A plum tree bears too much", from = "The neighbour", gift = {icon = "gourd", count = 3},
        text = "We have made juice for three days, and the tree does not look any emptier. Help us.",
    },
    {
        title = "Concert on the terrace", from = "The musicians",
        text = "We play when the sun goes down. Bring a cushion. If it rains we play inside; if it rains inside, we stop.",
    },
}

-- One digit for each letter: 1 while its gift is there, and 2 more while it is new.
local Key, Gift, New = "Letters", 1, 2
local function Digits()
    local digits = {}
    for index, letter in ipairs(Mail) do
        digits[index] = (letter.gift and not letter.isEmpty and Gift or 0) + (letter.isNew and New or 0)
    end
    return table.concat(digits)
end
local first = Digits()

Events.On(Events.EnteredGame, function()
    local kept = PlayerPrefsManager.ReadLocalDatabase(Key, first, true)
    for index, letter in ipairs(Mail) do
        local digit = tonumber(kept:sub(index, index)) or 0
        letter.isNew, letter.isEmpty = digit >= New, digit % New == 0
    end
end)

function Mail.Keep()
    PlayerPrefsManager.SaveLocalDatabase(Key, Digits(), true)
    Events.Push(Events.LettersChanged)
end

function Mail.HasNew()
    for _, letter in ipairs(Mail) do
        if letter.isNew then
            return true
        end
    end
    return false
end

return Mail
