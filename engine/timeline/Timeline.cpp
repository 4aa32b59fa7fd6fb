/*
 * Plays a timeline by turning its items into a sorted list of calls that are due and moving a
 * mark, m_next, along it. Play collects the list and jumps to the stored time; EachFrame then
 * moves forwards, and SetRunningTime jumps either way. An item may change or destroy the timeline
 * while it is called, so the movers give up at once when Tell answers false. Stop and Disabled
 * both lead to Halt, but only Stop raises `finished`.
 */
#include "engine/timeline/Timeline.h"

#include <cmath>

#include "engine/frame/Clock.h"

namespace engine {

namespace {

float EndOf(const TimelineItem& item) {
    const auto* const action = dynamic_cast<const TimelineAction*>(&item);
    return item.time + (action ? std::max(action->length, 0.0f) : 0);
}

// Those of a timeline further below are its own.
std::vector<Ref<TimelineItem>> ItemsOf(const Timeline& timeline) {
    auto items = timeline.GetObject().GetComponentsInChildren<TimelineItem>(Search::WithInactive);
    std::erase_if(items, [&](const auto& item) { return item->GetTimeline().Get() != &timeline; });
    return items;
}

float LastEnd(const std::vector<Ref<TimelineItem>>& items) {
    float end = 0;
    for (const Ref<TimelineItem>& item : items)
        end = std::max(end, EndOf(*item));
    return end;
}

}

float Timeline::Duration() const {
    if (m_duration > 0)
        return m_duration;
    return m_state == TimelineState::Inactive ? LastEnd(ItemsOf(*this)) : m_end;
}

void Timeline::Fields(FieldList& fields) {
    fields.Add("duration", &Timeline::m_duration);
    fields.Add("loops", &Timeline::loops);
}

void Timeline::Collect() {
    const std::vector<Ref<TimelineItem>> items = ItemsOf(*this);
    m_end = m_duration > 0 ? m_duration : LastEnd(items);
    m_items.clear();
    m_dues.clear();
    m_next = 0;
    for (const Ref<TimelineItem>& item : items) {
        const float start = std::max(item->time, 0.0f);
        if (start > m_end)
            continue;
        const std::size_t index = m_items.size();
        m_items.push_back({item.As<TimelineEvent>(), item.As<TimelineAction>(), start});
        if (!m_items.back().action) {
            m_dues.push_back({start, Moment::Fire, index});
            continue;
        }
        // What would last longer ends with the timeline.
        const float end = std::min(EndOf(*item), m_end);
        m_dues.push_back({start, Moment::Begin, index});
        // With a duration of 5, an action at 4 that lasts 3 ends at 5. One that takes no time gets
        // EndAtOnce, which sorts behind its Begin; a plain End would come first, be skipped, and
        // leave the action going on.
        m_dues.push_back({end, end > start ? Moment::End : Moment::EndAtOnce, index});
    }
    // At the same time, what ends goes before what begins, and events fire after both. Equal
    // entries keep the order in which the items were found.
    std::ranges::stable_sort(
        m_dues, [](const Due& a, const Due& b) { return std::pair(a.time, a.moment) < std::pair(b.time, b.moment); });
}

template <class Step>
bool Timeline::Tell(const TimelineItem& item, const Step& step) {
    // The number of orders is taken before the call: if it differs afterwards, the item gave an
    // order and the caller's loop is out of date. `self` is asked first, as no member may be read
    // once the timeline is gone.
    const Ref<Timeline> self = *this;
    const std::uint32_t orders = m_orders;
    try {
        step();
    } catch (...) {
        LogError("{0}: {1}", item.Describe(), CurrentErrorText());
    }
    return self && !IsPassedOver() && m_orders == orders;
}

bool Timeline::TellRunning(void (TimelineAction::*call)()) {
    for (std::size_t i = 0; i < m_items.size(); ++i) {
        const Ref<TimelineAction> action = m_items[i].action;
        if (m_items[i].isGoingOn && action && !Tell(*action, [&] { ((*action).*call)(); }))
            return false;
    }
    return true;
}

bool Timeline::ShowRunning() {
    for (std::size_t i = 0; i < m_items.size(); ++i) {
        const Item& item = m_items[i];
        if (!item.isGoingOn || !item.action)
            continue;
        TimelineAction& action = *item.action;
        if (!Tell(action, [&] { action.At(m_time - item.start); }))
            return false;
    }
    return true;
}

bool Timeline::MoveForwards(float to, bool isJump) {
    while (m_next < m_dues.size()) {
        const Due due = m_dues[m_next];
        // An event right where a jump leads is still to come.
        if (due.time > to || (isJump && due.time == to && due.moment >= Moment::Fire))
            break;
        // The mark moves on before the call, so a jump that the item makes sets out behind this
        // entry and does not call it again.
        ++m_next;
        m_time = due.time;
        Item& item = m_items[due.item];
        const bool begins = due.moment == Moment::Begin;
        if (due.moment == Moment::Fire) {
            TimelineEvent* const event = item.event.Get();
            if (event && event->IsWorking() && (!isJump || event->firesWhenPassed) &&
                !Tell(*event, [&] { event->Fire(); }))
                return false;
        } else if (TimelineAction* const action = item.action.Get()) {
            if (begins ? !action->IsWorking() : !item.isGoingOn)
                continue;
            // Set before the call, so that a Stop from within Begin still reaches this action as
            // Stopped, and one from within End does not.
            item.isGoingOn = begins;
            if (!Tell(*action, [&] { begins ? action->Begin() : action->End(); }))
                return false;
        }
    }
    m_time = to;
    return true;
}

bool Timeline::MoveBackwards(float to) {
    while (m_next > 0) {
        const Due due = m_dues[m_next - 1];
        // A jump back to 3 takes back an event at 3 but leaves an action that begins at 3 going
        // on, just as a jump forwards to 3 does.
        if (due.time < to || (due.time == to && due.moment < Moment::Fire))
            break;
        --m_next;
        m_time = due.time;
        Item& item = m_items[due.item];
        TimelineAction* const action = item.action.Get();
        const bool ends = due.moment == Moment::Begin;
        if (!action || (ends ? !item.isGoingOn : !action->IsWorking()))
            continue;
        item.isGoingOn = !ends;
        if (!Tell(*action, [&] { ends ? action->BeginReversed() : action->EndReversed(); }))
            return false;
    }
    m_time = to;
    return true;
}

void Timeline::Jump(float to) {
    if (to < m_time ? MoveBackwards(to) : MoveForwards(to, true))
        ShowRunning();
}

void Timeline::SetRunningTime(float seconds) {
    seconds = std::clamp(seconds, 0.0f, Duration());
    if (m_state == TimelineState::Inactive) {
        m_time = seconds;
        return;
    }
    ++m_orders;
    Jump(seconds);
}

void Timeline::Play() {
    if (m_state == TimelineState::Playing || !IsWorking())
        return;
    ++m_orders;
    if (std::exchange(m_state, TimelineState::Playing) == TimelineState::Paused) {
        TellRunning(&TimelineAction::Resumed);
        return;
    }
    Collect();
    // The jump sets out from 0, so actions under way at the stored time are begun. With a stored
    // time of 0, events at 0 wait for the first frame.
    Jump(std::exchange(m_time, 0.0f));
}

void Timeline::Pause() {
    if (m_state != TimelineState::Playing)
        return;
    ++m_orders;
    m_state = TimelineState::Paused;
    TellRunning(&TimelineAction::Paused);
}

void Timeline::Halt() {
    ++m_orders;
    // State and time are reset before an item hears of it, so that a Play from within Stopped
    // finds an inactive timeline and makes a new start.
    m_state = TimelineState::Inactive;
    m_time = 0;
    // An item may begin anew from here.
    for (Item& item : std::exchange(m_items, {})) {
        if (item.isGoingOn && item.action)
            Guarded(item.action->Describe(), [&] { item.action->Stopped(); });
    }
}

void Timeline::Stop() {
    // A handler of `finished` stops it to be sure.
    if (m_isFinishing && m_state == TimelineState::Inactive)
        return;
    const Ref<Timeline> self = *this;
    m_isFinishing = true;
    Halt();
    if (self)
        finished.Raise(*this);
    if (self)
        m_isFinishing = false;
}

void Timeline::Disabled() {
    if (m_state != TimelineState::Inactive)
        Halt();
}

void Timeline::EachFrame() {
    if (m_state != TimelineState::Playing)
        return;
    const float to = m_time + Clock::FrameTime();
    // This is play and not a jump, so events right at the end still fire.
    if (!MoveForwards(std::min(to, m_end), false))
        return;
    if (to < m_end) {
        ShowRunning();
    } else if (!loops) {
        Stop();
    } else {
        m_next = 0;
        m_time = 0;
        // With an end of 2, a frame that reaches 2.1 plays the next round up to 0.1. One that
        // reaches 5 plays up to 1, without the whole round between. An end of 0 is kept from fmod,
        // which would give NaN.
        if (MoveForwards(m_end > 0 ? std::fmod(to, m_end) : 0, false))
            ShowRunning();
    }
}

}
