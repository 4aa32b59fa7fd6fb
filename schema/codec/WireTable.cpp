/*
 * Checks and shrinks encoded protobuf bytes without building records, guided by a table of the
 * fields of each record type. WireTable::Of makes a type's table on first use, together with those
 * of its nested types, and keeps it. Fits and DropDefaults then walk the bytes tag by tag, look up
 * the field by its number and go into nested records with their own table. The reading helpers
 * move `at` past what they read and test no bounds, so the bytes have to be well formed
 * beforehand.
 */
#include "schema/codec/WireTable.h"

#include <google/protobuf/wire_format_lite.h>

#include <bit>
#include <cstring>
#include <mutex>

namespace Ombrin {

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::internal::WireFormatLite;

namespace {

constexpr auto Varint = WireFormatLite::WIRETYPE_VARINT;
constexpr auto Fixed64 = WireFormatLite::WIRETYPE_FIXED64;
constexpr auto Text = WireFormatLite::WIRETYPE_LENGTH_DELIMITED;
constexpr auto GroupStart = WireFormatLite::WIRETYPE_START_GROUP;
constexpr auto GroupEnd = WireFormatLite::WIRETYPE_END_GROUP;
constexpr auto Fixed32 = WireFormatLite::WIRETYPE_FIXED32;

// Seven bits per byte, the lowest first; a byte below 0x80 is the last. AC 02 gives 0x2C + (2 <<
// 7) = 300.
std::uint64_t ReadVarint(const char*& at) {
    std::uint64_t value = 0;
    for (int shift = 0;; shift += 7) {
        const auto byte = static_cast<std::uint8_t>(*at++);
        value |= static_cast<std::uint64_t>(byte & 0x7f) << shift;
        if (byte < 0x80)
            return value;
    }
}

// The cast keeps the low eight bits, so no mask is needed: 300 | 0x80 ends in AC, then 300 >> 7
// leaves 02. Returns the place after the last byte.
char* WriteVarint(std::uint64_t value, char* to) {
    for (; value >= 0x80; value >>= 7)
        *to++ = static_cast<char>(value | 0x80);
    *to++ = static_cast<char>(value);
    return to;
}

template <class Number>
Number ReadFixed(const char* at) {
    Number value;
    // Copied rather than read through a cast pointer, because a value may stand at any address.
    std::memcpy(&value, at, sizeof value);
    return value;
}

// The view points into the encoded bytes and holds only as long as they do.
std::string_view ReadText(const char*& at) {
    const std::size_t length = ReadVarint(at);
    at += length;
    return {at - length, length};
}

void SkipValue(std::uint64_t wireType, const char*& at) {
    switch (wireType) {
    case Varint:
        ReadVarint(at);
        return;
    case Fixed64:
        at += 8;
        return;
    case Text:
        ReadText(at);
        return;
    case GroupStart:
        // A group carries no length, so its fields are skipped one by one up to the end tag; a
        // group inside it takes a call of its own.
        for (std::uint64_t tag = ReadVarint(at); (tag & 7) != GroupEnd; tag = ReadVarint(at))
            SkipValue(tag & 7, at);
        return;
    case Fixed32:
        at += 4;
        return;
    }
}

// The default as the readers above would return it from the wire, so that EqualsDefault can
// compare plain numbers.
std::uint64_t DefaultNumber(const FieldDescriptor& field) {
    switch (field.cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32:
        // The wire widens a negative int32 to 64 bits with its sign, so -1 has all 64 bits set,
        // and the default has to match that.
        return static_cast<std::uint64_t>(std::int64_t{field.default_value_int32()});
    case FieldDescriptor::CPPTYPE_INT64:
        return static_cast<std::uint64_t>(field.default_value_int64());
    case FieldDescriptor::CPPTYPE_UINT32:
        return field.default_value_uint32();
    case FieldDescriptor::CPPTYPE_UINT64:
        return field.default_value_uint64();
    case FieldDescriptor::CPPTYPE_BOOL:
        return field.default_value_bool();
    case FieldDescriptor::CPPTYPE_FLOAT:
        // Bits are compared, not values: -0.0 differs from a default of 0.0 and is kept.
        return std::bit_cast<std::uint32_t>(field.default_value_float());
    case FieldDescriptor::CPPTYPE_DOUBLE:
        return std::bit_cast<std::uint64_t>(field.default_value_double());
    default:
        return 0;
    }
}

// The view refers to the descriptor's own string, so the descriptor has to outlive the table.
std::string_view DefaultText(const FieldDescriptor& field) {
    return field.cpp_type() == FieldDescriptor::CPPTYPE_STRING ? field.default_value_string() : std::string_view();
}

std::uint8_t WireTypeOf(const FieldDescriptor& field) {
    return WireFormatLite::WireTypeForFieldType(static_cast<WireFormatLite::FieldType>(field.type()));
}

}

const WireTable& WireTable::Of(const Descriptor* type) {
    static std::mutex mutex;
    static Tables tables;
    // Held until the table and all those below it are filled. Afterwards they no longer change, so
    // callers read them without the lock.
    const std::scoped_lock lock(mutex);
    return Make(type, tables);
}

const WireTable& WireTable::Make(const Descriptor* type, Tables& tables) {
    std::unique_ptr<WireTable>& slot = tables[type];
    if (slot)
        return *slot;
    // Listed before it is filled, for records that hold their own kind.
    slot = std::make_unique<WireTable>();
    WireTable& table = *slot;
    for (int i = 0; i < type->field_count(); ++i) {
        const FieldDescriptor& field = *type->field(i);
        const auto number = static_cast<std::size_t>(field.number());
        // The field number is the index, so fields 1 and 5 give six entries, and those in the gaps
        // stay undeclared.
        if (number >= table.m_fields.size())
            table.m_fields.resize(number + 1);
        table.m_fields[number] = {
            .wireType = WireTypeOf(field),
            .declared = true,
            .repeated = field.is_repeated(),
            .record = field.message_type() ? &Make(field.message_type(), tables) : nullptr,
            .defaultNumber = DefaultNumber(field),
            .defaultText = DefaultText(field),
        };
    }
    return table;
}

// A tag is the number times 8 plus the wire type: 0x1A is field 3 with wire type 2. Numbers in a
// gap or past the end give a field that isn't declared.
const WireTable::Field& WireTable::Find(std::uint64_t tag) const {
    static const Field undeclared;
    const std::uint64_t number = tag >> 3;
    return number < m_fields.size() ? m_fields[number] : undeclared;
}

bool WireTable::Fits(const char* at, const char* end) const {
    while (at < end) {
        const std::uint64_t tag = ReadVarint(at);
        const std::uint64_t wireType = tag & 7;
        const Field& field = Find(tag);
        if (field.declared && wireType != field.wireType) {
            // wireType is that of a single element, but a list of numbers may also come packed
            // into one run of bytes.
            const bool isPackedList = field.repeated && wireType == Text;
            if (!isPackedList)
                return false;
        }
        if (field.record) {
            const std::string_view record = ReadText(at);
            if (!field.record->Fits(record.data(), record.data() + record.size()))
                return false;
        } else {
            SkipValue(wireType, at);
        }
    }
    return true;
}

// Works in place, since `to` never gets ahead of `from`; what is kept moves forward over what was
// dropped.
char* WireTable::DropDefaults(char* from, char* end, char* to) const {
    // Moves the bytes up to `stop` and advances both ends. As long as nothing has been dropped the
    // two are equal and nothing is copied.
    const auto keepUpTo = [&](const char* stop) {
        const auto size = static_cast<std::size_t>(stop - from);
        if (to != from)
            std::memmove(to, from, size);
        from += size;
        to += size;
    };
    while (from < end) {
        const char* at = from;
        const std::uint64_t tag = ReadVarint(at);
        const Field& field = Find(tag);
        if (field.record) {
            const std::ptrdiff_t tagSize = at - from;
            const std::size_t size = ReadVarint(at);
            // The tag and the old length are kept first and the contents shrunk behind them; this
            // is where the length is written anew.
            char* const lengthTo = to + tagSize;
            keepUpTo(at);
            char* const recordTo = to;
            to = field.record->DropDefaults(from, from + size, to);
            from += size;
            const auto newSize = static_cast<std::size_t>(to - recordTo);
            if (newSize != size) {
                // A smaller length may need fewer bytes: from 130 to 120 it goes from two bytes to
                // one, and the contents move up by one. It never needs more, so it can't run into
                // the contents.
                char* const shorterTo = WriteVarint(newSize, lengthTo);
                std::memmove(shorterTo, recordTo, newSize);
                to = shorterTo + newSize;
            }
            continue;
        }
        const char* const value = at;
        SkipValue(tag & 7, at);
        // Elements of a list stay even when they equal the default, since dropping one would shift
        // the others. Undeclared fields stay too.
        if (field.declared && !field.repeated && EqualsDefault(field, value))
            from += at - from;
        else
            keepUpTo(at);
    }
    return to;
}

bool WireTable::EqualsDefault(const Field& field, const char* value) {
    switch (field.wireType) {
    case Varint:
        return ReadVarint(value) == field.defaultNumber;
    case Fixed32:
        return ReadFixed<std::uint32_t>(value) == field.defaultNumber;
    case Fixed64:
        return ReadFixed<std::uint64_t>(value) == field.defaultNumber;
    default:
        return ReadText(value) == field.defaultText;
    }
}

}
