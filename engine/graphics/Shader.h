#pragma once

#include "engine/graphics/Properties.h"
#include "engine/graphics/Texture.h"

namespace engine {

enum class Blend { Off, Alpha, Add, Multiply };
enum class Cull { Back, Front, Off };

// How pixels of a shader meet those that are there.
struct DrawState {
    Blend blend = Blend::Off;
    Cull cull = Cull::Back;
    bool testsDepth = true;
    bool writesDepth = true;

    friend bool operator==(const DrawState&, const DrawState&) = default;
};

// Materials are drawn from low to high. Up to LastOpaque from the front, so that hidden pixels cost little; above it
// from the back, so that one sees through.
struct Queue {
    static constexpr int Background = 1000, Geometry = 2000, AlphaTest = 2450, LastOpaque = 2500, Transparent = 3000,
                         Overlay = 4000;
};

// A program for the graphics card with the values it reads. Written as a text file: see shaders/README.md.
class Shader : public Asset {
public:
    // Read when it is loaded.
    explicit Shader(std::string text) : m_text(std::move(text)) {}

    // Among those that came with the program and those that packages brought; absent when there is none.
    static Ref<Shader> Find(std::string_view name);
    // None, with the reason, when the text is no shader. The graphics card's own verdict comes with the first drawing.
    static std::unique_ptr<Shader> Parse(std::string_view text, std::string* error = nullptr);
    // From now on Find gives this one for its name, as long as it lives.
    void Publish();
    void Loaded() override;

    bool Has(Property name) const { return m_defaults.Find(name) != nullptr; }
    const PropertyBlock& Defaults() const { return m_defaults; }
    // One value an instance, given as a list beside the places of an instanced drawing.
    const std::vector<Property>& Instanced() const { return m_instanced; }
    // Switches that compile another variant.
    const std::vector<Property>& Keywords() const { return m_keywords; }
    int DefaultQueue() const { return m_queue; }
    const DrawState& State() const { return m_state; }
    // How good a machine it is for, and the name of the shader for lesser ones.
    int Detail() const { return m_detail; }
    const std::string& Simpler() const { return m_simpler; }
    // Empty when the shader has no such tag.
    std::string Tag(std::string_view name) const;

    // For back ends: the text of one variant, with a bit set for each keyword that is on.
    std::string VertexText(std::uint32_t keywords) const { return VariantText(m_vertex, keywords, true); }
    std::string FragmentText(std::uint32_t keywords) const { return VariantText(m_fragment, keywords, false); }
    GpuSlot& Gpu() const { return m_gpu; }

private:
    friend class ShaderReader;
    bool Read(std::string& error);
    std::string VariantText(const std::string& body, std::uint32_t keywords, bool isVertex) const;

    std::string m_text;
    PropertyBlock m_defaults;
    std::vector<Property> m_instanced;
    std::vector<Property> m_keywords;
    std::map<std::string, std::string, std::less<>> m_tags;
    int m_queue = Queue::Geometry;
    int m_detail = 0;
    std::string m_simpler;
    DrawState m_state;
    std::string m_vertex, m_fragment;
    mutable GpuSlot m_gpu;
};

}
