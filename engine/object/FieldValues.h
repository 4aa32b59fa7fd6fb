/*
 * Gives each type of field one set of static functions: Copy, Read, Write, What for the text that
 * describes the expected form, and VisitAssets. The general Value picks a branch by type at
 * compile time; lists and references have specialisations of their own. Records lead back into the
 * field list, and lists into the Value of their elements, so nested values are handled by
 * recursion. Read and Write pass a ReferenceTable along, which turns paths in content into
 * references and back.
 */
#pragma once

// How each kind of field value is copied, read and written. Part of Fields.h.

namespace engine::detail {

// True for a record that describes itself through a static Fields. It also decides how a value is
// copied and whether it is searched for assets.
template <class V>
concept HasFields = requires(FieldList& list) {
    V::Fields(list);
};

// These are read and written as a bare row of floats, so a type may join only if it holds nothing
// else: with floats of 4 bytes, one of 12 bytes counts as 3 numbers.
template <class V>
concept NumberTuple = std::is_same_v<V, Vector2> || std::is_same_v<V, Vector3> || std::is_same_v<V, Vector4> ||
    std::is_same_v<V, Colour> || std::is_same_v<V, Rect>;

// A value with a form of its own in content.
template <class V>
concept ReadsItself = requires(V& value, const V& constant, const Json& json) {
    { value.Read(json) } -> std::same_as<bool>;
    { constant.Write() } -> std::same_as<Json>;
    { V::What() } -> std::same_as<std::string>;
};

bool ReadNumbers(float* to, std::size_t count, const Json& from);
Json WriteNumbers(const float* from, std::size_t count);
bool ReadCurve(Curve& to, const Json& from);
Json WriteCurve(const Curve& from);
bool ReadLayers(LayerMask& to, const Json& from);
Json WriteLayers(LayerMask from);
std::string DescribeRecord(const FieldList& list);
// "engine.Transform".
std::string NameOf(const std::type_info& type);

template <class V>
struct Value {
    static void Copy(V& to, const V& from) {
        // The assignment also takes members that Fields doesn't list. It would leave references
        // inside a record pointing into the old tree, so the listed fields are then copied by
        // their own kinds.
        to = from;
        if constexpr (HasFields<V>)
            CopyFields(FieldsOf<V>(), &to, &from);
    }

    // False means that the content has the wrong form. The value may have been written to even
    // then, as with numbers and texts, which are assigned before the check.
    static bool Read(V& to, const Json& from, [[maybe_unused]] ReferenceTable& references) {
        if constexpr (std::is_same_v<V, bool>) {
            // Numbers are taken too, 0 as false and 1 as true. Only texts, lists and objects are
            // refused, so none passes as well.
            to = from.Bool(from.Integer() != 0);
            return !from.IsText() && !from.IsList() && !from.IsObject();
        } else if constexpr (std::is_arithmetic_v<V> || std::is_enum_v<V>) {
            if constexpr (std::is_floating_point_v<V>)
                to = static_cast<V>(from.Number());
            else
                to = static_cast<V>(from.Integer());
            return from.IsNumber();
        } else if constexpr (std::is_same_v<V, std::string>) {
            to = from.Text();
            return from.IsText();
        } else if constexpr (NumberTuple<V>) {
            return ReadNumbers(reinterpret_cast<float*>(&to), sizeof(V) / sizeof(float), from);
        } else if constexpr (std::is_same_v<V, Quaternion>) {
            // Content holds a turn as three angles in degrees. They begin at 0, so the quaternion
            // is made from defined numbers even when reading fails.
            Vector3 angles(0);
            const bool isRead = ReadNumbers(&angles.x, 3, from);
            to = Euler(angles);
            return isRead;
        } else if constexpr (std::is_same_v<V, Curve>) {
            return ReadCurve(to, from);
        } else if constexpr (std::is_same_v<V, LayerMask>) {
            return ReadLayers(to, from);
        } else if constexpr (ReadsItself<V>) {
            // Comes before the records: a type with both a form of its own and Fields is read and
            // written in its own form, while Copy still goes through its Fields.
            return to.Read(from);
        } else {
            static_assert(HasFields<V>, "give the record a static Fields(FieldList&)");
            // It complains about its own faults.
            if (from.IsObject())
                ReadFields(FieldsOf<V>(), &to, from, references);
            // So a record with one bad field still counts as read, and false is left for what is
            // no object at all.
            return from.IsObject();
        }
    }

