/*
 * Carries out draw calls with OpenGL and shows the finished picture in the window. SetTarget comes
 * first, since Clear and Draw do nothing without a bound target; Draw then sets state, uniforms,
 * mesh and places in that order. What was set last is remembered to spare calls, so code that
 * changes OpenGL behind these records has to reset them. Making another target or showing a frame
 * drops the bound one, and SetTarget has to follow.
 */
#include "engine/opengl/GlBackend.h"

#include <malloc.h>

#include "engine/base/Log.h"

namespace engine {

namespace {

// Inputs of the vertex programs that no mesh fills: the columns of the place, then the numbers of an instance.
constexpr GLuint FirstPlaceInput = 8, FirstInstancedInput = 12;

void Enable(GLenum ability, bool isOn) {
    isOn ? glEnable(ability) : glDisable(ability);
}

// On the way in count is the most that the caller can take, on the way out the number of values to
// use. With room for 8, a list of 3 gives 3 and a list of 20 gives 8; no value, or one of another
// type, gives 0 and null.
template <class T>
const T* ListOf(const PropertyValue* value, GLsizei& count) {
    const auto* const list = value ? std::get_if<std::vector<T>>(value) : nullptr;
    count = list ? std::min(count, static_cast<GLsizei>(list->size())) : 0;
    return list ? list->data() : nullptr;
}

}

std::unique_ptr<Backend> MakeOpenGl(std::unique_ptr<GlContext> context) {
    return std::make_unique<GlBackend>(std::move(context));
}

GlBackend::GlBackend(std::unique_ptr<GlContext> context) : m_context(std::move(context)) {
    // Without a graphics card each instance takes memory and gives it back. Let the program keep it: to fetch it from
    // the system anew costs more than all the drawing.
    constexpr int KeptBytes = 256 << 20;
    mallopt(M_TRIM_THRESHOLD, KeptBytes);
    m_context->MakeCurrent();
    m_deviceName = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    glGenBuffers(1, &m_instances);
    // glClear heeds the scissor but not the viewport. BindTarget gives both the same rectangle, so
    // a clear stays inside the viewport.
    glEnable(GL_SCISSOR_TEST);
    // By default rows begin at multiples of 4 bytes. At 1, a row of 9 bytes takes 9 and not 12.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    // What a mesh leaves out.
    glVertexAttrib4f(1, 0, 0, -1, 0);
    glVertexAttrib4f(2, 1, 0, 0, 1);
    glVertexAttrib4f(3, 1, 1, 1, 1);
}

GlBackend::~GlBackend() {
    // Names are deleted in whichever context is current, so it has to be this one.
    m_context->MakeCurrent();
    glDeleteBuffers(1, &m_instances);
    *m_life = false;
}

void GlBackend::Begin() {
    m_context->MakeCurrent();
}

// A target made for another context counts as none, because its names mean nothing here.
GlTarget* GlBackend::TargetOf(const RenderTexture& texture) const {
    GlTarget* const target = texture.Gpu().As<GlTarget>();
    return target && target->BelongsTo(m_life) ? target : nullptr;
}

bool GlBackend::Create(RenderTexture& texture) {
    if (TargetOf(texture))
        return true;
    // Making a target may bind other things, so the bound one no longer counts.
    m_target = nullptr;
    auto made = std::make_unique<GlTarget>(m_life);
    if (!made->Make(texture.Shape()))
        return false;
    texture.Gpu().Fill(std::move(made));
    return true;
}

bool GlBackend::Exists(const RenderTexture& texture) const {
    return TargetOf(texture) != nullptr;
}

void GlBackend::SetTarget(RenderTexture& target, Rect viewport) {
    // The exchange runs only after a failure, so just the first refusal is logged. BindTarget then
    // finds no target and clears m_target, which turns the following Clear and Draw calls into
    // nothing.
    if (!Create(target) && !std::exchange(m_hasRefused, true))
        LogError("{0} cannot draw into \"{1}\" of {2} x {3} pixels", m_deviceName, target.Name(), target.Width(),
                 target.Height());
    m_target = target;
    m_viewport = viewport;
    BindTarget();
}

void GlBackend::BindTarget() {
    GlTarget* const target = m_target ? TargetOf(*m_target) : nullptr;
    if (!target) {
        m_target = nullptr;
        return;
    }
    glBindFramebuffer(GL_FRAMEBUFFER, target->ForDrawing());
    const auto x = static_cast<GLint>(m_viewport.x), y = static_cast<GLint>(m_viewport.y);
    const auto width = static_cast<GLsizei>(m_viewport.width), height = static_cast<GLsizei>(m_viewport.height);
    glViewport(x, y, width, height);
    glScissor(x, y, width, height);
    // Textures may have changed since they were last bound.
    m_variant = nullptr;
}

void GlBackend::Clear(std::optional<Colour> colour, bool clearsDepth) {
    if (!m_target)
        return;
    GLbitfield parts = 0;
    if (colour) {
        glClearColor(colour->r, colour->g, colour->b, colour->a);
        parts |= GL_COLOR_BUFFER_BIT;
    }
    if (clearsDepth) {
        // glClear leaves depth alone while the depth mask is off, as a draw without depth writing
        // may have left it. The mask then no longer fits m_state, so that is forgotten and the
        // next draw sets everything.
        glDepthMask(GL_TRUE);
        m_state.reset();
        parts |= GL_DEPTH_BUFFER_BIT;
    }
    glClear(parts);
}

void GlBackend::UseState(const DrawState& state, bool isMirrored) {
    if (m_state != state) {
        m_state = state;
        Enable(GL_BLEND, state.blend != Blend::Off);
        // With Alpha, 0.5 drawn over 0.5 leaves an alpha of 0.5 + 0.5 * 0.5 = 0.75. Add and
        // Multiply keep the alpha that was there.
        if (state.blend == Blend::Alpha)
            // The alpha that stays says how much the picture itself covers.
            glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        else if (state.blend == Blend::Add)
            glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE);
        else if (state.blend == Blend::Multiply)
            glBlendFuncSeparate(GL_DST_COLOR, GL_ZERO, GL_ZERO, GL_ONE);
        Enable(GL_CULL_FACE, state.cull != Cull::Off);
        glCullFace(state.cull == Cull::Front ? GL_FRONT : GL_BACK);
        // OpenGL writes no depth while the test is off. To write without testing, the test stays
        // on and GL_ALWAYS lets everything pass.
        Enable(GL_DEPTH_TEST, state.testsDepth || state.writesDepth);
        glDepthFunc(state.testsDepth ? GL_LEQUAL : GL_ALWAYS);
        glDepthMask(state.writesDepth);
    }
    // Mirroring turns the corners of a triangle the other way round, so the front has to change
    // sides or culling would remove the wrong faces.
    if (m_isMirrored != isMirrored) {
        m_isMirrored = isMirrored;
        glFrontFace(isMirrored ? GL_CCW : GL_CW);
    }
}

