/*
 * Steps frames by hand and compares a diary of what ran, in order, with what should have run. Two
 * objects share that diary, host and worker, so that a coroutine of one can be started on the
 * other and either can be ended alone. The coroutines write a line before or after they wait,
 * which shows in which frame they went on. The last tests use the same diary for timers and for
 * the phases of a frame.
 */
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Task.h"
#include "engine/frame/Timers.h"

using namespace engine;

namespace {

struct Worker : Mortal {
    std::vector<std::string>* diary = nullptr;
    // Has to be filled in by the test once StartTask has returned; StopsItself reads it.
    TaskHandle own;

    void Note(std::string text) { diary->push_back(std::move(text)); }

    Task Count(std::string name, int frames) {
        for (int i = 0; i < frames; ++i) {
            Note(name + std::to_string(i));
            co_await NextFrame();
        }
        Note(name + " done");
    }
    Task Wait(std::string name, double seconds) {
        co_await Seconds(seconds);
        Note(name);
    }
    Task TakesNoTime() {
        for (int i = 0; i < 3; ++i) {
            Note("tick");
            co_await Seconds(0);
        }
    }
    Task WaitFor(TaskHandle other) {
        co_await other;
        Note("went on");
    }
    Task StopsItself() {
        // StartTask runs the body up to its first wait before it returns, so without this wait own
        // would still be empty below.
        co_await NextFrame();
        own.Stop();
        // Stop does not cut off a body that is running: this line is still reached, and the wait
        // after it is where the task ends.
        Note("still here");
        co_await NextFrame();
        Note("never");
    }
    Task Fails() {
        co_await NextFrame();
        throw std::runtime_error("spilled");
    }
    Task Nested() {
        co_await Count("n", 1);
        Note("nested over");
    }
    void Ring(float elapsed) { Note("ring " + std::to_string(static_cast<int>(elapsed * 10))); }
};

Task CountsPolls(Worker* worker) {
    int polls = 0;
    // Points into the coroutine's own frame, which lasts as long as the wait, so the condition
    // counts in polls even if the lambda is copied.
    int* const count = &polls;
    co_await Until([count] { return ++*count == 3; });
    worker->Note("met after " + std::to_string(polls));
}

Task AsksInVain(bool* isBroken) {
    // A throw may stand as one branch of a conditional; the type of the whole is then that of the
    // other branch, bool.
    co_await Until([isBroken] { return *isBroken ? throw std::runtime_error("gone") : false; });
}

class TaskTest : public testing::Test {
protected:
    TaskTest() { worker->diary = host.diary = &diary; }
    // The worker goes while the services still run; host and diary are members and go only after
    // this body.
    ~TaskTest() override {
        worker.reset();
        EndServices();
    }
    void Frames(int count, double seconds = 0.1) {
        for (int i = 0; i < count; ++i)
            Frame::Step(seconds);
    }

    // Declared before host and worker, and so destroyed after them, because both hold a pointer to
    // it.
    std::vector<std::string> diary;
    Worker host;
    std::unique_ptr<Worker> worker = std::make_unique<Worker>();
};

using Diary = std::vector<std::string>;

}

TEST_F(TaskTest, RunsAtOnceUpToTheFirstWait) {
    const TaskHandle task = StartTask(host, worker->Count("a", 2));
    EXPECT_EQ(diary, (Diary{"a0"}));
    Frames(1);
    EXPECT_TRUE(task.IsRunning());
    Frames(1);
    EXPECT_EQ(diary, (Diary{"a0", "a1", "a done"}));
    EXPECT_FALSE(task.IsRunning());
    // Stopping a task that has already ended has to do no harm.
    task.Stop();
}

TEST_F(TaskTest, EndsWithItsHostAndWithItsObject) {
    StartTask(*worker, host.Count("hosted", 9));
    StartTask(host, worker->Count("member", 9));
    // Ends both tasks at once: the first loses its host, the second the object whose member it is.
    worker.reset();
    Frames(2);
    EXPECT_EQ(diary, (Diary{"hosted0", "member0"}));
}

TEST_F(TaskTest, StoppingAHostLeavesItsMembersThatRunElsewhere) {
    StartTask(*worker, worker->Count("own", 3));
    StartTask(host, worker->Count("away", 2));
    // Goes by host, not by object: "own" runs on the worker and ends, "away" is a member of the
    // worker but runs on host and counts to its end.
    StopTasks(*worker);
    Frames(2);
    EXPECT_EQ(diary, (Diary{"own0", "away0", "away1", "away done"}));
}

TEST_F(TaskTest, WhoWaitsForAnEndedTaskGoesOn) {
    LogCapture log;
    const TaskHandle fails = StartTask(host, worker->Fails());
    StartTask(host, host.WaitFor(fails));
    Frames(1);
    EXPECT_EQ(diary, (Diary{"went on"}));
    EXPECT_TRUE(log.Contains("spilled"));

    // The wait of 100 seconds could not end by itself here, so only the Stop can let the waiting
    // task go on.
    const TaskHandle stopped = StartTask(host, worker->Wait("late", 100));
    StartTask(host, host.WaitFor(stopped));
    stopped.Stop();
    Frames(1);
    EXPECT_EQ(diary, (Diary{"went on", "went on"}));
}

