/*
 * Keeps a material's main texture, its placement and its colour as ordinary named values, so these
 * methods and the generic Get and Set work on the same data.
 */
#include "engine/graphics/Material.h"

namespace engine {

namespace {

const Property MainTex = "_MainTex", MainTexPlace = "_MainTex_ST", MainColourName = "_Color";

}

void Material::SetShader(Ref<Shader> shader) {
    m_shader = std::move(shader);
    // Replaces a queue set by hand too, so SetQueue has to come after SetShader.
    m_queue = m_shader ? m_shader->DefaultQueue() : Queue::Geometry;
}

Ref<Texture> Material::MainTexture() const {
    return Get<Ref<Texture>>(MainTex);
}
void Material::SetMainTexture(Ref<Texture> texture) {
    Set(MainTex, std::move(texture));
}

Vector2 Material::TextureScale() const {
    const Vector4 place = Get(MainTexPlace, Vector4(1, 1, 0, 0));
    return {place.x, place.y};
}
void Material::SetTextureScale(Vector2 scale) {
    // Scale lies in x and y, offset in z and w of one value. The offset is read back first, or
    // setting the scale would lose it.
    Set(MainTexPlace, Vector4(scale, TextureOffset()));
}
Vector2 Material::TextureOffset() const {
    const Vector4 place = Get(MainTexPlace, Vector4(1, 1, 0, 0));
    return {place.z, place.w};
}
void Material::SetTextureOffset(Vector2 offset) {
    Set(MainTexPlace, Vector4(TextureScale(), offset));
}

Colour Material::MainColour() const {
    const Vector4 colour = Get(MainColourName, Vector4(1));
    return {colour.r, colour.g, colour.b, colour.a};
}
void Material::SetMainColour(Colour colour) {
    Set(MainColourName, Vector4(colour));
}

void Material::SetKeyword(Property keyword, bool isOn) {
    // Erasing first keeps a keyword from being listed twice.
    std::erase(m_keywords, keyword);
    if (isOn)
        m_keywords.push_back(keyword);
}
bool Material::HasKeyword(Property keyword) const {
    return std::ranges::find(m_keywords, keyword) != m_keywords.end();
}

}
