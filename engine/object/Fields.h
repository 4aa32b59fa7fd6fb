#pragma once

#include "engine/base/Colour.h"
#include "engine/base/Curve.h"
#include "engine/base/Json.h"
#include "engine/object/Asset.h"
#include "engine/object/Layers.h"

// What a type saves, listed once:
//
//     void Door::Fields(FieldList& fields) {
//         fields.Add("angle", &Door::m_angle);
//         fields.Add("hinge", &Door::m_hinge);        // a Ref: points into the copy when the tree is copied
//         fields.Operation("Open", &Door::Open);      // called by name, with no value or with one
//     }
//
// Loading a template, copying an object tree, writing content and setting up tests all go by this list. A type that
// extends another one calls that one's Fields first. Records in fields have a `static void Fields(FieldList&)` too.
namespace engine {

class Object;

// Turns the references of content into things, and back. By default it knows none.
class ReferenceTable {
public:
    virtual ~ReferenceTable() = default;
    // `path` names an object from the root of the content, "./path" from the one whose field it is; "" is the root
    // itself. None when there is no such thing.
    virtual Mortal* FindObject(std::string_view /*path*/) { return nullptr; }
    // The first component there that `isMeant`; "path#1" is the second.
    virtual Mortal* FindComponent(std::string_view /*path*/, bool (* /*isMeant*/)(Mortal&)) { return nullptr; }
    virtual Mortal* FindAsset(std::string_view /*name*/, bool (* /*isMeant*/)(Mortal&)) { return nullptr; }
    virtual std::string PathOf(const Mortal& /*target*/) { return {}; }
    // The content says something there that has no meaning. By default it is logged.
    virtual void Complain(const Json& at, std::string_view reason);
};

namespace detail {

// How one kind of value is copied, read and written.
struct ValueKind {
    void (*copy)(void* to, const void* from);
    bool (*read)(void* to, const Json& from, ReferenceTable& references);
    Json (*write)(const void* from, ReferenceTable& references);
    // None for values that never refer to an asset.
    void (*visitAssets)(const void* value, const AssetVisitor& visit);
    // What content may say, for people.
    std::string (*what)();
};

template <class V>
struct Value;

template <class V>
constexpr auto AssetVisitOf() -> decltype(ValueKind::visitAssets);

template <class V>
const ValueKind& KindOf() {
    static constexpr ValueKind kind{
        [](void* to, const void* from) { Value<V>::Copy(*static_cast<V*>(to), *static_cast<const V*>(from)); },
        [](void* to, const Json& from, ReferenceTable& references) {
            return Value<V>::Read(*static_cast<V*>(to), from, references);
        },
        [](const void* from, ReferenceTable& references) {
            return Value<V>::Write(*static_cast<const V*>(from), references);
        },
        AssetVisitOf<V>(), &Value<V>::What};
    return kind;
}

}

struct Field {
    std::string_view name;
    const detail::ValueKind* kind;
    // For enumerations that are written by name, counted from 0.
    std::vector<std::string_view> valueNames;

    // What content may say, for people: "a list of 3 numbers".
    std::string What() const;
    void* In(void* owner) const { return static_cast<char*>(ownerCast(owner)) + offset; }

    // From what the list describes (a Mortal, or the record itself) to the class that declares the member.
    void* (*ownerCast)(void*);
    std::ptrdiff_t offset;
};

struct NamedOperation {
    std::string_view name;
    std::function<void(Mortal& target, const Json& value)> call;
};

class FieldList {
public:
    template <class Owner, class V>
    void Add(std::string_view name, V Owner::*member, std::vector<std::string_view> valueNames = {}) {
        fields.push_back({name, &detail::KindOf<V>(), std::move(valueNames), &CastTo<Owner>, OffsetOf(member)});
    }
    template <class Owner>
    void Operation(std::string_view name, void (Owner::*method)()) {
        operations.push_back({name, [method](Mortal& target, const Json&) { (As<Owner>(target).*method)(); }});
    }
    template <class Owner, class Argument>
    void Operation(std::string_view name, void (Owner::*method)(Argument)) {
        operations.push_back({name, [method](Mortal& target, const Json& value) {
                                  (As<Owner>(target).*method)(ArgumentFrom<std::decay_t<Argument>>(value));
                              }});
    }

    std::vector<Field> fields;
    std::vector<NamedOperation> operations;

private:
    template <class Owner>
    static Owner& As(Mortal& target) {
        return static_cast<Owner&>(target);
    }
    template <class Owner>
    static void* CastTo(void* described) {
        if constexpr (std::is_base_of_v<Mortal, Owner>)
            return static_cast<Owner*>(static_cast<Mortal*>(described));
        else
            return described;
    }
    // A pointer to a data member is its distance from the start of the object; the ABI of this platform says so.
    template <class Owner, class V>
    static std::ptrdiff_t OffsetOf(V Owner::*member) {
        static_assert(sizeof(member) == sizeof(std::ptrdiff_t));
        std::ptrdiff_t offset;
        std::copy_n(reinterpret_cast<const char*>(&member), sizeof(offset), reinterpret_cast<char*>(&offset));
        return offset;
    }
    template <class Argument>
    static Argument ArgumentFrom(const Json& value) {
        if constexpr (std::is_same_v<Argument, bool>)
            return value.Bool();
        else if constexpr (std::is_floating_point_v<Argument>)
            return static_cast<Argument>(value.Number());
        else if constexpr (std::is_integral_v<Argument> || std::is_enum_v<Argument>)
            return static_cast<Argument>(value.Integer());
        else
            return Argument(value.Text());
    }
};

// The list of a type, made once.
template <class T>
const FieldList& FieldsOf() {
    static const FieldList list = [] {
        FieldList made;
        T::Fields(made);
        return made;
    }();
    return list;
}

// `described` is the record itself, or the Mortal that the list belongs to.
void CopyFields(const FieldList& list, void* to, const void* from);
// Fields that the content lacks keep their value. Complains about those that cannot be read, and about names that are
// no fields.
void ReadFields(const FieldList& list, void* to, const Json& from, ReferenceTable& references);
void WriteFields(const FieldList& list, const void* from, Json& to, ReferenceTable& references);
// Each asset that the fields refer to.
void VisitFieldAssets(const FieldList& list, const void* described, const AssetVisitor& visit);

}

#include "engine/object/FieldValues.h"
