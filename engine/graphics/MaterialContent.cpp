// What a material saves: the name of its shader, and values of several kinds.
#include "engine/base/Log.h"
#include "engine/graphics/Material.h"
#include "engine/object/Fields.h"

namespace engine {

// Carries a material's values to and from JSON. The kind of the JSON value decides the kind that
// is stored: number, vector or texture.
template <>
struct detail::Value<PropertyBlock> {
    static void Copy(PropertyBlock& to, const PropertyBlock& from) { to = from; }

    static bool Read(PropertyBlock& to, const Json& from, ReferenceTable& references) {
        for (const auto& [name, value] : from.Fields()) {
            // What a short list leaves out keeps these numbers: [1, 0.9, 0.8] becomes (1, 0.9,
            // 0.8, 1), which is opaque as a colour.
            Vector4 numbers(0, 0, 0, 1);
            bool isRead = true;
            if (value.IsNumber()) {
                to.Set(name, static_cast<float>(value.Number()));
            } else if (value.IsList() && value.Size() <= 4) {
                isRead = ReadNumbers(&numbers.x, value.Size(), value);
                to.Set(name, numbers);
            } else {
                Ref<Texture> texture;
                isRead = value.IsText() && Value<Ref<Texture>>::Read(texture, value, references);
                to.Set(name, texture);
            }
            if (!isRead)
                references.Complain(value,
                                    Format("the value \"{0}\" cannot be {1}; it holds a number, up to 4 numbers, "
                                           "or the address of a texture",
                                           name, value.Dump().substr(0, 80)));
        }
        // A bad entry is complained about above and the loop goes on; reading as a whole fails
        // when this is not an object.
        return from.IsObject();
    }

    static Json Write(const PropertyBlock& from, ReferenceTable& references) {
        Json object{Json::Members()};
        for (const auto& [name, value] : from.Values()) {
            // A vector is written with all four numbers, even if content gave fewer. A value of
            // another kind than these three is left out.
            if (const auto* const number = std::get_if<float>(&value))
                object.Set(name.Name(), *number);
            else if (const auto* const numbers = std::get_if<Vector4>(&value))
                object.Set(name.Name(), WriteNumbers(&numbers->x, 4));
            else if (const auto* const texture = std::get_if<Ref<Texture>>(&value))
                object.Set(name.Name(), Value<Ref<Texture>>::Write(*texture, references));
        }
        return object;
    }

    static std::string What() { return "values by name: a number, up to 4 numbers, or the address of a texture"; }

    static void VisitAssets(const PropertyBlock& block, const AssetVisitor& visit) {
        for (const auto& [name, value] : block.Values()) {
            if (const auto* const texture = std::get_if<Ref<Texture>>(&value); texture && *texture)
                visit(**texture);
        }
    }
};

void Material::Fields(FieldList& fields) {
    // Shader, queue and keywords go to members of their own, which Loaded then turns into the live
    // ones. The values are read straight into place.
    fields.Add("shader", &Material::m_shaderName);
    fields.Add("queue", &Material::m_savedQueue);
    fields.Add("keywords", &Material::m_savedKeywords);
    fields.Add("values", &Material::m_values);
}

void Material::Loaded() {
    // SetShader sets the queue to the shader's default, so the saved queue has to follow it. A
    // saved 2000 wins over that default; 0, which stands when content names no queue, leaves it.
    SetShader(Shader::Find(m_shaderName));
    if (!m_shader)
        LogWarning("{0}: there is no shader \"{1}\"", Describe(), m_shaderName);
    if (m_savedQueue > 0)
        m_queue = m_savedQueue;
    m_keywords.assign(m_savedKeywords.begin(), m_savedKeywords.end());
}

void Material::VisitAssets(const AssetVisitor& visit) const {
    // The shader is saved by name rather than as a reference, so it is reported here beside the
    // textures among the values.
    if (m_shader)
        visit(*m_shader);
    detail::Value<PropertyBlock>::VisitAssets(m_values, visit);
}

}