void GlBackend::Draw(const DrawCall& call) {
    GlVariant& variant = PartIn<GlProgram>(call.shader.Gpu(), m_life).Variant(call.shader, call.keywords);
    if (!m_target || variant.program == 0)
        return;
    UseState(call.shader.State(), call.isMirrored);
    UseVariant(variant, call);
    GlMesh& mesh = PartIn<GlMesh>(call.mesh.Gpu(), m_life);
    // Binds the vertex array of the mesh. SetPlaces switches inputs on in whichever vertex array
    // is bound, so it has to come after.
    mesh.Bind(call.mesh);
    SetPlaces(call);
    mesh.Draw(call.subMesh, call.detail, static_cast<GLsizei>(call.places.size()));
    ResetPlaces(call);
}

void GlBackend::UseVariant(GlVariant& variant, const DrawCall& call) {
    // Uniforms stay with their program, but all programs share the texture units. So equal
    // versions are enough only if this variant was also the last one used.
    const bool isBound = std::exchange(m_variant, &variant) == &variant;
    const auto isSame = [](const PropertyBlock* block, std::uint64_t version) { return block->Version() == version; };
    if (isBound &&
        std::equal(call.values.begin(), call.values.end(), variant.versions.begin(), variant.versions.end(), isSame))
        return;
    variant.versions.clear();
    for (const PropertyBlock* const block : call.values)
        variant.versions.push_back(block->Version());
    // Binding a render texture may read it first, which binds its frame buffer.
    glUseProgram(variant.program);
    for (const GlUniform& uniform : variant.uniforms)
        SetValue(uniform, call.Find(uniform.name));
}

