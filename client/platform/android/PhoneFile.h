#pragma once

#include "engine/base/Json.h"

namespace Ombrin {

// What a desktop answers in place of a phone, by section: "phone.json" in the client's own folder, else the one among
// the built-in resources. Read anew each time, so that it can be changed while the client runs.
engine::Json PhoneAnswers(std::string_view section);

}
