-- What the player carries. No server keeps a bag yet: this device does, for each of his roles.

local Events = require "Logic/Events"
local Sheets = require "Logic/Sheets"
require "Net/Network"

local Bag = {size = 500, things = {}}

-- By their icons. Who uses a thing hears something. It may heal so much of a hundred, or hold another thing. What one puts on
-- stays in the bag, and `opens` the panel that has it among the Looks, with the same icon.
Bag.kinds = {
    sword = {name = "Moon sword", group = "Gear", about = "It hums when the moon is full, and now and then for tea."},
    feather = {name = "Heron's feather", group = "Gear", about = "Whoever wears it steps more lightly over wet stones."},
    fan = {
        name = "Paper fan", group = "Gear", about = "Cools the face, and sends the gnats to the neighbours.",
        use = "Take in hand", opens = "WardrobePanel",
    },
    silk = {
        name = "Silk robe", group = "Gear", about = "The colour of the lake an hour before rain.",
        use = "Put on", opens = "WardrobePanel",
    },
    lantern = {
        name = "Lantern", group = "Gear", about = "Its light stays warm for a whole night.",
        use = "Set afloat", told = "It drifts out on the lake, and somebody will see it.",
    },
    tea = {
        name = "Green tea", group = "Food", about = "Wakes the mind. Best with a view of the lake.",
        use = "Drink", heals = 25, told = "The tea is hot, and the day is young.",
    },
    gourd = {
        name = "Plum juice", group = "Food", about = "From the trees behind the terrace.",
        use = "Drink", heals = 40, told = "Sweet, and gone too soon.",
    },
    fish = {
        name = "Red carp", group = "Food", about = "The cook pays well. The carp would pay better.",
        use = "Cook", heals = 60, told = "Crisp on the outside. You feel like a heron.",
    },
    lotus = {name = "Lotus blossom", group = "Treasure", about = "It opens in the morning, wherever it is."},
    bloom = {name = "Peony", group = "Treasure", about = "Picked with care, it lasts until somebody needs it."},
    jade = {name = "Ring of jade", group = "Treasure", about = "Cool to the touch, and older than the bridge."},
    gem = {name = "Drop of the lake", group = "Treasure", about = "Somebody froze a summer evening in it."},
    scroll = {
        name = "Sealed letter", group = "Treasure", about = "The address has faded.",
        use = "Read", told = "It says: whoever reads this is where he should be.",
    },
    purse = {
        name = "Purse", group = "Treasure", about = "Jingles when it is carried quickly.",
        use = "Open", holds = "jade", told = "A ring of jade was in it.",
    },
}

local function Put(icon, count)
    table.insert(Bag.things, {icon = icon, kind = Bag.kinds[icon], count = count})
end

-- As "tea 3 scroll 1".
local Key, First = "Bag", "tea 3 scroll 1"
Events.On(Events.EnteredGame, function()
    Bag.things = {}
    for icon, count in PlayerPrefsManager.ReadLocalDatabase(Key, First, true):gmatch "(%a+) (%d+)" do
        Put(icon, tonumber(count))
    end
end)

local function Keep()
    local texts = {}
    for _, thing in ipairs(Bag.things) do
        table.insert(texts, thing.icon .. " " .. thing.count)
    end
    -- An empty text would not be kept.
    PlayerPrefsManager.SaveLocalDatabase(Key, table.concat(texts, " ") .. " ", true)
end

-- Those of a group, or everything without one.
function Bag.Of(group)
    local things = {}
    for _, thing in ipairs(Bag.things) do
        if not group or thing.kind.group == group then
            table.insert(things, thing)
        end
    end
    return things
end

function Bag.Add(icon, count)
    for _, thing in ipairs(Bag.things) do
        if thing.icon == icon and thing.kind.group ~= "Gear" then
            thing.count = thing.count + count
            return Keep()
        end
    end
    Put(icon, count)
    Keep()
end

local Used = 58005
function Bag.Use(thing)
    local kind = thing.kind
    thing.count = thing.count - 1
    for index, each in ipairs(Bag.things) do
        if each == thing and thing.count == 0 then
            table.remove(Bag.things, index)
        end
    end
    Keep()
    if kind.heals then
        Network.Send("GMCmdReport", {command = "heal " .. kind.heals})
    end
    if kind.holds then
        Bag.Add(kind.holds, 1)
    end
    Events.Push(Events.Message, Used, {kind.told})
end

-- Something that lay on the ground, by its record.
function Bag.Find(item)
    Bag.Add(Sheets.Item(item).item_client.icon, 1)
end

return Bag
