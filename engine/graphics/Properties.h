#pragma once

#include "engine/base/Colour.h"
#include "engine/life/Ref.h"

namespace engine {

class Texture;

// The name of a value that shaders read, "_Color". Comparing two is comparing numbers; what is set every frame keeps
// its name in a static.
class Property {
public:
    Property(std::string_view name);
    Property(const char* name) : Property(std::string_view(name)) {}
    Property(const std::string& name) : Property(std::string_view(name)) {}

    const std::string& Name() const;
    friend auto operator<=>(Property, Property) = default;

private:
    int m_number;
};

// Vectors serve for colours and for whatever else has up to four parts. The lists hold one value an instance.
using PropertyValue =
    std::variant<float, Vector4, Matrix4, Ref<Texture>, std::vector<float>, std::vector<Vector4>, std::vector<Matrix4>>;

// Values for shaders by name: what a material sets, what one renderer overrides, what holds for all.
class PropertyBlock {
public:
    void Set(Property name, float value) { Put(name, value); }
    void Set(Property name, Vector4 value) { Put(name, value); }
    void Set(Property name, const Matrix4& value) { Put(name, value); }
    void Set(Property name, Ref<Texture> value) { Put(name, std::move(value)); }
    void Set(Property name, std::vector<float> values) { Put(name, std::move(values)); }
    void Set(Property name, std::vector<Vector4> values) { Put(name, std::move(values)); }
    void Set(Property name, std::vector<Matrix4> values) { Put(name, std::move(values)); }
    void Put(Property name, PropertyValue value);
    void Clear();

    const PropertyValue* Find(Property name) const;
    // The fallback when there is none, or one of another kind.
    template <class T>
    T Get(Property name, T fallback = {}) const {
        const PropertyValue* const value = Find(name);
        const T* const found = value ? std::get_if<T>(value) : nullptr;
        return found ? *found : fallback;
    }
    bool IsEmpty() const { return m_values.empty(); }
    const std::vector<std::pair<Property, PropertyValue>>& Values() const { return m_values; }

    // Two blocks of the same version hold the same values.
    std::uint64_t Version() const { return m_version; }

private:
    void Touch();

    std::vector<std::pair<Property, PropertyValue>> m_values;
    std::uint64_t m_version = 0;
};

}
