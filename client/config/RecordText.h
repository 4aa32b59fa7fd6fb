#pragma once

#include "schema/codec/Records.h"

namespace Ombrin::Common {

// A record on one line, for logs: "[CfgSheetInfo]{sheet_id:3, sheet_type:T, sheet_name:S}".
std::string RecordText(const Record& record);

}
