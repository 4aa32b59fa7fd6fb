local Events = require "Logic/Events"
local Panels = require "Logic/Panels"

local panel = Panels.New "NoticePanel"
local login = Voltis.LuaHelper.GetLoginManager()

-- The notices come as titles with paragraphs.
local function TextOf(notice)
    local lines = {}
    for _, section in ipairs(notice.m_MainTitle or {}) do
        for _, title in ipairs(section.m_Title or {}) do
            for _, item in ipairs(title.m_Content and title.m_Content.m_Item or {}) do
                table.insert(lines, ("<color=#f2d08a><b>%s</b></color>\n%s"):format(item.m_Title, item.m_Text))
            end
        end
    end
    return #lines > 0 and table.concat(lines, "\n\n") or "There is nothing new."
end

function panel:Started()
    self:Find("button", "Window/Close"):OnClick(function() Panels.Close "NoticePanel" end)
end

local function Show()
    login:StartLoadNoticeConf(function(bytes)
        panel:Find("text", "Window/Text"):SetTextValue(TextOf(pb.decode("Ombrin.StartUp.ServerNotice", bytes)))
    end)
end

function panel:Shown()
    Show()
    login:NoticeRequest()
end

panel:On(Events.NoticesLoaded, Show)