void GlBackend::SetValue(const GlUniform& uniform, const PropertyValue* value) {
    GLsizei count = uniform.count;
    switch (uniform.type) {
    case GL_FLOAT: {
        if (const float* const single = value ? std::get_if<float>(value) : nullptr)
            glUniform1f(uniform.location, *single);
        else if (const float* const list = ListOf<float>(value, count))
            glUniform1fv(uniform.location, count, list);
        else
            glUniform1f(uniform.location, 0);
        break;
    }
    case GL_FLOAT_VEC4: {
        constexpr Vector4 nothing(0);
        const Vector4* const single = value ? std::get_if<Vector4>(value) : nullptr;
        if (const Vector4* const list = ListOf<Vector4>(value, count); list && count > 0)
            glUniform4fv(uniform.location, count, &list->x);
        else
            glUniform4fv(uniform.location, 1, single ? &single->x : &nothing.x);
        break;
    }
    case GL_FLOAT_MAT4: {
        static const Matrix4 plain(1);
        const Matrix4* const single = value ? std::get_if<Matrix4>(value) : nullptr;
        if (const Matrix4* const list = ListOf<Matrix4>(value, count); list && count > 0)
            glUniformMatrix4fv(uniform.location, count, GL_FALSE, &(*list)[0].x);
        else
            glUniformMatrix4fv(uniform.location, 1, GL_FALSE, single ? &(*single)[0].x : &plain[0].x);
        break;
    }
    case GL_SAMPLER_2D: {
        const Ref<Texture>* const texture = value ? std::get_if<Ref<Texture>>(value) : nullptr;
        BindTexture(uniform, texture ? texture->Get() : nullptr);
        break;
    }
    default:
        break;
    }
}

void GlBackend::BindTexture(const GlUniform& uniform, Texture* texture) {
    glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(uniform.unit));
    auto* const drawn = dynamic_cast<RenderTexture*>(texture);
    GlTarget* const target = drawn ? TargetOf(*drawn) : nullptr;
    const auto* const depth = dynamic_cast<DepthTexture*>(texture);
    GlTarget* const withDepth = depth ? TargetOf(depth->Owner()) : nullptr;
    // What is being drawn to cannot be read, and what was never drawn to has nothing to show.
    if (target && drawn != m_target.Get()) {
        target->Bind(*drawn);
    } else if (withDepth) {
        withDepth->BindDepth(*depth);
    } else {
        auto* picture = dynamic_cast<Texture2D*>(texture);
        // A render texture that cannot be read now shows as black; no texture at all, or depth
        // without a target, as white.
        if (!picture)
            picture = (drawn ? Texture2D::Black() : Texture2D::White()).Get();
        PartIn<GlPicture>(picture->Gpu(), m_life).Bind(*picture);
    }
    // Set to 0 without a texture, or the bias of an earlier one would stay in the program.
    if (uniform.biasLocation >= 0)
        glUniform1f(uniform.biasLocation, texture ? texture->MipMapBias() : 0);
}

