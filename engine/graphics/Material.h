#pragma once

#include "engine/graphics/Shader.h"

namespace engine {

// A shader with values of its own. Shared by whatever shows it.
class Material : public Asset {
public:
    Material() = default;
    explicit Material(Ref<Shader> shader) { SetShader(std::move(shader)); }

    // Absent when it was not found; then nothing is drawn.
    const Ref<Shader>& GetShader() const { return m_shader; }
    // The values stay; the queue becomes the shader's.
    void SetShader(Ref<Shader> shader);

    // Whether the shader reads it.
    bool Has(Property name) const { return m_shader && m_shader->Has(name); }
    template <class T>
    void Set(Property name, T&& value) {
        m_values.Set(name, std::forward<T>(value));
    }
    // The own value, else the shader's.
    template <class T>
    T Get(Property name, T fallback = {}) const {
        if (m_values.Find(name) || !m_shader)
            return m_values.Get<T>(name, std::move(fallback));
        return m_shader->Defaults().Get<T>(name, std::move(fallback));
    }
    const PropertyBlock& Values() const { return m_values; }

    // "_MainTex", "_MainTex_ST" and "_Color", which nearly every shader has.
    Ref<Texture> MainTexture() const;
    void SetMainTexture(Ref<Texture> texture);
    Vector2 TextureScale() const;
    void SetTextureScale(Vector2 scale);
    Vector2 TextureOffset() const;
    void SetTextureOffset(Vector2 offset);
    Colour MainColour() const;
    void SetMainColour(Colour colour);

    int GetQueue() const { return m_queue; }
    void SetQueue(int queue) { m_queue = queue; }

    void SetKeyword(Property keyword, bool isOn);
    bool HasKeyword(Property keyword) const;

    void Loaded() override;
    void VisitAssets(const AssetVisitor& visit) const override;
    static void Fields(FieldList& fields);
    std::unique_ptr<Asset> MakeCopy() const override { return std::make_unique<Material>(*this); }

private:
    Ref<Shader> m_shader;
    PropertyBlock m_values;
    std::vector<Property> m_keywords;
    int m_queue = Queue::Geometry;
    // As content has them, until it is loaded.
    std::string m_shaderName;
    int m_savedQueue = 0;
    std::vector<std::string> m_savedKeywords;
};

}
