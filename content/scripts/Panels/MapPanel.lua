local Journeys = require "Logic/Journeys"
local Panels = require "Logic/Panels"

local panel = Panels.New "MapPanel"

local function Entries()
    local entries = {}
    for _, place in ipairs(Journeys.places) do
        table.insert(entries, {
            name = place.name, where = place.scene == Journeys.scene and "Here" or Journeys.SceneName(place.scene),
            go = function() Journeys.Go(place) end,
        })
    end
    for _, line in ipairs(Journeys.OtherLines()) do
        table.insert(entries, {
            name = "Line " .. line, where = "Among others", go = function() Journeys.ChangeLine(line) end,
        })
    end
    return entries
end

function panel:Started()
    self:Find("button", "Window/Close"):OnClick(function() Panels.Close "MapPanel" end)
end

function panel:Shown()
    self:Fill("Window/Row", "Window/List/View/Rows", Entries(), function(row, entry)
        row:Find("text", "Name"):SetTextValue(entry.name)
        row:Find("text", "State"):SetTextValue(entry.where)
        row:Find("button", ""):OnClick(function()
            Panels.Close "MapPanel"
            entry.go()
        end)
    end)
end
