/*
 * Drives a Timeline with steps of fixed length and checks which of its items are called, and in
 * what order. Shout is an event and Song an action; both write into s_heard, which the finished
 * handler shares. Heard empties that string, so each check covers just what happened since the one
 * before. Items belong to a timeline by being created as children of its object.
 */
#include <gtest/gtest.h>

#include "engine/base/Service.h"
#include "engine/frame/Frame.h"
#include "engine/timeline/StockItems.h"
#include "engine/timeline/Timeline.h"

using namespace engine;

namespace {

std::string s_heard;

void NoteFinished(Timeline&) {
    s_heard += "finished ";
}
// Calls Stop from within the event that Stop raises. It must not be told again, or the two would
// call each other without end.
void StopAgain(Timeline& timeline) {
    timeline.Stop();
}

using Reaction = std::function<void(Timeline&)>;

// Writes its name before the reaction runs, because the reaction may destroy the timeline and this
// item with it. Nothing of the item is touched afterwards.
class Shout : public TimelineEvent {
public:
    std::string name;
    Reaction reaction;

    void Fire() override {
        s_heard += name + " ";
        if (reaction)
            reaction(*GetTimeline());
    }
};

// Each call leaves its own sign before the name. "<+" means that a jump back entered the action
// over its end, "<-" that it left the action over its beginning.
class Song : public TimelineAction {
public:
    std::string name;

    void Begin() override { Note("+"); }
    void End() override { Note("-"); }
    void BeginReversed() override { Note("<-"); }
    void EndReversed() override { Note("<+"); }
    void Stopped() override { Note("x"); }
    void Paused() override { Note("||"); }
    void Resumed() override { Note(">"); }
    void At(float seconds) override { at = seconds; }

    float at = -1;

private:
    void Note(const char* what) const { s_heard += what + name + " "; }
};

class TimelineTest : public testing::Test {
protected:
    // The timeline is declared last in the class but is created before this body runs, so it can
    // be used here.
    TimelineTest() {
        s_heard.clear();
        timeline->finished.Add(Bind<&NoteFinished>());
    }
    ~TimelineTest() override { EndServices(); }

    Ref<Shout> AddShout(const char* name, float time, Reaction reaction = {}) {
        const Ref<Shout> shout = Object::Create(name, &timeline->GetTransform())->AddComponent<Shout>();
        shout->name = name;
        shout->time = time;
        shout->reaction = std::move(reaction);
        return shout;
    }
    Ref<Song> AddSong(const char* name, float time, float length) {
        const Ref<Song> song = Object::Create(name, &timeline->GetTransform())->AddComponent<Song>();
        song->name = name;
        song->time = time;
        song->length = length;
        return song;
    }
    // What was heard since the last question.
    static std::string Heard() { return std::exchange(s_heard, {}); }
    static std::string After(double seconds) {
        Frame::Step(seconds);
        return Heard();
    }

    const Ref<Timeline> timeline = Object::Create("cutscene")->AddComponent<Timeline>();
};

}

TEST_F(TimelineTest, ItemsComeAtTheirTimeAndEndWithTheTimeline) {
    AddShout("late", 2);
    AddShout("off", 1)->SetEnabled(false);
    AddShout("early", 0);
    const Ref<Song> song = AddSong("song", 0.5, 1);
    AddSong("next", 1.5, 9);
    // Unless it is set, the duration is the latest end of an item: 1.5 + 9 = 10.5. Setting it to 3
    // then cuts "next" short, which still gets its End before "finished".
    EXPECT_FLOAT_EQ(timeline->Duration(), 10.5);
    timeline->SetDuration(3);
    timeline->Play();
    EXPECT_EQ(After(0.25), "early ");
    EXPECT_EQ(After(0.5), "+song ");
    EXPECT_FLOAT_EQ(song->at, 0.25);
    timeline->Pause();
    EXPECT_EQ(After(5), "||song ");
    timeline->Play();
    // The 5 seconds of the pause do not count. Time goes on from 0.75 to 1.75, past 1.5, where one
    // action ends before the other begins.
    EXPECT_EQ(After(1), ">song -song +next ");
    EXPECT_EQ(After(1), "late ");
    EXPECT_EQ(After(1), "-next finished ");
    EXPECT_EQ(After(1), "");
    EXPECT_EQ(timeline->State(), TimelineState::Inactive);

    timeline->loops = true;
    timeline->Play();
    // One step covers a whole round of 3 and 0.25 of the next, so "early" is heard twice. Going
    // round is not finishing.
    EXPECT_EQ(After(3.25), "early +song -song +next late -next early ");
}

TEST_F(TimelineTest, AJumpLeavesAllAsIfItHadPlayed) {
    AddShout("music", 1);
    AddShout("aside", 2)->firesWhenPassed = false;
    const Ref<Song> song = AddSong("song", 1, 2);
    AddShout("end", 5);
    // A jump brings actions up to date first and then fires the events it passed, except those
    // that do not fire when passed. An event exactly at the target is not passed and comes with
    // the next step: a jump to 1 begins the song, and "music" follows. A jump back fires no
    // events. 99 is held at the end of the timeline, so "end" and "finished" come a step later.
    const struct {
        float to;
        std::string heard, next;
    } jumps[] = {
        {2.5, "+song music ", ""},
        {4, "-song ", ""},
        {2, "<+song ", "aside "},
        {0, "<-song ", ""},
        {1, "+song ", "music "},
        {0.5, "<-song ", ""},
        {99, "+song music -song ", "end finished "},
    };
    timeline->Play();
    Heard();
    for (const auto& jump : jumps) {
        timeline->SetRunningTime(jump.to);
        EXPECT_EQ(Heard(), jump.heard) << jump.to;
        // The song's own time is known only while it runs: after a jump to 2.5 it is 1.5, while 99
        // lies beyond its end.
        if (jump.heard.find('+') != std::string::npos && jump.to < 3) {
            EXPECT_FLOAT_EQ(song->at, jump.to - 1) << jump.to;
        }
        EXPECT_EQ(After(0.01), jump.next) << jump.to;
    }
    // The timeline has ended by now. A new time is merely kept, and Play then makes up for what
    // lies before it.
    timeline->SetRunningTime(1.5);
    EXPECT_EQ(Heard(), "");
    timeline->Play();
    EXPECT_EQ(Heard(), "+song music ");
}

