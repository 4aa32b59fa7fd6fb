/*
 * Checks how C++ functions, values, objects and records appear in Lua and how wrong calls are
 * answered. Three tables of rows describe a module of tools and two classes, and the fixture
 * registers them under Test. Most tests are lists of a Lua expression and the text wanted for it:
 * Show runs the expression and gives its results, or the first line of its error. The lamps and
 * the counter are static, so C++ can change or destroy them while scripts hold on to them, and
 * they have to be put back after a test.
 */
#include <gmock/gmock.h>

#include <numeric>

#include "client/lua/binding/LuaState.h"

using namespace Ombrin;
using engine::Ref;
using engine::Value;
using engine::ValueList;
using testing::HasSubstr;

namespace {

// Angry is 4 and not 1, so a conversion by position instead of by value would be noticed.
enum class Mood { Calm, Angry = 4 };

// An object that Lua refers to without keeping it alive. Describe gives the text for tostring, and
// the const socket is there to be refused on writing.
struct Lamp : engine::Mortal {
    float height = 1.5f;
    const int socket = 7;
    std::string owner = "Ann";

    int Turn(int degrees) { return degrees * 2; }
    int Watts() const { return m_watts; }
    void SetWatts(int watts) { m_watts = watts; }
    std::string Describe() const override { return "Lamp of " + owner; }

private:
    int m_watts = 40;
};
// Has no rows of its own. Scripts use it as the Lamp that FindLamp returns.
struct TallLamp : Lamp {};

// A plain value, unlike Lamp: scripts get copies, and the comparison below lets two of them be
// equal in Lua by their content.
struct Buff {
    int id = 0;
    std::int64_t end = 0;

