/*
 * Builds the OpenGL program of a shader for a set of keywords on first demand and keeps it until
 * its owner goes. Variant compiles both stages, links them and lists the uniforms; later calls
 * with the same keywords get the kept result. Building needs a current context.
 */
#include "engine/base/Log.h"
#include "engine/opengl/GlParts.h"

namespace engine {

namespace {

template <class GetSize, class GetText>
std::string InfoText(GLuint thing, GetSize getSize, GetText getText) {
    // The buffer has at least one zeroed byte, so a log of size 0 still gives an empty string.
    // Returning through c_str() drops the closing zero that OpenGL counts in the size.
    GLint size = 0;
    getSize(thing, GL_INFO_LOG_LENGTH, &size);
    std::string text(static_cast<std::size_t>(std::max(size, 1)), '\0');
    getText(thing, size, nullptr, text.data());
    return text.c_str();
}

GLuint Compile(GLenum kind, const std::string& text, const std::string& name) {
    const GLuint shader = glCreateShader(kind);
    const char* const lines = text.c_str();
    glShaderSource(shader, 1, &lines, nullptr);
    glCompileShader(shader);
    GLint isFine = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isFine);
    // A failure is only logged here. The link then fails as well, and Link returns 0.
    if (!isFine)
        LogError("Shader \"{0}\": {1}", name, InfoText(shader, glGetShaderiv, glGetShaderInfoLog));
    return shader;
}

GLuint Link(const Shader& shader, std::uint32_t keywords) {
    const GLuint vertex = Compile(GL_VERTEX_SHADER, shader.VertexText(keywords), shader.Name());
    const GLuint fragment = Compile(GL_FRAGMENT_SHADER, shader.FragmentText(keywords), shader.Name());
    GLuint program = glCreateProgram();
    glAttachShader(program, vertex);
    glAttachShader(program, fragment);
    glLinkProgram(program);
    // An attached shader is only marked for deletion; OpenGL frees it along with the program.
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    GLint isFine = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &isFine);
    if (isFine)
        return program;
    LogError("Shader \"{0}\": {1}", shader.Name(), InfoText(program, glGetProgramiv, glGetProgramInfoLog));
    glDeleteProgram(program);
    return 0;
}

std::vector<GlUniform> ListUniforms(GLuint program) {
    std::vector<GlUniform> uniforms;
    GLint count = 0;
    glGetProgramiv(program, GL_ACTIVE_UNIFORMS, &count);
    GLint unit = 0;
    for (GLint i = 0; i < count; ++i) {
        char text[128];
        GLsizei length = 0;
        GLint size = 0;
        GLenum type = 0;
        glGetActiveUniform(program, static_cast<GLuint>(i), sizeof(text), &length, &size, &type, text);
        // Of a list the name is that of its first value.
        std::string_view name(text, static_cast<std::size_t>(length));
        name = name.substr(0, name.find('['));
        if (name.ends_with("_Bias"))
            continue;
        GlUniform uniform{name, glGetUniformLocation(program, text), type, size};
        if (type == GL_SAMPLER_2D) {
            // Units count samplers alone: the third sampler gets unit 2, however many other
            // uniforms come between. glUniform1i acts on the program in use, so Variant calls
            // glUseProgram first.
            uniform.unit = unit++;
            uniform.biasLocation = glGetUniformLocation(program, (std::string(name) + "_Bias").c_str());
            glUniform1i(uniform.location, uniform.unit);
        }
        uniforms.push_back(uniform);
    }
    return uniforms;
}

}

GlProgram::~GlProgram() {
    if (!IsContextAlive())
        return;
    for (const auto& [keywords, variant] : m_variants)
        glDeleteProgram(variant.program);
}

GlVariant& GlProgram::Variant(const Shader& shader, std::uint32_t keywords) {
    const auto [place, isNew] = m_variants.try_emplace(keywords);
    GlVariant& variant = place->second;
    // A failed link is kept too, with program 0 and no uniforms, so it is not tried and logged
    // again at every draw.
    if (isNew) {
        variant.program = Link(shader, keywords);
        if (variant.program != 0) {
            glUseProgram(variant.program);
            variant.uniforms = ListUniforms(variant.program);
        }
    }
    return variant;
}

}
