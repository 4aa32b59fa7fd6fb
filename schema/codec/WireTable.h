#pragma once

#include <google/protobuf/descriptor.h>

namespace Ombrin {

// What the encoded form of one record type may hold, field by field, for work on the bytes themselves: that is many
// times quicker than asking the record. All bytes given here come from the library's own parser or writer, so their
// lengths are sound.
class WireTable {
public:
    static const WireTable& Of(const google::protobuf::Descriptor* type);

    // Whether every declared field has the wire type that it is declared with.
    bool Fits(const char* at, const char* end) const;

    // Takes out the scalars that equal their default, moving the rest together from `to` on; gives the new end.
    char* DropDefaults(char* from, char* end, char* to) const;

private:
    struct Field {
        std::uint8_t wireType = 0;
        bool declared = false;
        bool repeated = false;
        const WireTable* record = nullptr;
        std::uint64_t defaultNumber = 0;
        std::string_view defaultText;
    };
    using Tables = std::unordered_map<const google::protobuf::Descriptor*, std::unique_ptr<WireTable>>;

    static const WireTable& Make(const google::protobuf::Descriptor* type, Tables& tables);
    static bool EqualsDefault(const Field& field, const char* value);
    const Field& Find(std::uint64_t tag) const;

    std::vector<Field> m_fields;
};

}
