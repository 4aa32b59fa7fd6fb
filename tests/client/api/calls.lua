-- Calls every function that scripts have, with arguments of the kinds that it asks for but of unlikely values. What a
-- function refuses tells which kinds these are. Gives how many functions were called.
local place, helper = engine.Object.Find 'GameManager', Voltis.LuaHelper
local objects = {
    place, place.Transform, place:GetComponent 'TimerManager', place:GetComponent 'LuaManager',
    helper.GetNetManager(), helper.GetLoginManager(), helper.GetPlayerPrefsManager(), helper.GetGameConfigManager(),
    helper.GetCallCorvaneManager(), helper.GetType 'Voltis.TimerManager', Voltis.PlayerEntityToLua.New(),
}

local nothing = function() end
local values = {
    ['a number'] = {0, -1, 1, 2, 0 / 0, 1e300, -2147483649, 3000000000, 0.5},
    ['a boolean'] = {true, false},
    ['a string'] = {'', 'text', 'a/b.c', '../x', '{0} {9} {', '%s', '\0', ('x'):rep(5000)},
    ['an array'] = {{}, {1, 2}, {'a', {}}},
    ['a function'] = {nothing, function() error 'a callback' end},
}

local function pick(kind, round)
    local list = values[kind:gsub(' or nil$', '')] or objects
    return list[round % #list + 1]
end

local function call(run)
    local kinds, count, self = {}, 0, 0
    for round = 1, 40 do
        local arguments = {}
        for i = 1, count do
            arguments[i] = pick(kinds[i] or '', round)
        end
        local isFine, message = pcall(run, unpack(arguments, 1, count))
        if not isFine then
            local place, kind = message:match 'argument (%d+) has to be ([^\n]-), not '
            local least = message:match ': takes (%d+)'
            if message:find 'with a colon' then
                self, count = 1, math.max(count, 1)
            elseif message:find 'no form of it' then
                count = round % 8
            elseif least then
                count = least + self
            elseif kind then
                kinds[place + self] = kind
            end
        end
    end
end

local seen, called = {[_G] = true}, 0
local function visit(module)
    seen[module] = true
    for name, member in pairs(module) do
        -- These would end what the others need.
        if type(member) == 'function' and name ~= 'Destroy' and name ~= 'Close' then
            call(member)
            called = called + 1
        elseif type(member) == 'table' and not seen[member] then
            visit(member)
        end
    end
end

for _, module in ipairs {Debugger, NetManagerToLua, LoginManager, PlayerPrefsManager, SystemSettingManager, engine, Voltis,
    Ombrin, System} do
    visit(module)
end
return called