// Here "after" is due at the same time as the item that reacts. It must stay silent once the
// timeline is paused, stopped, hidden or gone, but a jump to 2.5 passes it and so fires it once.
TEST_F(TimelineTest, ItemsMayEndWhatCallsThem) {
    const struct {
        const char* name;
        Reaction reaction;
        std::string heard, afterwards;
    } cases[] = {
        {"pause", [](Timeline& one) { one.Pause(); }, "pause ||song ", ">song after -song finished "},
        {"stop", [](Timeline& one) { one.Stop(); }, "stop xsong finished ", "+song stop xsong finished "},
        {"destroy", [](Timeline& one) { one.GetObject().Destroy(); }, "destroy xsong ", ""},
        {"end", [](Timeline& one) { one.GetObject().DestroyNow(); }, "end xsong ", ""},
        {"hide", [](Timeline& one) { one.GetObject().SetActive(false); }, "hide xsong ", ""},
        {"jump", [](Timeline& one) { one.SetRunningTime(2.5); }, "jump after ", "-song finished "},
    };
    for (const auto& example : cases) {
        const Ref<Object> copy = timeline->GetObject().Copy();
        const Ref<Timeline> one = copy->GetComponent<Timeline>();
        one->finished.Add(Bind<&NoteFinished>());
        const auto add = [&](const char* name, Reaction reaction) {
            const Ref<Shout> shout = Object::Create(name, &one->GetTransform())->AddComponent<Shout>();
            shout->name = name;
            shout->time = 1;
            shout->reaction = std::move(reaction);
        };
        add(example.name, example.reaction);
        add("after", {});
        const Ref<Song> song = Object::Create("song", &one->GetTransform())->AddComponent<Song>();
        song->name = "song";
        song->length = 3;
        one->Play();
        EXPECT_EQ(Heard(), "+song ");
        EXPECT_EQ(After(1.5), example.heard) << example.name;
        // The reference turns empty when its timeline is destroyed. Where it is just hidden, Play
        // is called but has no effect.
        if (one)
            one->Play();
        Frame::Step(5);
        EXPECT_EQ(Heard(), example.afterwards) << example.name;
        if (copy)
            copy->DestroyNow();
        // Throws away what destroying the copy has told, so that the next case starts with nothing
        // heard.
        Heard();
    }
}

TEST_F(TimelineTest, EveryStopIsToldButNotWhenItGoesAway) {
    timeline->finished.Add(Bind<&StopAgain>());
    // Stop is told even when nothing was playing.
    timeline->Stop();
    EXPECT_EQ(Heard(), "finished ");
    AddSong("song", 0, 5);
    timeline->Play();
    timeline->Pause();
    timeline->Stop();
    EXPECT_EQ(Heard(), "+song ||song xsong finished ");
    timeline->Play();
    // Hiding the object stops the song without "finished", and Play does nothing until the object
    // is active again.
    timeline->GetObject().SetActive(false);
    timeline->Play();
    EXPECT_EQ(After(9), "+song xsong ");
}

TEST_F(TimelineTest, ACameraIsRightAfterAJump) {
    const Ref<Object> camera = Object::Create("camera");
    const Ref<Object> effect = Object::Create("effect");
    effect->SetActive(false);
    const Ref<AnimationClip> clip = MakeAsset<AnimationClip>();
    // The curve rises by 10 for each second of the clip, which starts at 1. A jump to 2.5 is thus
    // 1.5 into it and gives 15; at 4 the clip has ended and keeps its last 30.
    clip->SetCurve({"", "localPosition.x", Curve::Line(0, 0, 4, 40)});
    const Ref<ClipAction> flight = Object::Create("flight", &timeline->GetTransform())->AddComponent<ClipAction>();
    flight->target = camera;
    flight->clip = clip;
    flight->time = 1;
    flight->length = 3;
    const Ref<PresenceAction> spell =
        Object::Create("spell", &timeline->GetTransform())->AddComponent<PresenceAction>();
    spell->target = effect;
    spell->time = 2;
    timeline->Play();
    // While paused, no step moves anything, so the jumps alone have to put camera and effect in
    // place.
    timeline->Pause();
    const struct {
        float to, x;
        bool isThere;
    } jumps[] = {{2.5, 15, true}, {4, 30, false}, {2, 10, true}, {0.5, 0, false}};
    for (const auto& jump : jumps) {
        timeline->SetRunningTime(jump.to);
        EXPECT_FLOAT_EQ(camera->GetTransform().LocalPosition().x, jump.x) << jump.to;
        EXPECT_EQ(effect->IsActive(), jump.isThere) << jump.to;
    }
}
