-- What players write, names too, is shown as they wrote it: the marks of a rich text are not for them.

local Texts = {}

function Texts.Plain(text)
    return ((text or ""):gsub("<", "‹"):gsub(">", "›"))
end

return Texts