    friend bool operator==(const Buff&, const Buff&) = default;
};

// Owns the lamps. Clearing it destroys them even while Lua still has handles to them.
std::map<int, std::unique_ptr<Lamp>> s_lamps;
// An unknown id gives null, which scripts see as nil.
Lamp* FindLamp(int id) {
    const auto found = s_lamps.find(id);
    return found == s_lamps.end() ? nullptr : found->second.get();
}
// Turns a rule about a lamp into a function that takes an id in its place. For an unknown id the
// rule does not run: Tool.Height(9) gives 0, Tool.Place(9, nil, nil) gives 0 0, and Tool.Raise(9,
// 1) gives nothing.
template <class F>
auto OnLamp(F rule) {
    return LuaLookup<&FindLamp>(rule);
}

// Bound by its address, so a script that writes Tool.Count changes this variable.
int s_count = 3;

// A row is a name and what stands behind it. A list at the end holds defaults for the last
// parameters: Guide(5) gets true and 1. Rows of the same name are forms of one function, chosen by
// the arguments, as with Mouse. Parameters that are non-const references to plain values, as in
// Size, are results: the caller still passes something for them, such as nil, and gets them back
// after the return value. LuaProperty is worked out on reading.
const LuaRows ToolRows{
    {"Int", [](int value) { return value; }},
    {"Unsigned", [](std::uint32_t value) { return value; }},
    {"Float", [](float value) { return value; }},
    {"Long", [](std::int64_t value) { return value; }},
    {"UnsignedLong", [](std::uint64_t value) { return value; }},
    {"Bool", [](bool value) { return value; }},
    {"Switch", [](LuaSwitch value) { return static_cast<bool>(value); }},
    {"Text", [](const std::string& value) { return value + "!"; }},
    {"Length", [](std::string_view value) { return value.size(); }},
    {"Mood", [](Mood value) { return value == Mood::Angry ? Mood::Calm : Mood::Angry; }},
    {"Move", [](engine::Vector3 at) { return at + engine::Vector3(1, 0, 0); }},
    {"Maybe", [](std::optional<int> value) { return value ? std::optional(*value + 1) : std::nullopt; }},
    {"Sum", [](const std::vector<int>& values) { return std::accumulate(values.begin(), values.end(), 0); }},
    {"Names", [](int count) { return std::vector<std::string>(static_cast<std::size_t>(count), "a"); }},
    {"Mixed",
     [] {
         return ValueList{1, nullptr, "three", ValueList{4}};
     }},
    {"Records",
     [] {
         return ValueList{engine::Vector3(1, 2, 3), engine::Vector4(4), engine::Colour{.g = 0.5f}, Buff{6}};
     }},
    {"Show", [](const ValueList& values) { return Value(values).Text(); }},
    {"Two", [] { return std::tuple(1, "b"); }},
    {"Size", [](int& width, int& height) { width = 1280, height = 720; }},
    {"Read",
     [](const std::string& name, std::string& type, LuaByteBuffer& bytes) {
         // The length is given because the text begins with a zero byte, where a plain C string
         // would end.
         type = "Cfg" + name, bytes = std::string("\0\1", 2);
         return true;
     }},
    {"Guide", [](int id, bool isClone, int touch) { return std::tuple(id, isClone, touch); }, {true, 1}},
    {"IsVisible", [](const std::string&, int real) { return real == 0; }, {0}},
    {"Avatar", [](int, const LuaFunction& done) { return done == nullptr; }, {nullptr}},
    {"Mouse", [] { return "none"; }},
    {"Mouse", [](int, int) { return "numbers"; }},
    {"Mouse", [](int, const std::string&) { return "a text"; }},
    {"Fail", [](int) -> int { throw std::runtime_error("no such file"); }},
    {"Height", OnLamp([](Lamp& lamp) { return lamp.height; })},
    {"Place", OnLamp([](Lamp& lamp, int& x, int& y) { x = lamp.socket, y = 1; })},
    {"Raise", OnLamp([](Lamp& lamp, float by) { lamp.height += by; })},
    {"Count", &s_count},
    {"Version", "1.2"},
    {"IsDebug", false},
    {"Seconds", LuaProperty([] { return 12; })},
};
// Watts goes through its getter and setter, the members are reached directly. IsSame takes its
// first lamp by reference, which needs a living one, and the second by pointer, which may also be
// nil or destroyed.
const LuaRows LampRows{
    {"New", [] { return std::make_shared<Lamp>(); }},
    {"Turn", &Lamp::Turn},
    {"Watts", LuaProperty(&Lamp::Watts, &Lamp::SetWatts)},
    {"height", &Lamp::height},
    {"socket", &Lamp::socket},
    {"owner", &Lamp::owner},
    {"Find", &FindLamp},
    {"IsSame", [](Lamp& a, Lamp* b) { return &a == b; }},
};
// The name is end_ because end is a keyword in Lua and could not follow a dot.
const LuaRows BuffRows{
    {"New", [] { return Buff(); }},
    {"id", &Buff::id},
    {"end_", &Buff::end},
};

class LuaBinding : public testing::Test {
protected:
    LuaBinding() {
        LuaModule test = lua.Globals().Module("Test");
        test.Module("Tool").Add(ToolRows);
        test.Class<Lamp>("Lamp", LampRows);
        test.Class<Buff>("Buff", BuffRows);
        // Tool is a second name for the same table and no copy, so a change to Test.Tool is seen
        // through both.
        lua.Run({"function show(...) local t = {...} for i = 1, select('#', ...) do t[i] = tostring(t[i]) end "
                 "return table.concat(t, ' ') end Tool = Test.Tool"},
                "=show");
        // Each test gets new lamps, as the changes of another one, such as a height of 2, would
        // spoil its numbers.
        s_lamps[1] = std::make_unique<Lamp>();
        s_lamps[2] = std::make_unique<TallLamp>();
    }
    // The map is static and would outlive the fixture. The Lua state, being a member, is closed
    // only after this.
    ~LuaBinding() override { s_lamps.clear(); }

    // All results of an expression, or the first line of its error.
    std::string Show(const std::string& expression) {
        // An error in the script arrives as a LuaError, so a table can list failures next to
        // results.
        try {
            return lua.Run<std::string>({"return show(" + expression + ")"}, "=test");
        } catch (const LuaError& error) {
            const std::string text = error.what();
            return text.substr(0, text.find('\n'));
        }
    }

    LuaState lua;
};

}

