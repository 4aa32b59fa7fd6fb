-- What happens, for whoever wants to know. The numbers are the client's own, the names those of the scripts.

local Events = {
    SceneEntered = 37,
    BlowsInARow = 70,
    LevelChanged = 1001,
    PlansChanged = 1003,
    SkillsChanged = 1601,
    PowerChanged = 2002,
    WayEnded = 2004,
    StageReady = 2007,
    SoulTouched = 2009,
    NoticesLoaded = 2010,
    FigureTouched = 2016,
    SpeechDrawn = 2017,
    SdkLogin = 2018,
    RoleNameRefused = 2022,
    ArenaLevel = 10602,
    ArenaDefeat = 10604,
    ArenaWin = 10605,
    ArenaBoss = 10606,
    ArenaBox = 10607,

    AtLogin = "at login",
    ReturnedToLogin = "returned to login",
    LoggedIn = "logged in",
    EnteredGame = "entered game",
    ConnectionLost = "connection lost",
    EntityCame = "entity came",
    EntityLeft = "entity left",
    EntityChanged = "entity changed",
    NumbersChanged = "numbers changed",
    TargetChosen = "target chosen",
    ServerChosen = "server chosen",
    RolesChanged = "roles changed",
    Message = "message",
    Said = "said",
    SpokenTo = "spoken to",
    Busy = "busy",
    Ordered = "ordered",
    OrderRefused = "order refused",
    PictureTaken = "picture taken",
    LettersChanged = "letters changed",
    PortraitChanged = "portrait changed",
    Speaking = "speaking",
    VoiceMessage = "voice message",
    ArenaEntered = "arena entered",
    ArenaCalm = "arena calm",
}

local listeners = {}

function Events.On(event, listener)
    listeners[event] = listeners[event] or Listeners()
    listeners[event]:Add(listener)
end

function Events.Push(event, ...)
    if listeners[event] then
        listeners[event](...)
    end
end

function Events.PushLater(seconds, event, ...)
    local count, values = select("#", ...), {...}
    coroutine.start(function()
        coroutine.wait(seconds)
        Events.Push(event, unpack(values, 1, count))
    end)
end

return Events
