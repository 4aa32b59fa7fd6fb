/*
 * Reads shaders from text, keeps them by name and writes the source of their variants. Text goes
 * through WithIncludes, then ShaderReader, which fills in the Shader from the lines of the head
 * and collects the two programs. The Library parses the embedded shaders when it is made; Publish
 * adds others to the same map, which Find searches. VariantText later puts the declarations that
 * follow from the head in front of a program, so the programs need not declare those themselves.
 */
#include "engine/graphics/Shader.h"

#include <span>

#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/base/Text.h"
#include "engine/graphics/EmbeddedShaders.h"

namespace engine {

namespace {

// Files of the same folder take the place of the lines that name them.
std::string WithIncludes(std::string_view text) {
    constexpr std::string_view Include = "#include ";
    std::string whole;
    // Included files are expanded in turn, so files must not include each other in a circle. A
    // line that names no known file stays in the text as it is.
    for (const std::string_view line : Split(text, '\n')) {
        const auto isMeant = [&](const EmbeddedText& file) {
            return file.fileName == Trim(line.substr(Include.size()));
        };
        const auto files = EmbeddedShaders();
        // The start is checked before the search, because isMeant cuts off the length of Include,
        // and substr throws on a line shorter than that.
        const auto file = line.starts_with(Include) ? std::ranges::find_if(files, isMeant) : files.end();
        if (file != files.end())
            whole += WithIncludes(file->text);
        else
            whole.append(line).append("\n");
    }
    return whole;
}

}

// Reads the lines above the two programs.
class ShaderReader {
public:
    explicit ShaderReader(Shader& shader) : m_shader(shader) {}

    // False, with the reason, when the text is wrong.
    bool Read(std::string_view text, std::string& error) {
        // Null while the head is read. After a marker it points at the program that takes the
        // lines, which are no longer read as settings.
        std::string* program = nullptr;
        const std::string whole = WithIncludes(text);
        for (const std::string_view line : Split(whole, '\n')) {
            if (Trim(line) == "vertex:") {
                program = &m_shader.m_vertex;
            } else if (Trim(line) == "fragment:") {
                program = &m_shader.m_fragment;
            } else if (program) {
                program->append(line).append("\n");
            } else if (!ReadLine(line)) {
                error = Format("what does \"{0}\" mean?", line);
                return false;
            }
        }
        if (m_shader.Name().empty() || m_shader.m_vertex.empty() || m_shader.m_fragment.empty()) {
            error = "a shader needs a name, a vertex and a fragment program";
            return false;
        }
        return true;
    }

private:
    // The words are views into the line, so what is to be kept must be copied into the shader
    // before the text goes. Runs of spaces give empty words, which are dropped here.
    static std::vector<std::string_view> Words(std::string_view line) {
        std::vector<std::string_view> words = Split(line, ' ');
        std::erase_if(words, [](std::string_view word) { return Trim(word).empty(); });
        return words;
    }

    // Leaves the setting alone and returns false for an unknown word, which makes the whole text
    // fail.
    template <class T>
    static bool Choose(T& to, std::string_view word, std::initializer_list<std::pair<std::string_view, T>> choices) {
        for (const auto& [name, value] : choices) {
            if (name == word) {
                to = value;
                return true;
            }
        }
        return false;
    }

    bool ReadLine(std::string_view line) {
        // Without a comment find gives npos, and substr then takes the whole line.
        const std::vector<std::string_view> words = Words(line.substr(0, line.find("//")));
        if (words.empty())
            return true;
        // Every setting needs a value. The code below relies on two words being there, as in
        // words.begin() + 2.
        if (words.size() < 2)
            return false;
        const std::string_view key = words[0], value = words[1];
        DrawState& state = m_shader.m_state;
        if (key == "name") {
            m_shader.SetName(std::string(value));
        } else if (key == "tag") {
            m_shader.m_tags[std::string(value)] = words.size() > 2 ? words[2] : "";
        } else if (key == "detail") {
            // What is not a number becomes 0 and is refused below, as 0 itself is. "detail 300
            // Plain" sets 300 and the simpler shader Plain.
            m_shader.m_detail = ParseInteger32(value).value_or(0);
            m_shader.m_simpler = words.size() > 2 ? words[2] : "";
            return m_shader.m_detail > 0;
        } else if (key == "keywords") {
            // The order here decides which bit switches which keyword. A second such line replaces
            // the first, whereas "instanced" lines add up.
            m_shader.m_keywords.assign(words.begin() + 1, words.end());
        } else if (key == "instanced") {
            m_shader.m_instanced.insert(m_shader.m_instanced.end(), words.begin() + 1, words.end());
        } else if (key == "queue") {
            return Choose(m_shader.m_queue, value,
                          {{"background", Queue::Background},
                           {"geometry", Queue::Geometry},
                           {"alphaTest", Queue::AlphaTest},
                           {"transparent", Queue::Transparent},
                           {"overlay", Queue::Overlay}});
        } else if (key == "blend") {
            return Choose(
                state.blend, value,
                {{"off", Blend::Off}, {"alpha", Blend::Alpha}, {"add", Blend::Add}, {"multiply", Blend::Multiply}});
        } else if (key == "cull") {
            return Choose(state.cull, value, {{"back", Cull::Back}, {"front", Cull::Front}, {"off", Cull::Off}});
        } else if (key == "depthTest") {
            return Choose(state.testsDepth, value, {{"on", true}, {"off", false}});
        } else if (key == "depthWrite") {
            return Choose(state.writesDepth, value, {{"on", true}, {"off", false}});
        } else {
            // Other keys are taken as the kind of a property; ReadProperty refuses those it
            // doesn't know.
            return ReadProperty(key, value, {words.begin() + 2, words.end()});
        }
        return true;
    }

