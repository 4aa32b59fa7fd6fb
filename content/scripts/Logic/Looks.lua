-- What the player can be seen in and with, by the ids of the configuration.

local Looks = {callings = {"Wanderer", "Seer"}, emblems = {"feather", "lotus"}}

Looks.clothes = {
    {id = 1, icon = "silk", name = "Silk robe", about = "Cool, wide, and never ironed"},
    {id = 2, icon = "travel", name = "For long ways", about = "Smells of smoke and thyme"},
    {id = 3, icon = "armour", name = "Scales of the guard", about = "Each one has a number"},
}
Looks.weapons = {
    {id = 4001, icon = "sword", name = "Reed blade", about = "Bends, and comes back"},
    {id = 4002, icon = "spear", name = "Crane spear", about = "Keeps others at a distance"},
    {id = 4003, icon = "fan", name = "Paper fan", about = "A breeze with an edge"},
    {id = 4004, icon = "lantern_staff", name = "Willow staff", about = "Finds the way home"},
}
Looks.wings = {
    {id = 0, icon = "feather", name = "None", about = "Feet on the ground"},
    {id = 1, icon = "wings", name = "Wind feathers", about = "They come and go as they like"},
}
Looks.mounts = {
    {id = 1, icon = "deer", name = "Golden deer", about = "Carries two, if asked politely"},
}
Looks.pets = {
    {id = 1, icon = "crane", name = "Paper crane", about = "Folds itself at night"},
}

-- The one with this id; the first when there is none.
function Looks.Of(things, id)
    for _, thing in ipairs(things) do
        if thing.id == id then
            return thing
        end
    end
    return things[1]
end

-- Shows a list of such things in a panel that has a hidden "Row". `choose` is called with the one that is touched.
function Looks.Show(panel, list, things, chosen, choose)
    panel:Fill("Row", list .. "/View/Rows", things, function(row, thing)
        row:Find("icon", "Icon"):SetImageIcon(thing.icon)
        row:Find("text", "Name"):SetTextValue(thing.name)
        row:Find("text", "About"):SetTextValue(thing.about)
        row:Find("image", "Chosen"):Show(thing == chosen)
        row:Find("button", ""):OnClick(function()
            choose(thing)
            Looks.Show(panel, list, things, thing, choose)
        end)
    end)
end

return Looks