    // Has to write the form that Read accepts for the same type, so a change to one branch needs
    // its match in the other.
    static Json Write(const V& from, [[maybe_unused]] ReferenceTable& references) {
        if constexpr (std::is_same_v<V, bool> || std::is_arithmetic_v<V> || std::is_same_v<V, std::string>) {
            return Json(from);
        } else if constexpr (std::is_enum_v<V>) {
            // Only the number is stored, so giving enumerators other numbers changes the meaning
            // of content already written.
            return Json(static_cast<std::int64_t>(from));
        } else if constexpr (NumberTuple<V>) {
            return WriteNumbers(reinterpret_cast<const float*>(&from), sizeof(V) / sizeof(float));
        } else if constexpr (std::is_same_v<V, Quaternion>) {
            const Vector3 angles = EulerAngles(from);
            return WriteNumbers(&angles.x, 3);
        } else if constexpr (std::is_same_v<V, Curve>) {
            return WriteCurve(from);
        } else if constexpr (std::is_same_v<V, LayerMask>) {
            return WriteLayers(from);
        } else if constexpr (ReadsItself<V>) {
            return from.Write();
        } else {
            Json object{Json::Members()};
            WriteFields(FieldsOf<V>(), &from, object, references);
            return object;
        }
    }

    // The order matters: bool and floating types are arithmetic too, and Colour and Rect are
    // number tuples, so the narrower cases come first. A Vector2 falls through to "a list of 2
    // numbers".
    static std::string What() {
        if constexpr (std::is_same_v<V, bool>)
            return "true or false";
        else if constexpr (std::is_floating_point_v<V>)
            return "a number";
        else if constexpr (std::is_arithmetic_v<V> || std::is_enum_v<V>)
            return "a whole number";
        else if constexpr (std::is_same_v<V, std::string>)
            return "a text";
        else if constexpr (std::is_same_v<V, Colour>)
            return "a colour, [red, green, blue, alpha] from 0 to 1";
        else if constexpr (std::is_same_v<V, Rect>)
            return "a rectangle, [x, y, width, height]";
        else if constexpr (NumberTuple<V>)
            return "a list of " + std::to_string(sizeof(V) / sizeof(float)) + " numbers";
        else if constexpr (std::is_same_v<V, Quaternion>)
            return "angles, [x, y, z] in degrees";
        else if constexpr (std::is_same_v<V, Curve>)
            return "a curve, [[time, value, slope before, slope after], ...]";
        else if constexpr (std::is_same_v<V, LayerMask>)
            return "a list of layers";
        else if constexpr (ReadsItself<V>)
            return V::What();
        else
            return DescribeRecord(FieldsOf<V>());
    }

