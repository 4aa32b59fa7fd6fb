#pragma once

#include <google/protobuf/message.h>

namespace Ombrin {

using Record = google::protobuf::Message;
using RecordType = google::protobuf::Descriptor;

// By full name, "Ombrin.Common.Config.CfgSceneSheet"; none when there is no such type.
const RecordType* FindRecordType(std::string_view typeName);
std::unique_ptr<Record> NewRecord(const RecordType* type);

// The nested record `field` of the record at `owner`, as a pointer; none when one of them is missing. The generated
// getter gives an empty record instead, which can't be told from one that was stored.
#define OMBRIN_PRESENT(owner, field)                                                                                   \
    [](const auto* present) { return present && present->has_##field() ? &present->field() : nullptr; }(owner)

// The first element that matches; none when there is no such.
template <class List, class Matches>
auto FindFirst(const List& list, Matches matches) -> const std::remove_reference_t<decltype(*list.begin())>* {
    const auto found = std::find_if(list.begin(), list.end(), matches);
    return found == list.end() ? nullptr : &*found;
}

// The first record whose field has this value: FindFirst(config->info(), &CfgStringInfo::key, "level").
template <class List, class Element, class Field, class Value>
const Element* FindFirst(const List& list, Field (Element::*field)() const, const Value& value) {
    return FindFirst(list, [&](const Element& element) { return (element.*field)() == value; });
}

template <class List, class Value>
bool Contains(const List& list, const Value& value) {
    return std::find(list.begin(), list.end(), value) != list.end();
}

}
