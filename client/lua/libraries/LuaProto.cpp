/*
 * Converts between Lua tables and protocol buffer bytes, guided by descriptions that are loaded at
 * run time. The functions load, encode and decode share one descriptor pool, so a record's
 * description has to be loaded before the record can be used. The encoder walks a type's fields
 * and looks each up in the table on top of the Lua stack; the decoder walks the bytes and fills a
 * new table there. Both recurse for nested records and report trouble by throwing.
 */
#include "client/lua/libraries/LuaProto.h"

#include <cmath>
#include <cstring>

#include <google/protobuf/descriptor.h>
#include <google/protobuf/descriptor.pb.h>

namespace Ombrin {

namespace {

using google::protobuf::Descriptor;
using google::protobuf::DescriptorPool;
using google::protobuf::FieldDescriptor;

// The kind of encoding, held in the low three bits of a field's tag. The group markers 3 and 4 are
// left out, so Skip throws on them.
enum class Wire { Varint = 0, Fixed64 = 1, Bytes = 2, Fixed32 = 5 };

// Limits the recursion in both directions. The outermost record has depth 0, so 101 records within
// each other still pass.
constexpr int DeepestRecord = 100;

Wire WireOf(const FieldDescriptor* field) {
    switch (field->type()) {
    case FieldDescriptor::TYPE_FLOAT:
        return Wire::Fixed32;
    case FieldDescriptor::TYPE_DOUBLE:
        return Wire::Fixed64;
    case FieldDescriptor::TYPE_STRING:
    case FieldDescriptor::TYPE_BYTES:
    case FieldDescriptor::TYPE_MESSAGE:
        return Wire::Bytes;
    case FieldDescriptor::TYPE_INT32:
    case FieldDescriptor::TYPE_INT64:
    case FieldDescriptor::TYPE_UINT32:
    case FieldDescriptor::TYPE_UINT64:
    case FieldDescriptor::TYPE_BOOL:
    case FieldDescriptor::TYPE_ENUM:
        return Wire::Varint;
    default:
        // This meets groups and the zigzag and fixed-width integers, such as sint32 and fixed32.
        throw std::runtime_error(field->full_name() + " is of a kind that scripts can't use");
    }
}

// Calls `use` with a scalar field's default, which has the C++ type of its values.
template <class F>
void WithDefault(const FieldDescriptor* field, F use) {
    switch (field->cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32:
        return use(field->default_value_int32());
    case FieldDescriptor::CPPTYPE_INT64:
        return use(field->default_value_int64());
    case FieldDescriptor::CPPTYPE_UINT32:
        return use(field->default_value_uint32());
    case FieldDescriptor::CPPTYPE_UINT64:
        return use(field->default_value_uint64());
    case FieldDescriptor::CPPTYPE_FLOAT:
        return use(field->default_value_float());
    case FieldDescriptor::CPPTYPE_DOUBLE:
        return use(field->default_value_double());
    case FieldDescriptor::CPPTYPE_BOOL:
        return use(field->default_value_bool());
    case FieldDescriptor::CPPTYPE_ENUM:
        return use(field->default_value_enum()->number());
    case FieldDescriptor::CPPTYPE_STRING:
        return use(std::string_view(field->default_value_string()));
    case FieldDescriptor::CPPTYPE_MESSAGE:
        // Records have no default value, so `use` isn't called. Callers have to deal with them
        // beforehand.
        break;
    }
}

// Whether a field of type T can hold the number at the top of the stack. Operations on bits give scripts negative
// numbers for large unsigned ones, so these stand for the same bits.
template <class T>
bool IsInRange([[maybe_unused]] lua_State* lua) {
    if constexpr (std::is_same_v<T, float>) {
        const auto number = LuaType<double>::Get(lua, -1);
        // Infinity and NaN may be stored as they are. A finite number such as 1e300 is refused,
        // because it would turn into infinity as a float.
        return !std::isfinite(number) || std::isfinite(static_cast<float>(number));
    } else if constexpr (std::is_integral_v<T> && !std::is_same_v<T, bool>) {
        const std::int64_t whole = detail::GetInteger(lua, -1);
        // Compares the integer with the number it came from. A lost fraction is tolerated, a
        // difference of 1 or more is not. Values that aren't plain Lua numbers skip this test.
        const bool isWhole =
            lua_type(lua, -1) != LUA_TNUMBER || std::abs(static_cast<double>(whole) - lua_tonumber(lua, -1)) < 1;
        // For a 32-bit unsigned field both -1 and 4294967295 pass, the first because it fits a
        // signed 32-bit integer. A signed field refuses 4294967295.
        return isWhole && (sizeof(T) == 8 || std::in_range<std::int32_t>(whole) || std::in_range<T>(whole));
    }
    return true;
}

// Writes the table on top of the stack.
class Encoder {
public:
    explicit Encoder(lua_State* lua) : m_lua(lua) {}

