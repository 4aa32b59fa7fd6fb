/*
 * Covers the way a game lobby starts the game and talks to it: the cipher, the values on the
 * command line, and the messages over a named pipe. The cipher is first checked against fixed
 * results and then used by the tests themselves to read and build frames. A pair of strings takes
 * the pipe's place, one for what the game sent and one for what waits to be read. The handler
 * speaks once when it is built; after that, what comes in is handled by calling its update each
 * frame.
 */
#include "client/platform/lobby/LaunchValues.h"
#include "client/platform/lobby/MsgHandler.h"

#include <gmock/gmock.h>

using namespace QQGameMsg;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

std::string Hex(std::string_view bytes) {
    std::string text;
    // The cast matters for the high digit: a negative char shifted right would give an index below
    // zero.
    for (const char byte : bytes)
        text += "0123456789abcdef"[static_cast<std::uint8_t>(byte) >> 4], text += "0123456789abcdef"[byte & 15];
    return text;
}

// Lowest byte first, so 24 becomes 18 00 00 00.
std::string Word(std::uint32_t word) {
    return {static_cast<char>(word), static_cast<char>(word >> 8), static_cast<char>(word >> 16),
            static_cast<char>(word >> 24)};
}

const Crypter Cipher(NamedPipeClient::Key);

std::string Error(const std::string& enciphered) {
    try {
        Cipher.Decrypt(enciphered);
        return "none";
    } catch (const CrypterException& error) {
        return error.what();
    }
}

}

TEST(CrypterTest, EnciphersAsTheLobbyDoes) {
    // Fixed results are possible because the same text gives the same bytes every time.
    EXPECT_EQ(Hex(Cipher.Encrypt("HELLO QQGAME")), "1cb6f0bb95f18eefc6462d381c63f69673a809486185d018");
    EXPECT_EQ(Hex(Cipher.Encrypt("")), "71079db8b81d5246e721e84d8ff3c61f");
    EXPECT_EQ(Hex(Cipher.Encrypt("abcdef")), "198a9bc7e63b731ccb1d249b140f11d0");
    // Results of 16, 16 and 24 bytes for texts of 0, 6 and 12 fit an overhead of 10, rounded up to
    // a multiple of 8. So 6 just fits into 16 bytes, 7 does not, and 65526 gives 65536.
    for (std::size_t length : {0, 1, 5, 6, 7, 8, 9, 255, 65526}) {
        const std::string text(length, 'x');
        EXPECT_EQ(Cipher.Decrypt(Cipher.Encrypt(text)), text) << length;
    }
}

TEST(CrypterTest, SaysWhatIsWrong) {
    // 8 bytes are too few for even an empty text, and 20 is not a multiple of 8.
    EXPECT_EQ(Error(std::string(8, 'x')), "len is not correct.");
    EXPECT_EQ(Error(std::string(20, 'x')), "len is not correct.");
    std::string changed = Cipher.Encrypt("abcdef");
    // One flipped bit in the last byte spoils the filling at the end, which deciphering checks.
    changed.back() ^= 1;
    EXPECT_EQ(Error(changed), "tail is not filled correct.");
    EXPECT_THROW(Crypter("short"), CrypterException);
}

TEST(LaunchValuesTest, TakesWhatHasItsExactName) {
    QQGameInfo lobby;
    // Names are compared with their case, so \"key=x\" does not replace \"Key=k\". An entry with
    // two equals signs is passed over, and a name without a value leaves its field empty.
    Ombrin::ReadLobbyValues("ID=ann,Key=k,a=b=c,key=x,PROCPARA=77,PID=13,pfkey,", lobby);
    EXPECT_EQ(lobby.openID + lobby.openKey + lobby.pipeName + lobby.pID + lobby.pfKey, "annk7713");

    QhGameMsg::QhGameInfo launcher;
    std::string log;
    int quits = 0;
    const auto read = [&](std::span<const std::string> arguments) {
        Ombrin::ReadLauncherValues(
            arguments, launcher, [&](const std::string& line, bool) { log += line; }, [&] { ++quits; });
    };
    const std::vector<std::string> arguments{"C:\\game.exe", "uid:5", "UID:6", "uid:7:8", "auth_key:secret"};
    read(arguments);
    // \"UID:6\" has the wrong case and \"uid:7:8\" too many parts, so the 5 stays.
    EXPECT_EQ(launcher.uid + launcher.authKey, "5secret");
    EXPECT_THAT(log, testing::Not(HasSubstr("secret")));
    EXPECT_EQ(quits, 0);
    // With nothing but the program's name there is nothing to read, and the game is told to quit.
    read(std::span(arguments).first(1));
    EXPECT_EQ(quits, 1);
}

namespace {

// What the lobby sees and says.
struct Wire {
    std::string path, sent, waiting;
};

// Refers to the fixture's Wire instead of owning one, so the bytes can still be looked at when the
// handler has dropped its pipe. Reading more than is waiting throws instead of blocking.
struct WirePipe : Pipe {
    Wire& wire;
    explicit WirePipe(Wire& end) : wire(end) {}

    std::size_t Available() override { return wire.waiting.size(); }
    std::string Read(std::size_t length) override {
        if (length > wire.waiting.size())
            throw std::runtime_error("too slow");
        const std::string read = wire.waiting.substr(0, length);
        wire.waiting.erase(0, length);
        return read;
    }
    void Write(std::string_view bytes) override { wire.sent += bytes; }
};

class MsgHandlerTest : public testing::Test {
protected:
    // The lobby's values live in a singleton and would otherwise carry over from one test to the
    // next.
    MsgHandlerTest() { QQGameInfo::Instance() = {}; }
    ~MsgHandlerTest() override { QQGameInfo::Instance() = {}; }

