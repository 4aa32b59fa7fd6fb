/*
 * Sends operations bound by name to objects and warns when the target knows none of that name; an
 * absent target is passed over silently. Tell works from its own copy of the list.
 */
#include "engine/object/BoundCall.h"

#include "engine/base/Log.h"

namespace engine {

void BoundCall::Fields(FieldList& fields) {
    fields.Add("target", &BoundCall::target);
    fields.Add("operation", &BoundCall::operation);
    fields.Add("value", &BoundCall::value);
}

void BoundCall::Run() const {
    // Text that parses as JSON arrives as what it means, "3" as a number; other text arrives as it
    // stands.
    if (target && !target->Send(operation, Json::Parse(value).value_or(Json(value))))
        LogWarning("{0} has no operation \"{1}\"", target->Describe(), operation);
}

void BoundCall::Tell(const Event<>& event, std::vector<BoundCall> calls) {
    event.Raise();
    for (const BoundCall& call : calls)
        call.Run();
}

}