    // Goes by the description and not by the table, so keys that the type doesn't know are
    // ignored. Each round leaves the stack as it found it, with the table on top.
    void WriteRecord(const Descriptor* type, int depth = 0) {
        if (!lua_istable(m_lua, -1))
            throw std::runtime_error("a " + type->full_name() + " has to be a table, not " +
                                     detail::Describe(m_lua, -1));
        if (depth > DeepestRecord || !lua_checkstack(m_lua, LUA_MINSTACK))
            throw std::runtime_error("a " + type->full_name() + " is nested too deeply, or in itself");
        for (int i = 0; i < type->field_count(); ++i) {
            const FieldDescriptor* const field = type->field(i);
            LuaPush(m_lua, std::string_view(field->name()));
            // A raw read, so metatables play no part and a missing key is nil.
            lua_rawget(m_lua, -2);
            if (field->is_repeated())
                WriteList(field, depth);
            else if (!lua_isnil(m_lua, -1))
                WriteValue(field, depth);
            lua_pop(m_lua, 1);
        }
    }
    std::string TakeBytes() { return std::move(m_bytes); }

private:
    void WriteList(const FieldDescriptor* field, int depth) {
        Check<std::vector<int>>(field);
        if (lua_isnil(m_lua, -1))
            return;
        const detail::LuaEntries entries = detail::OpenArray(m_lua, -1);
        for (int i = 0; i < entries.count; ++i) {
            // Each entry is written with a tag of its own and not packed, which works for records,
            // texts and numbers alike.
            lua_rawgeti(m_lua, -1, entries.first + i);
            WriteValue(field, depth);
            lua_pop(m_lua, 1);
        }
        // Removes what OpenArray has pushed. The field's own value is popped by WriteRecord.
        lua_pop(m_lua, 1);
    }

    void WriteValue(const FieldDescriptor* field, int depth) {
        if (field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE) {
            WriteTag(field);
            // The record is written in place first, since its size isn't known before. Then it is
            // cut off and put back behind its length: three bytes become the tag, 03 and the three
            // bytes. An empty record still leaves its tag and a 0, so the reader sees that it was
            // there.
            const std::size_t start = m_bytes.size();
            WriteRecord(field->message_type(), depth + 1);
            // The length goes before what it measures.
            const std::string record = m_bytes.substr(start);
            m_bytes.resize(start);
            WriteVarint(record.size());
            m_bytes += record;
            return;
        }
        WithDefault(field, [this, field](auto standard) {
            using T = decltype(standard);
            Check<T>(field);
            if (!IsInRange<T>(m_lua))
                throw std::runtime_error(
                    engine::Format("{0} has no room for {1}", field->full_name(), LuaType<double>::Get(m_lua, -1)));
            const T value = LuaType<T>::Get(m_lua, -1);
            // The decoder fills in defaults by itself, so a single field may leave them out. In a
            // list the entry has to stay, or the later ones would move up.
            if (value == standard && !field->is_repeated())
                return;
            WriteTag(field);
            Write(value);
        });
    }

    template <class T>
    void Write(T value) {
        if constexpr (std::is_floating_point_v<T>) {
            // Copies the bytes as they lie in memory. The format is little-endian, so this needs a
            // machine that is too.
            m_bytes.append(reinterpret_cast<const char*>(&value), sizeof(value));
        } else if constexpr (std::is_integral_v<T>) {
            // Negative numbers are widened with their sign, so -1 takes ten bytes even in a 32-bit
            // field, as the format demands.
            WriteVarint(static_cast<std::uint64_t>(value));
        } else {
            WriteVarint(value.size());
            m_bytes += value;
        }
    }
    void WriteTag(const FieldDescriptor* field) {
        // A text with field number 3 gets 3 * 8 + 2 = 26.
        WriteVarint(static_cast<std::uint64_t>(field->number()) << 3 | static_cast<std::uint64_t>(WireOf(field)));
    }
    void WriteVarint(std::uint64_t value) {
        // Seven bits at a time, the lowest first, with the top bit set while more follow: 300
        // becomes AC 02.
        for (; value >= 0x80; value >>= 7)
            m_bytes.push_back(static_cast<char>(value | 0x80));
        m_bytes.push_back(static_cast<char>(value));
    }

