-- What the player carries. No server keeps a bag yet, so everybody begins with the same things.

local Sheets = require "Logic/Sheets"

local Bag = {size = 500, things = {}}

-- By their icons.
Bag.kinds = {
    sword = {name = "Moon sword", group = "Gear", about = "It hums when the moon is full, and now and then for tea."},
    feather = {name = "Heron's feather", group = "Gear", about = "Whoever wears it steps more lightly over wet stones."},
    fan = {name = "Paper fan", group = "Gear", about = "Cools the face, and sends the gnats to the neighbours."},
    lantern = {name = "Lantern", group = "Gear", about = "Its light stays warm for a whole night."},
    tea = {name = "Green tea", group = "Food", about = "Wakes the mind. Best with a view of the lake.", use = "Drink"},
    gourd = {name = "Plum juice", group = "Food", about = "From the trees behind the terrace.", use = "Drink"},
    fish = {name = "Red carp", group = "Food", about = "The cook pays well. The carp would pay better.", use = "Cook"},
    lotus = {name = "Lotus blossom", group = "Treasure", about = "It opens in the morning, wherever it is."},
    bloom = {name = "Peony", group = "Treasure", about = "Picked with care, it lasts until somebody needs it."},
    jade = {name = "Ring of jade", group = "Treasure", about = "Cool to the touch, and older than the bridge."},
    gem = {name = "Drop of the lake", group = "Treasure", about = "Somebody froze a summer evening in it."},
    scroll = {name = "Sealed letter", group = "Treasure", about = "The address has faded.", use = "Read"},
    purse = {name = "Purse", group = "Treasure", about = "Jingles when it is carried quickly.", use = "Open"},
}

local function Put(icon, count)
    table.insert(Bag.things, {icon = icon, kind = Bag.kinds[icon], count = count})
end

for turn = 1, 6 do
    for index, icon in ipairs {
        "sword", "tea", "lotus", "gourd", "jade", "fish", "fan", "gem", "feather", "purse", "lantern", "scroll",
    } do
        Put(icon, Bag.kinds[icon].group == "Gear" and 1 or (turn * 7 + index * 5) % 20 + 1)
    end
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

function Bag.Use(thing)
    thing.count = thing.count - 1
    for index, each in ipairs(Bag.things) do
        if each == thing and thing.count == 0 then
            table.remove(Bag.things, index)
        end
    end
end

function Bag.Add(icon, count)
    for _, thing in ipairs(Bag.things) do
        if thing.icon == icon and thing.kind.group ~= "Gear" then
            thing.count = thing.count + count
            return
        end
    end
    Put(icon, count)
end

-- Something that lay on the ground, by its record.
function Bag.Find(item)
    Bag.Add(Sheets.Item(item).item_client.icon, 1)
end

return Bag
