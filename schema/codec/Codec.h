#pragma once

#include "schema/codec/Records.h"

namespace Ombrin {

// The one way in which records become bytes and bytes records, on the wire and in files.

// Leaves out the scalars that equal their default, at every depth. A nested record that is present is written even
// when it is empty: it says something by being there.
std::string Encode(const Record& record);
void AppendEncoded(const Record& record, std::string& bytes);

// False, with the record empty, when the bytes are cut off or broken or a declared field has the wrong wire type.
// Fields that the record does not declare are kept, and written back after the declared ones.
bool Decode(std::string_view bytes, Record& record);

template <std::derived_from<Record> T>
std::optional<T> Decode(std::string_view bytes) {
    std::optional<T> record(std::in_place);
    if (!Decode(bytes, *record))
        record.reset();
    return record;
}

}