    template <class T>
    void Check(const FieldDescriptor* field) {
        if (!LuaType<T>::Fits(m_lua, -1))
            ThrowWrongKind(field, LuaType<T>::Kind());
    }
    [[noreturn]] void ThrowWrongKind(const FieldDescriptor* field, const std::string& kind) {
        throw std::runtime_error(field->full_name() + " has to be " + kind + ", not " + detail::Describe(m_lua, -1));
    }

    lua_State* m_lua;
    std::string m_bytes;
};

// Reads bytes and leaves a table on the stack.
class Decoder {
public:
    // The bytes are only viewed, and nested decoders view parts of the same memory. It has to stay
    // in place until reading is done.
    Decoder(lua_State* lua, const Descriptor* type, std::string_view bytes, int depth = 0)
        : m_lua(lua), m_type(type), m_rest(bytes), m_depth(depth) {}

    void ReadRecord() {
        if (m_depth > DeepestRecord || !lua_checkstack(m_lua, LUA_MINSTACK))
            ThrowBroken();
        // The defaults come first, so fields that are absent from the bytes still have a value,
        // and lists have a table to be added to.
        PushDefaults();
        while (!m_rest.empty()) {
            const auto tag = ReadVarint();
            const auto wire = static_cast<Wire>(tag & 7);
            // The number is checked before it is narrowed to an int. Otherwise a huge one could
            // pass for a known field.
            const FieldDescriptor* const field = tag >> 3 <= FieldDescriptor::kMaxNumber
                                                     ? m_type->FindFieldByNumber(static_cast<int>(tag >> 3))
                                                     : nullptr;
            if (!field)
                Skip(wire);
            else if (field->is_repeated())
                ReadEntries(field, wire);
            else
                ReadField(field, wire);
        }
    }

private:
    void PushDefaults() {
        lua_createtable(m_lua, 0, m_type->field_count());
        for (int i = 0; i < m_type->field_count(); ++i) {
            const FieldDescriptor* const field = m_type->field(i);
            // A single record that isn't in the bytes stays nil, which tells a script that it was
            // not sent.
            if (!field->is_repeated() && field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE)
                continue;
            LuaPush(m_lua, std::string_view(field->name()));
            if (field->is_repeated())
                lua_newtable(m_lua);
            else
                WithDefault(field, [this](auto standard) { LuaPush(m_lua, standard); });
            lua_rawset(m_lua, -3);
        }
    }

    // When a field comes more than once, the last one counts. A later record replaces the earlier
    // one as a whole and isn't merged with it.
    void ReadField(const FieldDescriptor* field, Wire wire) {
        if (wire != WireOf(field))
            ThrowBroken();
        LuaPush(m_lua, std::string_view(field->name()));
        PushValue(field);
        lua_rawset(m_lua, -3);
    }

    void ReadEntries(const FieldDescriptor* field, Wire wire) {
        LuaPush(m_lua, std::string_view(field->name()));
        lua_rawget(m_lua, -2);
        // Entries of a list may lie apart, with other fields between them, so each call goes on
        // from the list's present length.
        int count = static_cast<int>(lua_objlen(m_lua, -1));
        // This has to be asked first. Texts and records are of the kind Bytes themselves and are
        // taken as one entry here, so only numbers get to the packed case.
        if (wire == WireOf(field)) {
            PushValue(field);
            lua_rawseti(m_lua, -2, ++count);
        } else if (wire == Wire::Bytes) {
            // Numbers may come packed into one field.
            Decoder packed(m_lua, m_type, ReadBytes());
            // The second decoder sees only the packed bytes: 01 02 03 gives three entries, and a
            // number that is cut off at the end throws instead of running on into the next field.
            while (!packed.m_rest.empty()) {
                packed.PushValue(field);
                lua_rawseti(m_lua, -2, ++count);
            }
        } else {
            ThrowBroken();
        }
        lua_pop(m_lua, 1);
    }

