/*
 * Walks the field lists of types to copy, read, write and search members whose classes it does not
 * know. Each walk finds a member's address with Field::In and passes it to the functions of the
 * field's kind. Names of enumeration values become numbers before a read and names again after a
 * write. Content that makes no sense goes to the reference table as a complaint, and reading
 * carries on with the next field. The functions in `detail` convert number lists, curves and layer
 * masks.
 */
#include "engine/object/Fields.h"

#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/object/TypeInfo.h"

namespace engine {

namespace {

// An enumeration may be written by one of the field's value names, or by their number. None for what is neither.
Json Understood(const Field& field, const Json& value) {
    const auto& names = field.valueNames;
    // Without names there is nothing to translate, and a list goes to the kind's own reader as it
    // is.
    if (names.empty() || value.IsList())
        return value;
    // A name that is not found gives names.size(), which the range test below refuses. With the
    // names "Off" and "On", "On" becomes 1, while "Dim" becomes 2 and so None.
    const auto found = std::ranges::find(names, std::string_view(value.Text()));
    const std::int64_t number = value.IsText() ? found - names.begin() : value.Integer(-1);
    return number >= 0 && number < std::ssize(names) ? Json(number) : Json();
}

}

void ReferenceTable::Complain(const Json&, std::string_view reason) {
    LogWarning("content: {0}", reason);
}

std::string Field::What() const {
    std::string names;
    for (const std::string_view allowed : valueNames)
        names += Format("{0}\"{1}\"", names.empty() ? "one of " : ", ", allowed);
    return names.empty() ? kind->what() : names;
}

void CopyFields(const FieldList& list, void* to, const void* from) {
    // The const is cast away only because Field::In takes a plain pointer; `copy` gets the source
    // as const again.
    for (const Field& field : list.fields)
        field.kind->copy(field.In(to), field.In(const_cast<void*>(from)));
}

void ReadFields(const FieldList& list, void* to, const Json& from, ReferenceTable& references) {
    for (const Field& field : list.fields) {
        const Json& value = from[field.name];
        const Json understood = Understood(field, value);
        // A missing field is passed over in silence. A value that Understood turned into None is
        // refused before the reader runs, so the member stays as it was.
        if (value.IsNone() || (!understood.IsNone() && field.kind->read(field.In(to), understood, references)))
            continue;
        references.Complain(value, Format("the field \"{0}\" cannot be {1}; it holds {2}", field.name,
                                          value.Dump().substr(0, 80), field.What()));
    }
    // A misspelt name would otherwise go unnoticed, since its field just keeps the old value.
    for (const auto& [name, value] : from.Fields()) {
        if (std::ranges::none_of(list.fields, [&](const Field& field) { return field.name == name; }))
            references.Complain(value, Format("there is no field \"{0}\"", name));
    }
}

void WriteFields(const FieldList& list, const void* from, Json& to, ReferenceTable& references) {
    for (const Field& field : list.fields) {
        const Json value = field.kind->write(field.In(const_cast<void*>(from)), references);
        // A negative number wraps to a huge one and fails the test below, as every number does
        // when the field has no names; the value is then written as the kind gave it. With "Off"
        // and "On", 1 is written as "On".
        const auto number = static_cast<std::size_t>(value.Integer(-1));
        to.Set(field.name, number < field.valueNames.size() ? Json(field.valueNames[number]) : value);
    }
}

void VisitFieldAssets(const FieldList& list, const void* described, const AssetVisitor& visit) {
    for (const Field& field : list.fields) {
        if (field.kind->visitAssets)
            field.kind->visitAssets(field.In(const_cast<void*>(described)), visit);
    }
}

namespace detail {

std::string DescribeRecord(const FieldList& list) {
    std::string text;
    for (const Field& field : list.fields)
        text += Format("{0}\"{1}\": {2}", text.empty() ? "" : ", ", field.name, field.What());
    return "{" + text + "}";
}

std::string NameOf(const std::type_info& type) {
    return NameType(type).fullName;
}

// Fewer numbers than `count` are accepted and leave the rest of `to` alone: [1, 2] for three
// floats sets the first two. A longer list is refused before anything is written.
bool ReadNumbers(float* to, std::size_t count, const Json& from) {
    if (!from.IsList() || from.Size() > count)
        return false;
    for (std::size_t i = 0; i < from.Size(); ++i)
        to[i] = static_cast<float>(from[i].Number());
    return true;
}

Json WriteNumbers(const float* from, std::size_t count) {
    Json list{Json::List()};
    for (std::size_t i = 0; i < count; ++i)
        list.Add(Json(from[i]));
    return list;
}

// {"wrap": 0, "keys": [[time, value, inSlope, outSlope], ...]}; a bare list of keys holds at its ends.
bool ReadCurve(Curve& to, const Json& from) {
    const Json& keys = from.IsObject() ? from["keys"] : from;
    std::vector<Curve::Key> read;
    for (const Json& key : keys.Items()) {
        // Zeroed for each key, because a short one leaves the rest unset: [1, 5] is the value 5 at
        // time 1 with both slopes 0.
        float numbers[4] = {};
        if (!ReadNumbers(numbers, 4, key))
            return false;
        read.push_back({numbers[0], numbers[1], numbers[2], numbers[3]});
    }
    // The clamp keeps the cast within the modes 0 to 2, so 7 becomes 2.
    to = Curve(std::move(read), static_cast<Curve::Wrap>(std::clamp<std::int64_t>(from["wrap"].Integer(), 0, 2)));
    return keys.IsList();
}

Json WriteCurve(const Curve& from) {
    Json keys{Json::List()};
    for (const Curve::Key& key : from.Keys())
        keys.Add(Json(Json::List{key.time, key.value, key.inSlope, key.outSlope}));
    return Json(Json::Members{{"wrap", Json(static_cast<int>(from.WrapMode()))}, {"keys", keys}});
}

// Names, or the bits as one number.
bool ReadLayers(LayerMask& to, const Json& from) {
    to.bits = static_cast<std::uint32_t>(from.Integer());
    bool areKnown = from.IsNumber() || from.IsList();
    for (const Json& name : from.Items()) {
        const int layer = Layers::Number(name.Text());
        // One unknown name makes the whole read fail, yet the known ones still set their bits;
        // LayerMask::Of(-1) adds none.
        areKnown &= layer >= 0;
        to = to | LayerMask::Of(layer);
    }
    return areKnown;
}

Json WriteLayers(LayerMask from) {
    // The cast in ReadLayers turns -1 back into all 32 bits.
    if (from == LayerMask::All())
        return Json(-1);
    Json names{Json::List()};
    for (int layer = 0; layer < 32; ++layer) {
        if (from.Has(layer))
            names.Add(Json(Layers::Name(layer)));
    }
    return names;
}

}

}
