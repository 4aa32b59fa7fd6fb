/*
 * Tests what the client offers to scripts by running script text in a LuaState and comparing the
 * results, mostly as text. The fixture gives each test a new state with the client added, and its
 * Show and Expect evaluate expressions there. The cases of one Expect run in order in the same
 * state, so globals and effects of earlier ones last. Some tests go the other way and let native
 * code call script functions, or listen to events that scripts raise. The last two take their
 * script and their list of names from files in the source folder.
 */
#include "client/api/ClientApi.h"
#include "client/core/base/ClientEventManager.h"
#include "client/core/neighbours/EntityServices.h"
#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/lua/framework/FrameworkTypes.h"
#include "client/lua/framework/TimerManager.h"
#include "client/lua/host/LuaManager.h"
#include "client/net/login/LoginManager.h"
#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/base/Text.h"
#include "engine/files/File.h"
#include "engine/frame/Frame.h"
#include "engine/object/ObjectWorld.h"
#include "schema/codec/Codec.h"
#include "tests/support/ScratchFolder.h"
#include "tests/support/folders/Folders.h"

#include <gmock/gmock.h>

using namespace Ombrin;
using namespace Common::ClientEvent;
using testing::ElementsAre;

namespace {

using Case = std::pair<std::string, std::string>;

class ApiTest : public testing::Test {
protected:
    ApiTest() {
        lua.emplace();
        AddClientToScripts(*lua);
        // select('#', ...) counts nils at the end too, so a result of nil shows up as "nil"
        // instead of vanishing. The results are joined with a blank, so two texts with nothing in
        // the second leave a blank at the end.
        lua->Run({"function show(...) local t = {...} for i = 1, select('#', ...) do t[i] = tostring(t[i]) end "
                  "return table.concat(t, ' ') end"},
                 "=show");
    }
    ~ApiTest() override {
        // The state goes first, because its values may still refer to objects of the scene and to
        // services.
        lua.reset();
        engine::ObjectWorld::ClearScene();
        engine::EndServices();
    }

    // All results of an expression, or the first line of its error.
    std::string Show(const std::string& expression) {
        try {
            // The "=" makes Lua use the name as it stands, so errors begin with "test:1:", which
            // the expected texts rely on.
            return lua->Run<std::string>({"return show(" + expression + ")"}, "=test");
        } catch (const LuaError& error) {
            const std::string text = error.what();
            return text.substr(0, text.find('\n'));
        }
    }

    void Expect(std::initializer_list<Case> cases) {
        // A case that fails is printed with its expression, and the rest still run.
        for (const auto& [expression, wanted] : cases)
            EXPECT_EQ(Show(expression), wanted) << expression;
    }

    engine::LogCapture log;
    ScratchFolder m_folder;
    std::optional<LuaState> lua;
};

}