    void PushValue(const FieldDescriptor* field) {
        if (field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE)
            Decoder(m_lua, field->message_type(), ReadBytes(), m_depth + 1).ReadRecord();
        else
            WithDefault(field, [this](auto standard) { LuaPush(m_lua, Read<decltype(standard)>()); });
    }

    template <class T>
    T Read() {
        if constexpr (std::is_floating_point_v<T>) {
            T value;
            std::memcpy(&value, Take(sizeof(T)).data(), sizeof(T));
            return value;
        } else if constexpr (std::is_integral_v<T>) {
            // The cast undoes the widening: ten bytes that stand for -1 become -1 again in a
            // 32-bit field. For a bool anything but 0 is true.
            return static_cast<T>(ReadVarint());
        } else {
            return ReadBytes();
        }
    }
    std::uint64_t ReadVarint() {
        std::uint64_t value = 0;
        // Ten bytes of seven bits are enough for 64 bits. If the tenth still announces another,
        // the loop ends and the bytes are refused.
        for (int shift = 0; shift < 70; shift += 7) {
            const auto byte = static_cast<std::uint8_t>(Take(1)[0]);
            value |= static_cast<std::uint64_t>(byte & 0x7F) << shift;
            if (byte < 0x80)
                return value;
        }
        ThrowBroken();
    }
    std::string_view ReadBytes() { return Take(ReadVarint()); }
    std::string_view Take(std::uint64_t size) {
        // Every read comes through here, so none goes past the end. The size is compared in 64
        // bits, before anything could shorten it.
        if (size > m_rest.size())
            ThrowBroken();
        const std::string_view taken = m_rest.substr(0, size);
        m_rest.remove_prefix(size);
        return taken;
    }
    // Passes over a field that the description doesn't have, so that bytes from a newer
    // description can still be read.
    void Skip(Wire wire) {
        switch (wire) {
        case Wire::Varint:
            ReadVarint();
            return;
        case Wire::Fixed64:
            Take(8);
            return;
        case Wire::Bytes:
            ReadBytes();
            return;
        case Wire::Fixed32:
            Take(4);
            return;
        }
        ThrowBroken();
    }
    [[noreturn]] void ThrowBroken() { throw std::runtime_error("these bytes are no " + m_type->full_name()); }

    lua_State* m_lua;
    const Descriptor* m_type;
    std::string_view m_rest;
    int m_depth;
};

void Load(DescriptorPool& pool, std::string_view bytes) {
    google::protobuf::FileDescriptorSet set;
    if (!set.ParseFromArray(bytes.data(), static_cast<int>(bytes.size())))
        throw std::runtime_error("these bytes are no description set");
    // BuildFile needs the files that one imports to be in the pool already, so the set has to list
    // those first. Files built before a failure remain in the pool.
    for (const auto& file : set.file()) {
        if (!pool.BuildFile(file))
            throw std::runtime_error("the description of " + file.name() + " doesn't fit the others");
    }
}

// The name has to be complete, with the package in front.
const Descriptor* FindType(const DescriptorPool& pool, const std::string& name) {
    const Descriptor* const type = pool.FindMessageTypeByName(name);
    if (!type)
        throw std::runtime_error("no description set has a record " + name);
    return type;
}

}

void OpenLuaProto(LuaState& lua) {
    // Each of the three functions holds a share, so the pool lives as long as one of them does.
    // Descriptors belong to the pool and must not outlive it.
    const auto pool = std::make_shared<DescriptorPool>();
    lua.Globals().Module("pb").Add({
        {"load", [pool](std::string_view bytes) { Load(*pool, bytes); }},
        {"encode",
         [pool](const std::string& name, LuaPlace table) {
             Encoder encoder(table.lua);
             // The table is the last argument and therefore on top of the stack, where WriteRecord
             // expects it.
             encoder.WriteRecord(FindType(*pool, name));
             return encoder.TakeBytes();
         }},
        {"decode",
         [pool](const std::string& name, LuaPlace bytes) {
             Decoder(bytes.lua, FindType(*pool, name), bytes.As<std::string_view>()).ReadRecord();
             // ReadRecord has left the new table on top, and its place there is the result.
             return LuaPlace{bytes.lua, lua_gettop(bytes.lua)};
         }},
    });
    // Both names lead to the same table, as globals and in package.loaded, so require finds either
    // without searching for a file.
    lua.Run({"protobuf_c = pb package.loaded.pb, package.loaded.protobuf_c = pb, pb"}, "=pb");
}

}
