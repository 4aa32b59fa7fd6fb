#pragma once

#include <typeinfo>

#include "engine/object/Fields.h"

namespace engine {

class Component;

// The hooks that run in every frame.
enum class StepKind { EachFrame, Late, Fixed };
inline constexpr int StepKindCount = 3;

// What the engine knows of a component or data asset type. Made from the C++ type itself, on first use.
struct TypeInfo {
    // With its namespace, "Ombrin.Common.FxSetting": the key in content.
    std::string fullName;
    std::string shortName;
    const std::type_info* cppType = nullptr;
    const FieldList* fields = nullptr;
    // None for a type that cannot be made by itself.
    std::unique_ptr<Mortal> (*make)() = nullptr;
    bool isComponent = false;
    int order = 0;
    bool hasStep[StepKindCount] = {};
    bool hearsMoves = false;
    bool hearsContacts = false;
};

namespace detail {

TypeInfo NameType(const std::type_info& type);

// The type of a pointer to an inherited method names the class that declares it: so one sees what a type overrides.
template <class T, class... Values>
constexpr bool Overrides(void (T::*)(Values...)) {
    return !std::is_same_v<T, Component>;
}

template <class T>
TypeInfo Describe() {
    TypeInfo info = NameType(typeid(T));
    info.fields = &FieldsOf<T>();
    if constexpr (std::is_default_constructible_v<T>)
        info.make = []() -> std::unique_ptr<Mortal> { return std::make_unique<T>(); };
    if constexpr (std::is_base_of_v<Component, T>) {
        info.isComponent = true;
        info.order = T::Order;
        info.hasStep[static_cast<int>(StepKind::EachFrame)] = Overrides(&T::EachFrame);
        info.hasStep[static_cast<int>(StepKind::Late)] = Overrides(&T::LateInFrame);
        info.hasStep[static_cast<int>(StepKind::Fixed)] = Overrides(&T::FixedStep);
        info.hearsMoves = Overrides(&T::PlaceChanged);
        info.hearsContacts = Overrides(&T::TriggerEntered) || Overrides(&T::TriggerStayed) ||
                             Overrides(&T::TriggerLeft) || Overrides(&T::BodyTouched);
    }
    return info;
}

}

template <class T>
const TypeInfo& TypeOf() {
    static const TypeInfo info = detail::Describe<T>();
    return info;
}

// The types that content can name. Each folder adds its own from one function that is called at start.
class Types {
public:
    template <class... T>
    static void Add() {
        (AddType(TypeOf<T>()), ...);
    }
    // By full name, with "." or "::" between the parts. None when nobody added the type.
    static const TypeInfo* Find(std::string_view fullName);
    static const TypeInfo* Find(const std::type_info& type);
    // By name.
    static std::vector<const TypeInfo*> All();

private:
    static void AddType(const TypeInfo& type);
};

}