    // Building the handler already opens the pipe and sends the greeting. A second call destroys
    // the previous handler first; the counters and lists of the fixture run on.
    void Start(const std::vector<std::string>& arguments) {
        handler.emplace(LobbyHost{.openPipe = [this](const std::string& path, auto) -> std::unique_ptr<Pipe> {
                                      wire.path = path;
                                      return hasLobby ? std::make_unique<WirePipe>(wire) : nullptr;
                                  },
                                  .quit = [this] { ++quits; },
                                  .log = [this](const std::string& text, bool) { log += text; },
                                  .push =
                                      [this](const std::string& event, const std::string&, const auto&,
                                             const std::vector<std::string>& values) {
                                          events.push_back(event);
                                          for (const std::string& value : values)
                                              events.back() += " " + value;
                                      },
                                  .isPushing = [this] { return isPushing; },
                                  .setModelID = [](const std::string&) {}},
                        arguments);
    }
    // Builds a frame as the lobby does: the body's size, the same size combined with a fixed
    // number as a check, a zero, then the enciphered command, length and data. The length is
    // passed separately so that a test can make it disagree with the data.
    void Tell(std::uint32_t command, const std::string& data, std::uint32_t length) {
        const std::string body = Cipher.Encrypt(Word(command) + Word(length) + data);
        const auto size = static_cast<std::uint32_t>(body.size());
        wire.waiting += Word(size) + Word(size ^ 0x12345678) + Word(0) + body;
    }

    Wire wire;
    bool hasLobby = true, isPushing = false;
    int quits = 0;
    std::string log;
    std::vector<std::string> events;
    std::optional<MsgHandler> handler;
};

}

TEST_F(MsgHandlerTest, TalksWithTheLobbyThatStartedTheGame) {
    Start({"game", "ID=ann,Key=secret,PROCPARA=77", "http://events"});
    EXPECT_EQ(wire.path, R"(\\.\PIPE\QQGAME77)");
    // The greeting takes 24 = 0x18 bytes enciphered, and 0x18 ^ 0x12345678 = 0x12345660, which is
    // 60 56 34 12 with the lowest byte first.
    EXPECT_EQ(Hex(wire.sent.substr(0, 12)), "180000006056341200000000");
    EXPECT_EQ(Cipher.Decrypt(wire.sent.substr(12)), "HELLO QQGAME");
    EXPECT_THAT(log, testing::AllOf(HasSubstr("ann"), testing::Not(HasSubstr("secret"))));

    wire.sent.clear();
    handler->RequestCharge("order");
    // Command 6, the length of the text, the text and a closing zero word.
    EXPECT_EQ(Cipher.Decrypt(wire.sent.substr(12)), Word(6) + Word(5) + "order" + Word(0));

    // The length includes the closing zero byte, which must not show up in the event's value.
    Tell(11, std::string("next\0", 5), 5);
    Tell(3, Word(1), 4);
    handler->Update();
    EXPECT_FALSE(wire.waiting.empty()) << "one message a frame";
    handler->Update();
    EXPECT_THAT(events, ElementsAre("BootGame", "BootConnectQQSuccess", "GameAcceptedConnectFromQQ next"));
    EXPECT_EQ(quits, 0);
    handler->GameExit();
    EXPECT_EQ(quits, 1);
    // After the exit neither an update nor a late request may quit a second time.
    handler->Update();
    handler->RequestCharge("late");
    EXPECT_EQ(quits, 1);
}

TEST_F(MsgHandlerTest, ABrokenFrameEndsTheGame) {
    const std::string body(16, 'x');
    // The second word matches the length in none of these. The lengths differ too: 15 is no
    // multiple of 8, 65537 is one above the largest, and 24 claims more than the 16 bytes that
    // follow.
    const std::string frames[] = {
        Word(15) + Word(0) + Word(0) + body,  Word(65537) + Word(0) + Word(0) + body,
        Word(16) + Word(17) + Word(0) + body, Word(16) + Word(0) + Word(0) + body,
        Word(24) + Word(0) + Word(0) + body,
    };
    for (const std::string& frame : frames) {
        quits = 0;
        wire = {};
        Start({"game", "ID=ann,Key=k,PROCPARA=77"});
        // Set after Start, so that the broken frame is the first thing the update finds.
        wire.waiting = frame;
        handler->Update();
        EXPECT_EQ(quits, 1) << Hex(frame);
    }
    Start({"game", "ID=ann,Key=k,PROCPARA=77"});
    wire.waiting.clear();
    Tell(11, "abc", 5);
    handler->Update();
    // The loop's last round left the count at 1. This frame is enciphered correctly, so it is the
    // inner length, 5 for 3 bytes, that ends the game.
    EXPECT_EQ(quits, 2) << "it claims to hold more than there is";
}

TEST_F(MsgHandlerTest, WithoutALobbyTheGameEndsOnceItHasSaidSo) {
    hasLobby = false;
    isPushing = true;
    Start({"game", "ID=ann,Key=k,PROCPARA=77", "http://events"});
    handler->Update();
    // The event about the missing lobby is still being pushed; quitting now could lose it.
    EXPECT_EQ(quits, 0);
    isPushing = false;
    handler->Update();
    handler->Update();
    // Two updates after the push, but only one quit.
    EXPECT_EQ(quits, 1);
    EXPECT_THAT(events, ElementsAre("BootGame", "BootConnectQQError 77"));

    // Without this the name from the first start would still be there, and the missing ID would go
    // unnoticed.
    QQGameInfo::Instance() = {};
    Start({"game", "Key=secret,PROCPARA=77", "http://events"});
    EXPECT_EQ(events.back(), "BootArgsError present 77");
    Start({"game"});
    handler->Update();
    // One more than before, for a start without any of the lobby's values.
    EXPECT_EQ(quits, 2);
}
