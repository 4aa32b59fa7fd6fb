-- The texts that the client shows by their numbers. "{0}" stands for the first value that comes with it.

local Texts = require "Logic/Texts"

local Messages = {
    [58001] = "The picture is in your album.",
    [58002] = "Hold the button while you speak.",
    [58003] = "This part of the game is still on its way.",
    [58004] = "Everybody here has a name. What is yours?",
    [58005] = "{0}",
    [80000] = "The login server does not answer.",
    [80001] = "The login server can't be reached.",
    [80002] = "The login failed.",
    [80003] = "An account has letters, digits and \"_\" only.",
    [80004] = "Please enter an account.",
    [80005] = "The login server does not answer.",
    [80006] = "The role could not be made.",
    [80007] = "The server takes too long to make the role.",
    [80008] = "This name is not allowed.",
    [80009] = "The account has no roles.",
    [80010] = "There is no such role.",
    [80011] = "The server takes too long to let the role in.",
    [80012] = "The role was not let in.",
    [80013] = "The game server does not answer.",
    [80014] = "The game server can't be reached.",
    [80015] = "The game server does not let you in.",
    [80016] = "The game server does not know your role.",
    [80017] = "The game server takes too long.",
    [80022] = "This name is too long.",
    [53005] = "No way leads there.",
    [80018] = "Nobody knows the scene {0}.",
    [80019] = "Nobody knows where this is.",
    [50022] = "There is nobody to fight here.",
    [50900] = "One can't land here.",
    [50901] = "Only who hovers can land.",
    [50902] = "Only who hovers can go up or down.",
    [50904] = "Your wings need a moment.",
    [50905] = "Not while you fight other players.",
    [50907] = "Not while you do something else.",
    [50908] = "Not while you do something else.",
    [50909] = "Not while you do something else.",
    [50099] = "This does not work now.",
    [53000] = "One can't get off here.",
    [53002] = "Newcomers are left in peace.",
    [53006] = "You fight back at {0}.",
    [53100] = "This power does not wake here.",
    [56256] = "The film is in your album.",
    [80029] = "Nobody knows yet what is missing.",
    [-5030] = "There is no such line.",
    [-5031] = "This line is full.",
    [-408] = "Somebody has this name already.",
    [-5032] = "No way leads there.",
    [-5001] = "Nobody here knows this.",
    [-5002] = "Too far away.",
    [-5003] = "Not yet.",
    [-5004] = "First you have to get up.",
    [-5005] = "You need more power.",
    [-5006] = "Not before the world stands still again.",
    [-5010] = "Somebody was faster.",
    [-5011] = "This belongs to somebody else.",
    [-5012] = "Too far away.",
    [-5020] = "Not so fast.",
    [-11460] = "This server opens at {0}.",
}

Messages.UnknownScene = 80018

-- Something is laid on the player that keeps him from a skill: its number stands behind the first of these.
for effect = 0, 48 do
    Messages[50050 + effect] = "You are not able to do this now."
end

-- Other numbers are the return codes of servers.
function Messages.TextOf(code, values)
    return Messages[code] and Texts.Plain(Voltis.Util.StringFormat(Messages[code], values))
        or ("The server refuses: %d."):format(code)
end

return Messages
