/*
 * Checks what is left of references, delegates and events when the object behind them dies. Lamp
 * stands for such an object: it writes down what it hears, can fail, and can be killed while its
 * memory is still there. References then read as absent but stay comparable, bound calls do
 * nothing, and an event carries on with the handlers that remain.
 */
#include <gtest/gtest.h>

#include <unordered_set>

#include "engine/life/Event.h"

using namespace engine;

namespace {

// Not derived from Mortal, so a Ref to it has to learn of the death from the Lamp it was made
// from.
struct Named {
    virtual ~Named() = default;
    virtual std::string Name() const = 0;
};

struct Lamp : Mortal, Named {
    std::string name = "lamp";
    std::vector<int> heard;

    std::string Describe() const override { return "Lamp " + name; }
    std::string Name() const override { return name; }
    void Hear(int value) { heard.push_back(value); }
    int Twice(int value) const { return value * 2; }
    void Fail(int) { throw std::runtime_error("broken bulb"); }
    // Ends the life without freeing the memory, so that a test can look at the two apart.
    void Kill() { Die(); }
};

// Still refers to the dead lamp when the program ends, so its destructor must cope with an object
// long gone.
Ref<Lamp> s_outlivesAll;

int Triple(int value) {
    return value * 3;
}

}

TEST(Ref, ReadsAbsentAfterDeathAndKeepsItsIdentity) {
    auto lamp = std::make_unique<Lamp>();
    const Ref<Lamp> ref = lamp.get();
    const Ref<Named> seenAsInterface = ref;
    std::unordered_set<Ref<Lamp>> set{ref};
    s_outlivesAll = ref;
    EXPECT_EQ(seenAsInterface->Name(), "lamp");
    EXPECT_EQ(seenAsInterface.As<Lamp>(), ref);

    lamp->Kill();
    EXPECT_FALSE(ref);
    EXPECT_EQ(ref, nullptr);
    lamp.reset();
    EXPECT_EQ(ref.Get(), nullptr);
    EXPECT_EQ(seenAsInterface, ref);
    // Both compare equal to nullptr, but a dead reference still knows whom it meant and is not the
    // same as an empty one.
    EXPECT_NE(ref, Ref<Lamp>());
    // Neither hash nor equality may change with the death, or sets would lose their entries.
    EXPECT_TRUE(set.contains(ref));
    try {
        ref->Hear(1);
        FAIL();
    } catch (const std::runtime_error& error) {
        // The message describes the lamp although its memory is freed, so the text must have been
        // taken earlier.
        EXPECT_NE(std::string(error.what()).find("Lamp lamp"), std::string::npos) << error.what();
    }
}

TEST(Mortal, ANewLifeBelongsToTheNextOwner) {
    struct Pooled : Lamp {
        using Mortal::BeginNewLife;
    } pooled;
    const Ref<Lamp> before = pooled;
    const Event<int>::Handler hear = Bind<&Lamp::Hear>(static_cast<Lamp*>(&pooled));
    // The object stays at its address, but whoever knew it before must take it for dead: the old
    // reference is absent and the old delegate silent.
    pooled.BeginNewLife();
    const Ref<Lamp> after = pooled;
    hear(1);
    EXPECT_TRUE(pooled.heard.empty());
    EXPECT_FALSE(before);
    EXPECT_EQ(after.Get(), &pooled);
    EXPECT_NE(before, after);
}

TEST(Delegate, ComparesByTargetAndMethodAndDiesWithItsTarget) {
    auto lamp = std::make_unique<Lamp>();
    Lamp other;
    Delegate<void(int)> hear = Bind<&Lamp::Hear>(lamp.get());
    EXPECT_EQ(hear, Delegate<void(int)>(Bind<&Lamp::Hear>(lamp.get())));
    EXPECT_NE(hear, Delegate<void(int)>(Bind<&Lamp::Fail>(lamp.get())));
    EXPECT_NE(hear, Delegate<void(int)>(Bind<&Lamp::Hear>(&other)));
    EXPECT_NE(hear.Name().find("Lamp::Hear"), std::string::npos) << hear.Name();

    int calls = 0;
    const Delegate<void(int)> closure = Bind(lamp.get(), [&calls](int) { ++calls; });
    // Two closures cannot be compared by their code, but a copy has to equal its original so that
    // it can be removed again.
    EXPECT_EQ(closure, Delegate<void(int)>(closure));
    const Delegate<int(int)> twice = Bind<&Lamp::Twice>(lamp.get());
    EXPECT_EQ(twice(4), 8);
    EXPECT_EQ(Delegate<int(int)>(Bind<&Triple>())(4), 12);
    closure(0);

    lamp.reset();
    EXPECT_FALSE(hear);
    hear(1);
    closure(0);
    // A delegate whose target is dead returns the default value, here 0.
    EXPECT_EQ(twice(4), 0);
    EXPECT_EQ(calls, 1);
}

TEST(Event, FinishesWithTheHandlersItBeganWith) {
    LogCapture log;
    Event<int> event;
    Lamp first, second;
    const Event<int>::Handler hearSecond = Bind<&Lamp::Hear>(&second);
    const Event<int>::Handler rearrange = Bind(&first, [&](int) {
        // Takes out one of the two entries of hearSecond. The raise under way still calls both,
        // and the handler added here waits for the next one.
        event.Remove(hearSecond);
        event.Add(Bind<&Lamp::Hear>(&first));
    });
    event.Add(rearrange);
    event.Add(Bind<&Lamp::Fail>(&first));
    event.Add(hearSecond);
    event.Add(hearSecond);
    event.Raise(1);
    // Also shows that the exception of Fail did not stop the handlers behind it.
    EXPECT_EQ(second.heard, (std::vector<int>{1, 1}));
    EXPECT_TRUE(first.heard.empty());
    EXPECT_TRUE(log.Contains("broken bulb"));
    // Otherwise the next raise would rearrange the list once more.
    event.Remove(rearrange);
    event.Raise(2);
    EXPECT_EQ(second.heard, (std::vector<int>{1, 1, 2}));
    EXPECT_EQ(first.heard, (std::vector<int>{2}));
}

TEST(Event, SubscriptionsEndWithTheirToken) {
    Lamp lamp;
    Subscription longer;
    {
        Event<int> event;
        {
            const Subscription token = event.Subscribe(Bind<&Lamp::Hear>(&lamp));
            event.Raise(1);
        }
        event.Raise(2);
        // Outlives its event, so ending this subscription must not touch the event any more.
        longer = event.Subscribe(Bind<&Lamp::Hear>(&lamp));
    }
    EXPECT_EQ(lamp.heard, (std::vector<int>{1}));
}