TEST_F(LuaBinding, ConvertsArgumentsAndResults) {
    // Numbers lose their fraction towards zero, so -2.9 becomes -2. 4294967295 wraps to -1 as an
    // int, and what is no number becomes 0. 9007199254740993 is 2^53 + 1, which a double can't
    // hold, so it shows that LL values keep all their digits. Arrays count from 0 and have a
    // Length, hence Names(2)[2] is nil, while ToTable gives an ordinary table from 1. Read returns
    // three things: its bool and the two parameters that it fills.
    const std::pair<const char*, const char*> table[] = {
        {"Tool.Int(2.9)", "2"},
        {"Tool.Int(-2.9)", "-2"},
        {"Tool.Int(4294967295)", "-1"},
        {"Tool.Int(0/0)", "0"},
        {"Tool.Unsigned(4294967295)", "4294967295"},
        {"Tool.Float(0.5)", "0.5"},
        {"Tool.Long(2^53)", "9.007199254741e+15"},
        {"Tool.Long(9007199254740993LL)", "9007199254740993"},
        {"Tool.Long(-9223372036854775807LL - 1)", "-9223372036854775808"},
        {"Tool.Long(5LL)", "5"},
        {"Tool.Long(9007199254740993LL) == 9007199254740993LL", "true"},
        {"Tool.UnsignedLong(18446744073709551615ULL)", "18446744073709551615"},
        {"Tool.Bool(true)", "true"},
        {"Tool.Switch(1)", "true"},
        {"Tool.Switch(2)", "false"},
        {"Tool.Text('a\\0b') == 'a\\0b!'", "true"},
        {"Tool.Text(nil)", "!"},
        {"Tool.Length('a\\0b')", "3"},
        {"Tool.Mood(4)", "0"},
        {"Tool.Move({x = 1, y = 2}).x", "2"},
        {"Tool.Maybe(nil)", "nil"},
        {"Tool.Maybe(2)", "3"},
        {"Tool.Sum({1, 2, 3})", "6"},
        {"Tool.Sum(nil)", "0"},
        {"Tool.Names(2)[1], Tool.Names(2)[2], Tool.Names(2).Length, #Tool.Names(2)", "a nil 2 2"},
        {"unpack(Tool.Names(2):ToTable())", "a a"},
        {"Tool.Mixed().Length, Tool.Mixed()[2], Tool.Mixed()[3][0]", "4 three 4"},
        {"Tool.Show(Tool.Mixed())", "{1, , three, {4}}"},
        {"Tool.Show({1.5, true, {2}})", "{1.5, True, {2}}"},
        {"Tool.Records()[0].y, Tool.Records()[1].w, Tool.Records()[2].g, Tool.Records()[3].id", "2 4 0.5 6"},
        {"Tool.Two()", "1 b"},
        {"Tool.Size(nil, nil)", "1280 720"},
        {"select('#', Tool.Read('Xp', nil, nil)), (select(2, Tool.Read('Xp', nil, nil)))", "3 CfgXp"},
        {"Tool.Guide(5)", "5 true 1"},
        {"Tool.Guide(5, false)", "5 false 1"},
        {"Tool.Guide(5, false, 3)", "5 false 3"},
        {"Tool.IsVisible('BagPanel'), Tool.IsVisible('BagPanel', 1)", "true false"},
        {"Tool.Avatar(1), Tool.Avatar(1, print)", "true false"},
        {"Tool.Mouse()", "none"},
        {"Tool.Mouse(1, 2)", "numbers"},
        {"Tool.Mouse(1, 'x')", "a text"},
        {"Tool.Count, Tool.Version, Tool.IsDebug, Tool.Seconds, Tool.Missing", "3 1.2 false 12 nil"},
        {"Tool.Height(1), Tool.Height(9)", "1.5 0"},
        {"Tool.Place(1, nil, nil)", "7 1"},
        {"Tool.Place(9, nil, nil)", "0 0"},
        {"Tool.Raise(9, 1)", ""},
    };
    for (const auto& [expression, wanted] : table)
        EXPECT_EQ(Show(expression), wanted) << expression;
}

TEST_F(LuaBinding, RefusesWrongCallsWithTheReason) {
    // The chunk is called "=test", so errors begin with its name and line. A bad entry in an array
    // and an exception from the function itself come without the rest of this text, which is why
    // their rows don't use it.
    const std::string start = "test:1: invalid arguments to method: Test.";
    // With a dot instead of a colon the first argument is taken for the object. Turn(5) therefore
    // has no argument left and fails on the count. Turn(5, 5) has the right count and fails on the
    // object, which is a number.
    const std::pair<const char*, std::string> table[] = {
        {"Tool.Int('2')", start + "Tool.Int: argument 1 has to be a number, not a string"},
        {"Tool.Int(nil)", start + "Tool.Int: argument 1 has to be a number, not nil"},
        {"Tool.Bool(1)", start + "Tool.Bool: argument 1 has to be a boolean, not a number"},
        {"Tool.Text(1)", start + "Tool.Text: argument 1 has to be a string, not a number"},
        {"Tool.Int()", start + "Tool.Int: takes 1 argument, not 0"},
        {"Tool.Size(nil)", start + "Tool.Size: takes 2 arguments, not 1"},
        {"Tool.Guide()", start + "Tool.Guide: takes 1 to 3 arguments, not 0"},
        {"Tool.Mouse(1)", start + "Tool.Mouse: no form of it takes (a number)"},
        {"Tool.Mouse(1, true)", start + "Tool.Mouse: no form of it takes (a number, a boolean)"},
        {"Tool.Sum({1, 'x'})", "test:1: entry 2 of an array has to be a number, not a string"},
        {"Tool.Fail(1)", "test:1: no such file"},
        {"Test.Lamp.Find(1).Turn()", start + "Lamp.Turn: has to be called on an object, with a colon"},
        {"Test.Lamp.Find(1).Turn(5)", start + "Lamp.Turn: takes 1 argument, not 0"},
        {"Test.Lamp.Turn(5, 5)", start + "Lamp.Turn: has to be called on a (anonymous namespace)::Lamp, with a colon, "
                                         "not on a number"},
    };
    for (const auto& [expression, wanted] : table)
        EXPECT_EQ(Show(expression), wanted) << expression;
}

