local Bag = require "Logic/Bag"
local Mail = require "Logic/Mail"
local Panels = require "Logic/Panels"

local panel = Panels.New "MailPanel"

-- What a letter needs beside its text: the line above it, the margins, and room for a gift.
local Above, Margin, GiftHeight = 44, 16, 60

local function HasGift(letter)
    return letter.gift ~= nil and not letter.isEmpty
end

local function HeightOf(letter)
    panel.measure:SetTextValue(letter.text)
    return Above + panel.measure:GetTextPreferredHeight() + Margin + (HasGift(letter) and GiftHeight or 0)
end

local function Take(letter)
    if HasGift(letter) then
        Bag.Add(letter.gift.icon, letter.gift.count)
    end
    letter.isNew, letter.isEmpty = false, true
    Mail.Keep()
end

local Show

local function FillRow(row, index)
    local letter = Mail[index]
    row:Find("rect", ""):SetHeight(HeightOf(letter))
    row:Find("text", "Title"):SetTextValue(letter.title)
    row:Find("text", "Sender"):SetTextValue(letter.from)
    row:Find("text", "Text"):SetTextValue(letter.text)
    row:Find("image", "New"):Show(letter.isNew == true)
    row:Find("rect", "Gifts"):Show(HasGift(letter))
    if letter.gift then
        row:Find("icon", "Gifts/Icon"):SetImageIcon(letter.gift.icon)
        row:Find("text", "Gifts/Name"):SetTextValue(("%s x %d"):format(Bag.kinds[letter.gift.icon].name, letter.gift.count))
    end
    row:Find("button", "Gifts/Take"):OnClick(function()
        Take(letter)
        Show()
    end)
    row:Find("button", ""):OnClick(function()
        letter.isNew = false
        Mail.Keep()
        row:Find("image", "New"):Show(false)
    end)
end

function Show()
    local gifts = 0
    for _, letter in ipairs(Mail) do
        gifts = gifts + (HasGift(letter) and 1 or 0)
    end
    panel:Find("text", "Window/Count"):SetTextValue(("%d letters, %d with a gift"):format(#Mail, gifts))
    panel:Find("button", "Window/TakeAll"):SetButtonGray(gifts == 0)
    panel.letters:FillList(#Mail, FillRow)
end

function panel:Started()
    self.letters, self.measure = self:Find("longList", "Window/Letters"), self:Find("text", "Window/Measure")
    self.letters:SetDynamicWarpGetItemSize(function(index) return HeightOf(Mail[index + 1]) end)
    self:Find("button", "Window/Close"):OnClick(function() Panels.Close "MailPanel" end)
    self:Find("button", "Window/TakeAll"):OnClick(function()
        for _, letter in ipairs(Mail) do
            Take(letter)
        end
        Show()
    end)
end

function panel:Shown()
    Show()
end
