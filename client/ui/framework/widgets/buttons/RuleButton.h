/*
 * Opens the rules text with the number rule_id on a click. The number is read at the click, so one
 * that is set later still counts.
 */
#pragma once

#include "client/lua/calls/CallLuaMethodManager.h"
#include "client/ui/framework/events/EventTriggerListener.h"

namespace Ombrin {

// A click on its EventTriggerListener opens a text with rules.
class RuleButton : public engine::Component {
public:
    int rule_id = 0;

    void Created() override {
        if (const auto listener = GetComponent<EventTriggerListener>())
            listener->onClick.Add(engine::Bind(this, [this] { CallLuaMethodManager::OpenRule(rule_id); }));
    }
    static void Fields(engine::FieldList& fields) { fields.Add("rule_id", &RuleButton::rule_id); }
};

}