    bool ReadProperty(std::string_view kind, std::string_view name, const std::vector<std::string_view>& values) {
        PropertyBlock& defaults = m_shader.m_defaults;
        float numbers[4] = {0, 0, 0, 0};
        // A texture's value is a word, so it is not parsed as a number. Parts left out stay 0:
        // "vector _Tint 1 0.5" gives 1, 0.5, 0, 0. A fifth number is an error.
        for (std::size_t i = 0; i < values.size() && kind != "texture"; ++i) {
            const std::optional<double> number = ParseNumber(values[i]);
            if (!number || i >= 4)
                return false;
            numbers[i] = static_cast<float>(*number);
        }
        // A matrix starts as the identity whatever numbers follow, and a texture is white unless
        // its word is "black".
        if (kind == "number")
            defaults.Set(name, numbers[0]);
        else if (kind == "vector")
            defaults.Set(name, Vector4(numbers[0], numbers[1], numbers[2], numbers[3]));
        else if (kind == "matrix")
            defaults.Set(name, Matrix4(1));
        else if (kind == "texture")
            defaults.Set(name, !values.empty() && values[0] == "black" ? Texture2D::Black() : Texture2D::White());
        else
            return false;
        return true;
    }

    Shader& m_shader;
};

namespace {

struct Library {
    // Owns the embedded shaders; the map below only refers to them, next to those that Publish
    // adds.
    std::vector<std::unique_ptr<Shader>> builtIn;
    std::map<std::string, Ref<Shader>, std::less<>> byName;

    Library() {
        // Used by the shaders' defaults, so it has to end later.
        Texture2D::White();
        for (const auto& [fileName, text] : EmbeddedShaders()) {
            if (!fileName.ends_with(".shader"))
                continue;
            std::string error;
            std::unique_ptr<Shader> shader = Shader::Parse(text, &error);
            if (!shader) {
                LogError("Shader {0}: {1}", fileName, error);
                // One faulty shader is logged and left out; the others still load.
                continue;
            }
            byName[shader->Name()] = shader.get();
            builtIn.push_back(std::move(shader));
        }
    }
};

std::string_view TypeWord(const PropertyValue& value) {
    // In the order of the variant's kinds. The three kinds of list have no word here, so this must
    // only be given one of the first four, which are what ReadProperty sets.
    constexpr std::string_view words[] = {"float", "vec4", "mat4", "sampler2D"};
    return words[value.index()];
}

// The vertex parts, in the order of their numbers, and what follows them for instanced drawings.
constexpr std::string_view VertexInputs = R"(
layout(location = 0) in vec3 Position;
layout(location = 1) in vec3 Normal;
layout(location = 2) in vec4 Tangent;
layout(location = 3) in vec4 Colour;
layout(location = 4) in vec4 Uv0;
layout(location = 5) in vec4 Uv1;
layout(location = 6) in vec4 Uv2;
layout(location = 7) in vec4 Uv3;
layout(location = 8) in mat4 ObjectToWorld;
)";
// A mat4 takes four locations, one a column, so ObjectToWorld fills 8 to 11.
constexpr int FirstInstancedInput = 12;

}

std::unique_ptr<Shader> Shader::Parse(std::string_view text, std::string* error) {
    auto shader = std::make_unique<Shader>(std::string(text));
    std::string reason;
    if (shader->Read(reason))
        return shader;
    if (error)
        *error = reason;
    return nullptr;
}

bool Shader::Read(std::string& error) {
    // The text is given up as it is read, so it doesn't take memory beside the programs cut from
    // it, and reading works once.
    return ShaderReader(*this).Read(std::exchange(m_text, {}), error);
}

void Shader::Loaded() {
    std::string error;
    // A shader that fails is not published, so an earlier one of that name stays in use.
    if (Read(error))
        Publish();
    else
        LogError("{0}: {1}", Describe(), error);
}

Ref<Shader> Shader::Find(std::string_view name) {
    const auto& byName = Service<Library>::Get().byName;
    const auto found = byName.find(name);
    // An entry can be there with an empty reference, which counts as not found.
    return found == byName.end() || !found->second ? Ref<Shader>() : found->second;
}

void Shader::Publish() {
    // Takes the place of an earlier shader of that name, embedded ones included. The name must be
    // set by now.
    Service<Library>::Get().byName[Name()] = *this;
}

std::string Shader::Tag(std::string_view name) const {
    const auto found = m_tags.find(name);
    return found == m_tags.end() ? std::string() : found->second;
}

std::string Shader::VariantText(const std::string& body, std::uint32_t keywords, bool isVertex) const {
    // GLSL wants #version before all else, so the keywords and declarations come after it.
    std::string text = "#version 300 es\nprecision highp float;\nprecision highp int;\nprecision highp sampler2D;\n";
    for (const Property keyword : m_keywords) {
        // Bits go with keywords from the lowest up: 2 defines only the second.
        if (keywords & 1)
            text += "#define " + keyword.Name() + "\n";
        keywords >>= 1;
    }
    // A property becomes a uniform by having a default, whose kind gives the type.
    for (const auto& [name, value] : m_defaults.Values())
        text += Format("uniform {0} {1};\n", TypeWord(value), name.Name());
    if (isVertex) {
        text += VertexInputs;
        // Each instanced value is one float with a location of its own: two names get 12 and 13.
        int location = FirstInstancedInput;
        for (const Property name : m_instanced)
            text += Format("layout(location = {0}) in float {1};\n", location++, name.Name());
    }
    return text + body;
}

}