TEST_F(ApiTest, ToolboxOfTheScripts) {
    // Five bytes, which GetFileLength has to report below.
    engine::ReplaceFile(m_folder / "some.tar.gz", "12345");
    engine::ReplaceFile(m_folder / "data/client/phone.json", R"({"activity": {"getNotchSize": "80#1080#90"}})");
    // Lets the expressions build paths into the scratch folder.
    lua->Globals().Add({{"folder", m_folder.Path()}});
    lua->Run({"Util, Call = Voltis.Util, Voltis.CallCorvaneFromLua"}, "=test");
    // Util.Int cuts towards zero, so -2.9 gives -2. 9007199254740993 is 2^53 + 1, which a double
    // can't hold, so it shows that Long keeps whole numbers exact. Random(3, 4) has to be 3
    // because the upper end is left out. The two times are compared by length only, since their
    // values change with the clock.
    Expect({
        {"Util.Int(2.9), Util.Int('12'), Util.Int(-2.9)", "2 12 -2"},
        {"Util.Long('9007199254740993'), Util.Long(5)", "9007199254740993 5"},
        {"Util.Float(0.125) < 0.125, Util.Float(2)", "true 2"},
        {"Util.Random(3, 4), Util.Random(3, 3), Util.Random(0.5, 0.5)", "3 3 0.5"},
        {"Util.Uid('role_12_345'), Util.StringFormat('{0} of {1}', {'one', 2})", "345 one of 2"},
        {"Util.GetSecurityMd5String('a', 'b')", "0CC9CD4DD26C5137B675A0D819CB9AB0"},
        {"Util.CheckAcountRight('Ann_7'), Util.CheckAcountRight(nil)", "true false"},
        {"Util.GetFileText(folder .. '/some.tar.gz'), Util['nil']", "12345 nil"},
        {"Util.PBDataPath == Util.DataPath .. '/config_dat/', Voltis.UtilManual.PBDataPathEx == Util.PBDataPath",
         "true true"},
        {"Voltis.AppConst.LuaBundleMode, Voltis.AppConst.AppPrefix", "true Voltis_"},

        // A place is left for each text that the function fills.
        {"Call.GetFileName('a/b/x.tar.gz', nil), Call.GetFileName(nil, nil)", "x.tar.gz "},
        {"Call.GetFileExtension('a.b/x', nil), Call.GetFileExtension('x.tar.gz', nil)", " .gz"},
        {"Call.GetFileNameWithoutExtension('a/x.tar.gz', nil)", "x.tar"},
        {"Call.GetFileLength(folder .. '/some.tar.gz', nil), Call.GetFileLength(nil, nil)", "5 0"},
        {"Call.GetFileLength('none', nil)", "test:1: no file none"},
        {"#Call.GetCurTimeStamp(nil) - #Call.GetCurTime(nil)", "3"},
        {"Call.GetCurTime()", "test:1: invalid arguments to method: Voltis.CallCorvaneFromLua.GetCurTime: takes 1 "
                              "argument, not 0"},
        {"Call.CurLang()", "cn"},
        // Two thirds of its height, and its size.
        {"Call.GetNotchSize(nil, nil, nil)", "1080 90 52"},
        {"Voltis.KTPlayManagerToLua.UpdateProfile('Ann', nil, 1)", ""},
    });
}

TEST_F(ApiTest, ScriptsKeepPreferences) {
    // The role id 7 is what ends the key "Qf.Xj.switch_7" that is looked for below.
    struct KnownUser : EntityServices {
        std::optional<UserFacts> User() override { return UserFacts{.roleId = 7}; }
    };
    EntityServices::Install(std::make_unique<KnownUser>());
    // "switch" is saved with a third argument of true, and the cases below find it only when they
    // pass the same. The list is read back as one text, joined with commas.
    lua->Run({"P = PlayerPrefsManager P.SaveLocalDatabase('text', 'a') P.SaveLocalDatabase('number', 2.5) "
              "P.SaveLocalDatabase('switch', true, true) P.SaveLocalDatabaseList('list', {1, 2})"},
             "=test");
    // HasKey wants the full key: the bare "text" is not found, but what GetKey makes of it is. A
    // nil as the default still reads the stored text, whereas a table fits no form of the call and
    // raises an error.
    Expect({
        {"P.ReadLocalDatabase('text', 'b'), P.ReadLocalDatabase('number', 1), P.ReadLocalDatabase('none', 1)",
         "a 2.5 1"},
        {"P.ReadLocalDatabase('switch', false), P.ReadLocalDatabase('switch', false, true)", "false true"},
        {"P.ReadLocalDatabase('list', '')", "1,2"},
        {"P.HasKey('text'), P.HasKey(P.GetKey('text', false)), P.HasKey('Qf.Xj.switch_7')", "false true true"},
        {"P.ReadLocalDatabase('text', nil)", "a"},
        {"P.ReadLocalDatabase('text', {})",
         "test:1: invalid arguments to method: PlayerPrefsManager.ReadLocalDatabase: no form of it takes (a string, a "
         "table)"},
    });
}

TEST_F(ApiTest, ScriptsRaiseEventsOfTheClient) {
    PBProto::PBMsgNewRoleResponse roles;
    // The level 9 is what event 44 has to carry below.
    roles.mutable_acc_role_list()->add_acc_role()->set_role_lv(9);
    LoginManager::GetInstance().OnNewRoleResponse(&roles);
    std::vector<std::string> heard;
    const EventDelegate hear([&heard](const ClientEvent& event) {
        // Reads parameter 0 both as text and as a number, and parameter 1 as a switch. What is
        // missing or of another type shows as nothing, 0 or False, so "11156 a0 False" is the text
        // "a" with no number and no switch.
        heard.push_back(engine::Format("{0} {1}{2} {3}", event.eventID(), event.GetParameter<std::string>(0),
                                       event.GetParameter<int>(0), event.GetParameter<bool>(1)));
    });
    for (const int id : {44, 46, 1023, 5000, 11156, 11157})
        ClientEventManager::GetInstance().RegisterEvent(id, hear);
    lua->Run({"local Call = Voltis.CallCorvaneFromLua Call.SelectPlayerLoadTexture(0) Call.SelectPlayerLoadTexture(1) "
              "Call.FirstSelectPlayerLoadTexture() Call.UpdateUserLevel(3) Call.CreatePlayerLoadTexture(4) "
              "Call.OnMainWindowPanelHideEvent('a') Call.OnMainWindowPanelToggleEvent('b', true) "
              "Call.PushEvent(5000, true, 0, {12, true}) Call.PushEvent(5000, false, 0, nil)"},
             "=test");
    // The second PushEvent is not among these: with false as its second argument the event waits
    // for the manager's next Update.
    EXPECT_THAT(heard, ElementsAre("44 9 False", "46 0 False", "1023 3 False", "1023 4 False", "11156 a0 False",
                                   "11157 b0 True", "5000 12 True"));
    // Only now is the waiting event raised, with no parameters, hence 0 and False.
    ClientEventManager::GetInstance().Update(0);
    EXPECT_EQ(heard.back(), "5000 0 False");
}

TEST_F(ApiTest, ScriptsOpenTheGateOfCalls) {
    lua->Run({"count = 0 CallMethodFromCS = {OnJoystickMoveSta = function() count = count + 1 end}"}, "=test");
    lua->Start();
    // Sets the count back, changes the registrations, makes the native call once and returns how
    // often the script heard it. Registrations last from one use to the next; only the count
    // starts again.
    const auto callsAfter = [this](const std::string& script) {
        lua->Run({"count = 0 local Call = Voltis.CallCorvaneFromLua " + script}, "=test");
        CallLuaMethodManager::OnCallLuaMethod(ECLM_OnJoystickMoveSta);
        return lua->Run<int>({"return count"}, "=test");
    };
    // Neither another number nor a negative one lets this call through.
    EXPECT_EQ(callsAfter("Call.RegisterCallLuaMethod(7) Call.RegisterCallLuaMethod(-1)"), 0);
    EXPECT_EQ(callsAfter("Call.RegisterCallLuaMethod(1)"), 1);
    EXPECT_EQ(callsAfter("Call.UnRegisterCallLuaMethod(1)"), 0);
}

TEST_F(ApiTest, ScriptsReachWhatStandsInTheScene) {
    // Needed before the script can ask for the TimerManager by name.
    Voltis::AddFrameworkTypes();
    const auto place = engine::Object::Create("GameManager");
    place->AddComponent<Voltis::TimerManager>();
    const auto arm = engine::Object::Create("arm", &place->GetTransform());
    // Makes the tree GameManager, arm, hand, which the paths below walk.
    engine::Object::Create("hand", &arm->GetTransform());
    lua->Run({"Util, Place = Voltis.Util, engine.Object.Find('GameManager') "
              "Timers = Place:GetComponent('TimerManager') Timers.Interval = 2"},
             "=test");
    // Child takes an object or a component as its start and gives nil for a path that leads
    // nowhere. The hand stands at the arm's origin, so moving the arm to z = 3 moves the hand's
    // world position there too. The later cases need the tree, so ClearChild comes after them.
    Expect({
        {"Util.Child(Place, 'arm/hand').Name, Util.Child(Timers, 'arm').Name, Util.Child(Place, 'leg')",
         "hand arm nil"},
        {"Util.TranPeer(Util.TranChild(Place.Transform, 'arm'), 'arm').Object == Util.Child(Place, 'arm')", "true"},
        {"Place:GetComponent(Voltis.LuaHelper.GetType('Voltis.TimerManager')) == Timers, Timers.Interval", "true 2"},
        {"Voltis.LuaHelper.GetType('Voltis.Missing'), Util.Child(nil, 'arm')", "nil nil"},
        {"(function() Util.Child(Place, 'arm').Transform.LocalPosition = {x = 1, y = 2, z = 3} "
         "return Util.TranChild(Place, 'arm/hand').Position.z end)()",
         "3"},
        {"Util.ClearChild(Place)", ""},
        {"Util.Child(1, 'arm')",
         "test:1: invalid arguments to method: Voltis.Util.Child: argument 1 has to be an object, a component or nil, "
         "not a number"},
    });
    // The children are counted only after a frame has passed, so the test asks nothing of the
    // count right after ClearChild.
    engine::Frame::Step(0.1);
    EXPECT_EQ(place->GetTransform().ChildCount(), 0);
}

TEST_F(ApiTest, NativeCodeCallsTheScriptsBack) {
    // Three bytes, one of them a line break, to show that GetClientPBC hands the contents over
    // unchanged.
    engine::ReplaceFile(m_folder / "resources/DataAndroid/config_dat/client_desc.bin", "a\nb");
    lua->Run({"Util, Helper, heard = Voltis.Util, Voltis.LuaHelper, '' "
              "function Hear(bytes) heard = heard .. #bytes .. ' ' end "
              "Util.StartLoadServiceConf(Hear) Util.StartLoadServiceRoleList(Hear) Util.StartLoadServiceRoleList(nil) "
              "Util.GetClientPBC(Hear) Util.GetMsgPBC(Hear) Helper.OnCallLuaFunc('a\\0b', Hear) "
              "Helper.OnJsonCallFunc('secret', Hear)"},
             "=test");
    // One length for each call that was given Hear, in order; the nil in between adds nothing. The
    // 3 for 'a\0b' shows that a zero byte doesn't cut the text short, and 6 is the length of
    // "secret".
    EXPECT_EQ(Show("heard"), "0 0 3 0 3 6 ");
    // What goes through OnJsonCallFunc must not turn up in the log.
    EXPECT_FALSE(log.Contains("secret"));
}

TEST_F(ApiTest, AScriptMayCloseItsOwnHost) {
    // Set before the manager is added, so that its state gets the client's functions.
    Voltis::LuaManager::SetBinder(&AddClientToScripts);
    engine::Object::Create("GameManager");
    const auto host = engine::Service<Voltis::Core::Facade>::Get().AddManager<Voltis::LuaManager>("LuaManager");
    // The script loads another one while it runs, then clears the memory: the inner table is held
    // only by a weak reference, so "left 0" proves that a collection took place. Last it closes
    // the manager that runs it, and "after" shows that the running chunk still reaches its end.
    host->LoadLuaContent("Voltis.Util.LoadLuaContent([[Debugger.Log('inner')]], '=inner') "
                         "local unused = setmetatable({{}}, {__mode = 'v'}) Voltis.Util.ClearMemory() "
                         "Debugger.Log('left ' .. #unused) "
                         "engine.Object.Find('GameManager'):GetComponent('LuaManager'):Close() Debugger.Log('after')",
                         "=test");
    EXPECT_TRUE(log.Contains("inner") && log.Contains("left 0") && log.Contains("after"));
    engine::Frame::Step(0.1);
    // By now the host has been closed and a frame has passed. The chunk would raise an error if it
    // ran, and the test passes as long as this call returns without an exception.
    host->LoadLuaContent("error 'runs'", "=test");
}

TEST_F(ApiTest, NoCallOfAScriptHarmsTheClient) {
    const auto place = engine::Object::Create("GameManager");
    place->AddComponent<Voltis::TimerManager>();
    place->AddComponent<Voltis::LuaManager>();
    Voltis::AddFrameworkTypes();
    lua->Start();
    const auto calls = engine::ReadFile(SourceFolder() + "/tests/client/api/calls.lua");
    // Ends the test here when the file can't be read, since the next line uses its contents.
    ASSERT_TRUE(calls);
    // The script returns a number, which has to exceed 800; one that breaks off with an error
    // fails the test.
    EXPECT_GT(lua->Run<int>({*calls}, "=calls"), 800);
    // Gives whatever the calls left for later frames the chance to run, and to fail, before the
    // fixture takes everything down.
    for (int i = 0; i < 10; ++i)
        engine::Frame::Step(0.1);
}

// The file names them: an owner, then its functions, and its values after "=".
TEST_F(ApiTest, HasEveryNameThatScriptsCountOn) {
    const auto names = engine::ReadFile(SourceFolder() + "/tests/client/api/names.txt");
    ASSERT_TRUE(names);
    // Walks from the globals along the dots, so "Voltis.Util" ends at the table Util inside
    // Voltis. A function has to be one by type; a value counts as present when it isn't nil or
    // when reading it raises an error.
    const LuaFunction find = lua->Run<LuaFunction>({R"(
        return function(owner, name, isValue)
            local place = _G
            for part in owner:gmatch '[^.]+' do
                place = place[part]
            end
            if isValue then
                -- Reading a value of the objects fails on their class.
                local isFine, value = pcall(function() return place[name] end)
                return not isFine or value ~= nil
            end
            return type(place[name]) == 'function'
        end)"},
                                                   "=find");
    std::string owner;
    int count = 0;
    for (const std::string_view line : engine::Split(*names, '\n')) {
        if (line.empty() || line.front() == '#')
            continue;
        // A line that starts without a blank names the owner for all the indented lines up to the
        // next such line.
        if (line.front() != ' ') {
            owner = line;
            continue;
        }
        // A "=" as the first sign after the indent marks the whole line as values.
        const bool areValues = engine::Trim(line).front() == '=';
        for (const std::string_view name : engine::Split(line, ' ')) {
            // The indent splits into empty pieces, which are passed over together with the mark
            // itself. The mark therefore needs a blank after it, or it would become part of the
            // first name.
            if (name.empty() || name == "=")
                continue;
            EXPECT_TRUE(find.Invoke<bool>(owner, name, areValues)) << owner << "." << name;
            ++count;
        }
    }
    // An empty or misread list would otherwise pass without a single check.
    EXPECT_GT(count, 800);
}
