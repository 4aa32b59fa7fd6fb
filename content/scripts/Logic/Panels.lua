-- Panels and their widgets for scripts. A panel's script is a file in Panels/ that is called like the panel:
--
--     local Panels = require "Logic/Panels"
--     local panel = Panels.New "GreetingPanel"
--
--     function panel:Started()
--         self.name = self:Find("field", "Form/Name")
--         self:Find("button", "Form/Hello"):OnClick(function()
--             self:Find("text", "Answer"):SetTextValue("Hello, " .. self.name:GetInputFieldValue())
--         end)
--     end
--
-- Started comes once for each time that the panel is loaded, Shown and Closed whenever it comes and goes, and Removed at
-- the end. Staged follows Shown when the 3D scene behind the panel is there, too. panel:On(Events.Said, ...) hears of what
-- happens meanwhile.

local Events = require "Logic/Events"

local manager = Voltis.PanelManager
local PressSound = 101

local Panels = {}

-- The client's codes for the kinds of widgets.
local kinds = {
    image = 1, text = 2, button = 3, rawImage = 4, toggle = 5, slider = 6, scrollBar = 7, dropdown = 8, field = 9,
    scrollView = 10, list = 12, object = 13, part = 14, rect = 15, tabs = 16, icon = 17, sprite = 18, richText = 19,
    avatar = 20, longList = 21, picture = 22, effect = 23, progressBar = 24, movingBar = 25,
    portrait = 32,
}

-- Every function of the panel manager is a method here: text:SetTextValue "a" is
-- Voltis.PanelManager.SetTextValue(panel, text, "a"), with the part between them for a widget of one.
local Widget = setmetatable({}, {__index = function(methods, name)
    local call = manager[name]
    methods[name] = function(self, ...)
        if self.part then
            return call(self.panel, self.part, self.id, ...)
        end
        return call(self.panel, self.id, ...)
    end
    return methods[name]
end})
Widget.__index = Widget

function Widget:Show(isShown)
    self:SetActive(self.kind, isShown and 1 or 0)
end

-- Of a button; nil takes the function away.
function Widget:OnClick(clicked)
    self:ButtonRemoveClick()
    if clicked then
        self:ButtonAddClick(function()
            Voltis.CallCorvaneFromLua.PlaySound(PressSound)
            clicked()
        end)
    end
end

local Part = {}
Part.__index = Part

-- Shows so many entries in a list, or a long one, that has objects only for those in sight. `fill` gets the row or cell,
-- and the number of the entry that it shows now.
function Widget:FillList(count, fill)
    local init = self.kind == kinds.longList and "InitDynamicWarpContent" or "InitWarpContent"
    self[init](self, count, function(panel, list, part, index)
        fill(setmetatable({panel = panel, part = part}, Part), index + 1)
    end)
end

local function IdOf(part, code, place)
    return part.part and manager.GetPanelComponent(part.panel, part.part, code, place)
        or manager.GetPanelComponent(part.panel, code, place)
end

-- What is not there does nothing. In a panel that has gone meanwhile that is no mistake, and else the log names who asks.
local Missing, WhoAsks = -1, 3
local function Check(part, id, kind, place)
    if id == Missing and IdOf(part, kinds.object, "") ~= Missing then
        Debugger.LogWarning(debug.traceback(('The panel has no %s "%s"'):format(kind, place), WhoAsks))
    end
end

-- A widget by its kind, and the path or the name of its object.
function Part:Find(kind, place)
    local code = kinds[kind]
    local id = IdOf(self, code, place)
    Check(self, id, kind, place)
    return setmetatable({panel = self.panel, part = self.part or false, kind = code, id = id}, Widget)
end

-- A part of the panel by its id: a copy of something, with widgets of its own.
function Part:Part(id)
    return setmetatable({panel = self.panel, part = id}, Part)
end

-- A motion that the panel's author has set up and named.
function Part:FindMotion(name, place)
    local id = manager.GetSarvelAnimationByID(self.panel, name, place)
    Check(self, id, "motion", place .. ":" .. name)
    return setmetatable({panel = self.panel, part = false, id = id}, Widget)
end

-- Shows as many copies of a hidden row as there are things, and lets `fill` see to each.
function Part:Fill(rowPlace, listPlace, things, fill)
    local row, list = self:Find("object", rowPlace), self:Find("object", listPlace)
    manager.DestroyChildren(self.panel, list.id)
    for index, thing in ipairs(things) do
        local part = manager.GetPanelCloneGameObject(self.panel, row.id, list.id)
        fill(self:Part(part), thing, index)
    end
end

-- Makes the module of a panel.
local panels = {}
function Panels.New(name)
    local panel = setmetatable({name = name}, Part)
    panels[name] = panel
    -- Once the panel's objects are there: its script is there from the start on.
    function panel:On(event, heard)
        Events.On(event, function(...)
            if self.panel then
                heard(...)
            end
        end)
    end
    local function tell(event)
        if panel[event] then
            panel[event](panel)
        end
    end
    local isShown, isStaged = false, false
    Events.On(Events.StageReady, function(stage)
        if stage == name then
            isStaged = true
            if isShown then
                tell "Staged"
            end
        end
    end)
    _G[name] = {
        OnStart = function(id)
            panel.panel = id
            tell "Started"
        end,
        OnShow = function()
            isShown = true
            tell "Shown"
            if isStaged then
                tell "Staged"
            end
        end,
        OnClose = function()
            isShown, isStaged = false, false
            tell "Closed"
        end,
        OnRemove = function() tell "Removed" end,
    }
    return panel
end

function Panels.Open(name)
    manager.ShowPanel(name, 1)
end

-- The panel's script finds the rest in Panels.given[name] when it is shown; one that is open is shown anew.
Panels.given = {}
function Panels.OpenWith(name, ...)
    Panels.given[name] = {...}
    Panels.Open(name)
    if panels[name].panel then
        panels[name]:Shown()
    end
end

function Panels.Close(name)
    manager.ShowPanel(name, 0)
end

-- The player stands still in the world while one of these is open.
local holders = {}
function Panels.KeepHolding()
    Voltis.EntityManagerToLua.EnableManualOperation(next(holders) == nil)
end
function Panels.HoldPlayer(name, isHeld)
    holders[name] = isHeld or nil
    Panels.KeepHolding()
end

-- Leads from one panel to the next, and back again when that one is left. The next one finds the rest in Panels.given.
local ways = {}

function Panels.Lead(from, to, ...)
    ways[to], Panels.given[to] = from, {...}
    Panels.Open(to)
end

function Panels.Leave(name)
    Panels.Close(name)
    if ways[name] then
        Panels.Open(ways[name])
        ways[name] = nil
    end
end

return Panels