TEST_F(TaskTest, OneThatStopsItselfEndsAtItsNextWait) {
    worker->own = StartTask(host, worker->StopsItself());
    Frames(3);
    EXPECT_EQ(diary, (Diary{"still here"}));
}

TEST_F(TaskTest, NestedTasksRunOnTheSameHost) {
    StartTask(host, worker->Nested());
    Frames(1);
    EXPECT_EQ(diary, (Diary{"n0", "n done", "nested over"}));
}

TEST_F(TaskTest, ScaledWaitsStandStillWithTheGame) {
    StartTask(host, worker->Wait("scaled", 0.15));
    Clock::SetTimeScale(0);
    Frames(5);
    EXPECT_TRUE(diary.empty());
    Clock::SetTimeScale(1);
    // Two frames bring 0.2 seconds, enough for the 0.15 of the wait; the five frames before
    // counted for nothing.
    Frames(2);
    EXPECT_EQ(diary, (Diary{"scaled"}));
}

TEST_F(TaskTest, TheTimeGoesOnAfterAnEndlessSpeed) {
    Clock::SetTimeScale(std::numeric_limits<float>::infinity());
    Frames(1);
    Clock::SetTimeScale(1);
    const double before = Clock::Time();
    Frames(1);
    // Would fail if the endless step had left the time infinite, since adding to infinity gives
    // nothing greater.
    EXPECT_GT(Clock::Time(), before);
}

TEST_F(TaskTest, AWaitForNoTimeEndsWithTheNextFrame) {
    StartTask(host, worker->TakesNoTime());
    Frames(1);
    // One tick comes from the start and one from the frame. A wait of zero that ended at once
    // would have given all three.
    EXPECT_EQ(diary, (Diary{"tick", "tick"}));
}

TEST_F(TaskTest, ConditionsArePolledOnceAFrame) {
    StartTask(host, CountsPolls(&host));
    Frames(1);
    EXPECT_TRUE(diary.empty());
    Frames(2);
    EXPECT_EQ(diary, (Diary{"met after 3"}));
}

TEST_F(TaskTest, AConditionThatFailsEndsItsTaskOnly) {
    LogCapture log;
    bool isBroken = false;
    const TaskHandle failing = StartTask(host, AsksInVain(&isBroken));
    StartTask(host, CountsPolls(&host));
    // Set only after the start, so that the condition throws inside a frame and not within
    // StartTask.
    isBroken = true;
    Frames(3);
    EXPECT_FALSE(failing.IsRunning());
    EXPECT_TRUE(log.Contains("gone"));
    EXPECT_EQ(diary, (Diary{"met after 3"}));
}

TEST_F(TaskTest, TimersAreKeyedByTheirCallback) {
    Timers::After(0.25, Bind<&Worker::Ring>(worker.get()));
    Timers::After(0.15, Bind<&Worker::Ring>(&host));
    Timers::Every(0.2, Bind(&host, [this](float) { host.Note("tick"); }), 0.4,
                  Bind(&host, [this](float) { host.Note("over"); }));
    // Takes out the timer of host only; the worker's has the same method but another object, and
    // rings in the third frame, at 0.3 seconds.
    Timers::Cancel(Bind<&Worker::Ring>(&host));
    Frames(6);
    // The repeating timer ticks at 0.2 and 0.4 seconds and is over at 0.4, after its last tick.
    EXPECT_EQ(diary, (Diary{"tick", "ring 3", "tick", "over"}));
    Timers::After(0, Bind<&Worker::Ring>(worker.get()));
    // The timer is due in the next frame, but its object is gone by then, so the diary keeps its
    // four lines.
    worker.reset();
    Frames(1);
    EXPECT_EQ(diary.size(), 4u);
}

TEST_F(TaskTest, FrameRunsItsPhasesInOrderAndSurvivesAFailure) {
    LogCapture log;
    const PhaseStep late(Phase::Late, [&] { diary.push_back("late"); });
    // Made before first, yet runs after it because of its order number 1.
    const PhaseStep second(
        Phase::EachFrame, [&] { diary.push_back("second"); }, 1);
    const PhaseStep first(Phase::EachFrame, [&] {
        diary.push_back("first");
        throw std::runtime_error("slipped");
    });
    const PhaseStep fixed(Phase::FixedStep, [&] { diary.push_back("fixed"); });
    MainThread::Post([&] { diary.push_back("posted"); });
    Frame::Step(0.05);
    // The steps were made in another order than they run. Two fixed steps fit into the 0.05
    // seconds, and the exception of first keeps neither second nor late from running.
    EXPECT_EQ(diary, (Diary{"posted", "fixed", "fixed", "first", "second", "late"}));
    EXPECT_TRUE(log.Contains("slipped"));
}
