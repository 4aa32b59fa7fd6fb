-- What the configuration says of things, by their kinds and ids. Nothing is empty where there is no record.

local Sheets = {}

-- Numbers of config/manifest.xml, and the names of the records.
local kinds = {
    Scene = {1, "CfgSceneSheet"},
    Creature = {2, "CfgCreatureSheet"},
    Skill = {6, "CfgSkillSheet"},
    Item = {34, "CfgItemSheet"},
    Mount = {22, "CfgMountSheet"},
    Pet = {35, "CfgPetSheet"},
}

-- Sheets.Creature(2001), and so on.
for kind, row in pairs(kinds) do
    local known = {}
    Sheets[kind] = function(id)
        if not known[id] then
            local bytes = Ombrin.Common.GameConfigManager.GetISheetData(row[1], id, nil)
            known[id] = pb.decode("Ombrin.Common.Config." .. row[2], bytes or "")
        end
        return known[id]
    end
end

return Sheets