TEST_F(LuaBinding, HandsOutObjectsThatCanDie) {
    // A global keeps the handle, so that the second table can use the same one after the lamp is
    // gone.
    lua.Run({"lamp = Test.Lamp.Find(1)"}, "=test");
    // Finding a lamp twice gives equal handles that also work as the same key of a table. An
    // unknown member reads as nil, but writing to it is an error, as it is for the const socket. A
    // lamp from New is another object, which the first one doesn't equal.
    const std::pair<const char*, std::string> alive[] = {
        {"lamp:Turn(4), lamp.Watts, lamp.height, lamp.socket, lamp.owner, lamp.nothing", "8 40 1.5 7 Ann nil"},
        {"lamp", "Lamp of Ann"},
        {"lamp == Test.Lamp.Find(1), lamp == Test.Lamp.Find(2), ({[lamp] = 1})[Test.Lamp.Find(1)]", "true false 1"},
        {"Test.Lamp.Find(2).height, Test.Lamp.Find(3)", "1.5 nil"},
        {"Test.Lamp.IsSame(lamp, lamp), Test.Lamp.IsSame(lamp, nil)", "true false"},
        {"(function() lamp.Watts = 60 lamp.height = 2 return lamp.Watts, lamp.height end)()", "60 2"},
        {"(function() lamp.socket = 1 end)()", "test:1: Test.Lamp.socket can't be written"},
        {"(function() lamp.colour = 1 end)()", "test:1: Test.Lamp.colour can't be written"},
        {"(function() local own = Test.Lamp.New() own.height = 9 return own.height, own == lamp end)()", "9 false"},
    };
    for (const auto& [expression, wanted] : alive)
        EXPECT_EQ(Show(expression), wanted) << expression;

    // Destroys the lamps from the C++ side, while the script still has its handle.
    s_lamps.clear();
    // Methods and members fail with a reason instead of touching freed memory. A pointer parameter
    // takes the dead lamp as null, so IsSame is false, and tostring still gives a text.
    const std::pair<const char*, std::string> dead[] = {
        {"lamp:Turn(4)", "has to be called on a (anonymous namespace)::Lamp, with a colon, not on a destroyed object"},
        {"lamp.height", "not a destroyed object"},
        {"Test.Lamp.IsSame(Test.Lamp.New(), lamp)", "false"},
        {"lamp", "a destroyed object"},
    };
    // The wanted texts are only the telling parts of the errors, hence the search within the text.
    for (const auto& [expression, wanted] : dead)
        EXPECT_THAT(Show(expression), HasSubstr(wanted)) << expression;
}

TEST_F(LuaBinding, HandsOutRecords) {
    // Two new records are equal until one changes. Writing 3.7 to an int member stores 3, and the
    // 64-bit member keeps 2^53 + 1 exactly.
    const std::pair<const char*, std::string> table[] = {
        {"(function() local a, b = Test.Buff.New(), Test.Buff.New() local before = a == b a.id = 3.7 "
         "return before, a == b, a.id end)()",
         "true false 3"},
        {"(function() local a = Test.Buff.New() a.end_ = 9007199254740993LL return a.end_ end)()", "9007199254740993"},
    };
    for (const auto& [expression, wanted] : table)
        EXPECT_EQ(Show(expression), wanted) << expression;
}

TEST_F(LuaBinding, LetsScriptsMendAModule) {
    // A script may put its own function in place of a bound one. Writing Count reaches the C++
    // variable, while Version is a constant and refuses.
    lua.Run({"Test.Tool.Int = function() return 'mended' end Test.Tool.Count = 5"}, "=test");
    EXPECT_EQ(Show("Tool.Int()"), "mended");
    EXPECT_EQ(s_count, 5);
    EXPECT_EQ(Show("(function() Test.Tool.Version = 1 end)()"), "test:1: Test.Tool.Version can't be written");
    // The variable is static, and another test expects to read 3 from it.
    s_count = 3;
}