// A single place goes into constant inputs, which OpenGL uses where no array is switched on.
// Several places go through m_instances, one entry an instance.
void GlBackend::SetPlaces(const DrawCall& call) {
    if (call.places.size() == 1) {
        for (GLuint column = 0; column < 4; ++column)
            glVertexAttrib4fv(FirstPlaceInput + column, &call.places[0][static_cast<int>(column)].x);
        for (std::size_t i = 0; i < call.shader.Instanced().size(); ++i) {
            const auto* const value = call.Find(call.shader.Instanced()[i]);
            GLsizei count = 1;
            const float* const list = ListOf<float>(value, count);
            const float* const single = value ? std::get_if<float>(value) : nullptr;
            glVertexAttrib1f(FirstInstancedInput + static_cast<GLuint>(i), count ? *list : single ? *single : 0);
        }
        return;
    }
    // The matrices, then list after list.
    const std::size_t count = call.places.size(), placesSize = count * sizeof(Matrix4);
    // For 3 places and two instanced properties, with matrices of 64 bytes, the lists begin at 192
    // and 204 and the buffer ends at 216.
    const std::size_t listSize = count * sizeof(float);
    glBindBuffer(GL_ARRAY_BUFFER, m_instances);
    // Fresh storage each time, so that the driver need not wait for draws that still read the old
    // one.
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(placesSize + listSize * call.shader.Instanced().size()),
                 nullptr, GL_STREAM_DRAW);
    glBufferSubData(GL_ARRAY_BUFFER, 0, static_cast<GLsizeiptr>(placesSize), call.places.data());
    const auto attach = [](GLuint input, GLint parts, std::size_t step, std::size_t offset) {
        glEnableVertexAttribArray(input);
        glVertexAttribPointer(input, parts, GL_FLOAT, GL_FALSE, static_cast<GLsizei>(step),
                              reinterpret_cast<const void*>(offset));
        // Moves on once an instance instead of once a corner.
        glVertexAttribDivisor(input, 1);
    };
    for (GLuint column = 0; column < 4; ++column)
        attach(FirstPlaceInput + column, 4, sizeof(Matrix4), column * sizeof(Vector4));
    std::size_t offset = placesSize;
    // OpenGL ES 3 promises no more than 16 inputs, so a shader can count on four instanced
    // numbers, at 12 to 15.
    GLuint input = FirstInstancedInput;
    for (const Property name : call.shader.Instanced()) {
        auto given = static_cast<GLsizei>(count);
        const float* const list = ListOf<float>(call.Find(name), given);
        // Starts as zeros: with 3 places and a list of 2, the third instance gets 0.
        std::vector<float> values(count);
        std::copy_n(list, given, values.begin());
        glBufferSubData(GL_ARRAY_BUFFER, static_cast<GLintptr>(offset), static_cast<GLsizeiptr>(listSize),
                        values.data());
        attach(input++, 1, sizeof(float), offset);
        offset += listSize;
    }
}

void GlBackend::ResetPlaces(const DrawCall& call) {
    if (call.places.size() == 1)
        return;
    // The vertex array of the mesh remembers which inputs are on. Left on, they would make a later
    // draw with one place read the old buffer instead of the constants. Two instanced properties
    // give 14 here, so 8 to 13 are switched off.
    const auto end = FirstInstancedInput + static_cast<GLuint>(call.shader.Instanced().size());
    for (GLuint input = FirstPlaceInput; input < end; ++input)
        glDisableVertexAttribArray(input);
}

std::optional<Picture> GlBackend::ReadPixels(const RenderTexture& texture, Rect part) {
    GlTarget* const target = TargetOf(texture);
    if (!target)
        return std::nullopt;
    glBindFramebuffer(GL_FRAMEBUFFER, target->ForReading());
    const auto x = static_cast<GLint>(part.x), y = static_cast<GLint>(part.y);
    Picture picture(static_cast<int>(part.width), static_cast<int>(part.height));
    // Asks for the format that was really made. Float targets are read as floats, since OpenGL ES
    // does not give them as bytes, and brought to 8 bits afterwards.
    if (target->Format() == TargetFormat::Half) {
        std::vector<Colour> colours(picture.pixels.size());
        glReadPixels(x, y, picture.width, picture.height, GL_RGBA, GL_FLOAT, colours.data());
        std::ranges::transform(colours, picture.pixels.begin(), [](const Colour& colour) { return colour.To8(); });
    } else {
        glReadPixels(x, y, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
    }
    // Reading bound another frame buffer; this brings back the one for drawing.
    BindTarget();
    return picture;
}

void GlBackend::Show(RenderTexture& frame) {
    const auto [width, height] = m_context->WindowSize();
    GlTarget* const target = TargetOf(frame);
    if (width > 0 && height > 0 && target) {
        // Asked for before the two binds below, because it may bind frame buffers itself.
        const GLuint picture = target->ForReading();
        // The scissor still holds the last viewport and would cut the copy to the window.
        glDisable(GL_SCISSOR_TEST);
        glBindFramebuffer(GL_READ_FRAMEBUFFER, picture);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
        glBlitFramebuffer(0, 0, frame.Width(), frame.Height(), 0, 0, width, height, GL_COLOR_BUFFER_BIT,
                          width == frame.Width() && height == frame.Height() ? GL_NEAREST : GL_LINEAR);
        glEnable(GL_SCISSOR_TEST);
    }
    // Swaps even when nothing was copied, as with a window of no size.
    m_context->Swap();
    m_target = nullptr;
}

}
