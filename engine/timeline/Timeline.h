#pragma once

#include "engine/life/Event.h"
#include "engine/timeline/TimelineItem.h"

namespace engine {

enum class TimelineState { Inactive, Playing, Paused };

// Plays the items below it, each at its time: a cutscene, a guided camera. An item that is made, moved or shortened
// while it plays counts from the next start on.
class Timeline final : public Component {
public:
    bool loops = false;
    // At the end and with each Stop, whatever the state was; not when it begins again.
    Event<Timeline&> finished;

    // In seconds: until the last item has ended, unless it was set.
    float Duration() const;
    void SetDuration(float seconds) { m_duration = seconds; }

    // From its running time on; nothing happens while its object is inactive.
    void Play();
    void Pause();
    // Back to the start.
    void Stop();
    TimelineState State() const { return m_state; }

    float RunningTime() const { return m_time; }
    // Forwards or backwards. The items follow at once, or with the next Play when it is inactive.
    void SetRunningTime(float seconds);

    void EachFrame() override;
    // Items that go on are stopped; nothing is raised.
    void Disabled() override;
    static void Fields(FieldList& fields);

private:
    enum class Moment { End, Begin, Fire, EndAtOnce };
    // A call that is due at some time.
    struct Due {
        float time;
        Moment moment;
        std::size_t item;
    };
    struct Item {
        Ref<TimelineEvent> event;
        Ref<TimelineAction> action;
        float start;
        bool isGoingOn = false;
    };

    void Collect();
    // Each calls what is due on the way. False when an item took over: it paused, stopped, moved or destroyed this.
    bool MoveForwards(float to, bool isJump);
    bool MoveBackwards(float to);
    bool ShowRunning();
    void Jump(float to);
    template <class Step>
    bool Tell(const TimelineItem& item, const Step& step);
    // To all items that go on. False as above.
    bool TellRunning(void (TimelineAction::*call)());
    void Halt();

    float m_duration = 0;
    TimelineState m_state = TimelineState::Inactive;
    float m_time = 0;

    // Of this start.
    std::vector<Item> m_items;
    std::vector<Due> m_dues;
    // The first one that is still to come.
    std::size_t m_next = 0;
    float m_end = 0;
    // Grows with each order that this is given, so that whoever calls items sees when one of them gave it.
    std::uint32_t m_orders = 0;
    bool m_isFinishing = false;
};

}