    // Compiles only for records, which is enough: a member of a template is instantiated only
    // where it is used, and AssetVisitOf asks for it only if MayHoldAssets is true.
    static void VisitAssets(const V& record, const AssetVisitor& visit) {
        VisitFieldAssets(FieldsOf<V>(), &record, visit);
    }
};

template <class V>
struct Value<std::vector<V>> {
    static void Copy(std::vector<V>& to, const std::vector<V>& from) {
        to.resize(from.size());
        // One by one and not by assignment, so that references in the list are turned to their
        // twins as well.
        for (std::size_t i = 0; i < from.size(); ++i)
            Value<V>::Copy(to[i], from[i]);
    }
    static bool Read(std::vector<V>& to, const Json& from, ReferenceTable& references) {
        // Starts from fresh elements, so nothing of the old list shows through where an element
        // can't be read.
        to.assign(from.Size(), V());
        bool isRead = from.IsList();
        // A fault doesn't end the loop: [1, "a", 3] read into whole numbers gives false, yet the
        // first and third elements hold 1 and 3.
        for (std::size_t i = 0; i < to.size(); ++i)
            isRead &= Value<V>::Read(to[i], from[i], references);
        return isRead;
    }
    static Json Write(const std::vector<V>& from, ReferenceTable& references) {
        Json list{Json::List()};
        for (const V& item : from)
            list.Add(Value<V>::Write(item, references));
        return list;
    }
    // Nests with the type: a list of lists of floats becomes "a list, each a list, each a number".
    static std::string What() { return "a list, each " + Value<V>::What(); }
    static void VisitAssets(const std::vector<V>& list, const AssetVisitor& visit) {
        for (const V& item : list)
            Value<V>::VisitAssets(item, visit);
    }
};

// Its elements have no address.
template <>
struct Value<std::vector<bool>>;

// A reference into the copied tree is turned to the copy. In content a reference is the path of an object, of the
// object that carries the component, or the name of an asset.
template <class T>
struct Value<Ref<T>> {
    static void Copy(Ref<T>& to, const Ref<T>& from) {
        // Without a twin the target is not part of the copied tree, and the copy refers to the
        // same thing as the original. A T that doesn't derive from Mortal can't be reached by
        // static_cast, hence the dynamic one.
        Mortal* const twin = from.Twin();
        if (!twin)
            to = from;
        else if constexpr (std::is_base_of_v<Mortal, T>)
            to = static_cast<T*>(twin);
        else
            to = dynamic_cast<T*>(twin);
    }
    // Passed to the look-ups as a plain function, so that they can tell whether a candidate is a T
    // without knowing the type.
    static bool IsMeant(Mortal& candidate) { return dynamic_cast<T*>(&candidate) != nullptr; }

    static bool Read(Ref<T>& to, const Json& from, ReferenceTable& references) {
        // Cleared first, so a failed look-up leaves no old target behind. None in content is a
        // valid absent reference and gives true; a path that leads to no T gives false.
        to = nullptr;
        if (from.IsNone())
            return true;
        Mortal* found = nullptr;
        if constexpr (std::is_same_v<T, Object>)
            found = references.FindObject(from.Text());
        else if constexpr (std::is_base_of_v<Asset, T>)
            found = references.FindAsset(from.Text(), &IsMeant);
        else
            found = references.FindComponent(from.Text(), &IsMeant);
        to = dynamic_cast<T*>(found);
        return to != nullptr;
    }
    // An absent reference is written as none, which Read takes back as absent.
    static Json Write(const Ref<T>& from, ReferenceTable& references) {
        return from ? Json(references.PathOf(dynamic_cast<const Mortal&>(*from))) : Json();
    }
    static std::string What() {
        if constexpr (std::is_same_v<T, Object>)
            return "the path of an object";
        else if constexpr (std::is_base_of_v<Asset, T>)
            return "the address of an asset, " + NameOf(typeid(T));
        else
            return "the path of an object with a component, " + NameOf(typeid(T));
    }
    static void VisitAssets(const Ref<T>& reference, const AssetVisitor& visit) {
        if (const T* const asset = reference.Get())
            visit(*asset);
    }
};

// Which values may refer to assets: references to them, and lists and records that may hold such.
template <class V>
inline constexpr bool MayHoldAssets = HasFields<V>;
// A list goes by its elements: std::vector<std::vector<Ref<Asset>>> comes down to the reference
// and is true, std::vector<float> is false.
template <class V>
inline constexpr bool MayHoldAssets<std::vector<V>> = MayHoldAssets<V>;
// References to components give false, so a walk over assets doesn't follow them into a scene.
template <class T>
inline constexpr bool MayHoldAssets<Ref<T>> = std::is_base_of_v<Asset, T>;

// Null tells that values of this kind can't hold assets. Otherwise the function gives the untyped
// address its type back, so V has to be the very type of the field.
template <class V>
constexpr auto AssetVisitOf() -> decltype(ValueKind::visitAssets) {
    if constexpr (MayHoldAssets<V>)
        return [](const void* value, const AssetVisitor& visit) {
            Value<V>::VisitAssets(*static_cast<const V*>(value), visit);
        };
    else
        return nullptr;
}

}
