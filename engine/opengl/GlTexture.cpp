/*
 * Keeps textures and render targets on OpenGL's side. GlPicture uploads the pixels of a Texture2D,
 * whole at first and then by changed rows. GlTarget is drawn into through ForDrawing, which marks
 * the result as stale; ForReading, Bind and BindDepth resolve a multisampled picture into the
 * plain textures before these are used. Whoever draws has to ask ForDrawing again after a read, or
 * the new picture is never resolved.
 */
#include "engine/opengl/GlParts.h"

namespace engine {

namespace {

struct Format {
    GLenum internal, format, type;
};

Format FormatOf(TargetFormat format) {
    switch (format) {
    case TargetFormat::Rgb565:
        return {GL_RGB565, GL_RGB, GL_UNSIGNED_SHORT_5_6_5};
    case TargetFormat::Half:
        return {GL_RGBA16F, GL_RGBA, GL_HALF_FLOAT};
    default:
        return {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE};
    }
}

// The standard leaves it open whether channels of 16 bits can be drawn into.
bool CanDrawHalf() {
    // Needs a current context, as glGetString returns null without one. Either extension is enough
    // to draw into GL_RGBA16F.
    const std::string_view all = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
    return all.find("GL_EXT_color_buffer_half_float") != all.npos || all.find("GL_EXT_color_buffer_float") != all.npos;
}

// Halves the longer side, rounding down, until it is 1: 256 by 64 has 9 levels, and 5 by 3 has 3,
// with longer sides of 5, 2 and 1.
int LevelCount(int width, int height) {
    int levels = 1;
    for (int side = std::max(width, height); side > 1; side /= 2)
        ++levels;
    return levels;
}

}

// Changes whichever texture is bound to GL_TEXTURE_2D, so callers bind theirs first. Mipmaps
// matter only to the filter for shrinking; OpenGL accepts no mipmap filter for enlarging.
void ApplySettings(const Texture& texture) {
    const bool isSmooth = texture.Filter() != TextureFilter::Point;
    GLint smaller = isSmooth ? GL_LINEAR : GL_NEAREST;
    if (texture.HasMipMaps() && texture.Filter() == TextureFilter::Trilinear)
        smaller = GL_LINEAR_MIPMAP_LINEAR;
    else if (texture.HasMipMaps())
        smaller = isSmooth ? GL_LINEAR_MIPMAP_NEAREST : GL_NEAREST_MIPMAP_NEAREST;
    constexpr GLint wraps[] = {GL_REPEAT, GL_CLAMP_TO_EDGE, GL_MIRRORED_REPEAT};
    // The wrap mode is used as an index, so the table has to keep the order of its enum.
    const GLint wrap = wraps[static_cast<std::size_t>(texture.Wrap())];
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, smaller);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, isSmooth ? GL_LINEAR : GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
}

GlPicture::GlPicture(Life context) : GlPart(std::move(context)) {
    glGenTextures(1, &m_texture);
}

GlPicture::~GlPicture() {
    if (IsContextAlive())
        glDeleteTextures(1, &m_texture);
}

void GlPicture::Bind(const Texture2D& texture) {
    glBindTexture(GL_TEXTURE_2D, m_texture);
    ApplySettings(texture);
    const Picture& pixels = texture.Pixels();
    const auto [from, to] = texture.TakeChangedRows();
    if (m_hasMemory && from == to)
        return;
    // glTexStorage2D fixes size and levels for good, so it runs once, and later uploads go into
    // the same memory. It refuses a side of 0, hence at least 1 by 1 even for an empty picture.
    if (!std::exchange(m_hasMemory, true)) {
        const int levels = texture.HasMipMaps() ? LevelCount(pixels.width, pixels.height) : 1;
        glTexStorage2D(GL_TEXTURE_2D, levels, GL_RGBA8, std::max(pixels.width, 1), std::max(pixels.height, 1));
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, pixels.width, pixels.height, GL_RGBA, GL_UNSIGNED_BYTE,
                        pixels.pixels.data());
    } else {
        // The end row is not included: rows 3 to 5 of a picture 64 wide begin at pixel 192, and 2
        // rows are sent.
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, from, pixels.width, to - from, GL_RGBA, GL_UNSIGNED_BYTE,
                        &pixels.pixels[static_cast<std::size_t>(from * pixels.width)]);
    }
    if (texture.HasMipMaps())
        glGenerateMipmap(GL_TEXTURE_2D);
}

GlTarget::~GlTarget() {
    if (!IsContextAlive())
        return;
    // Parts that Make did not need still have the name 0, which OpenGL skips when deleting.
    const GLuint textures[] = {m_texture, m_shownDepth};
    glDeleteTextures(2, textures);
    const GLuint frameBuffers[] = {m_frameBuffer, m_sampledFrameBuffer};
    const GLuint buffers[] = {m_depth, m_sampledColour};
    glDeleteFramebuffers(2, frameBuffers);
    glDeleteRenderbuffers(2, buffers);
}

bool GlTarget::Make(const TargetShape& shape) {
    GLint largest = 0, mostSamples = 0;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &largest);
    glGetIntegerv(GL_MAX_SAMPLES, &mostSamples);
    // Refused before anything is made. A failure at the end of Make instead leaves its parts to
    // the destructor.
    if (shape.width <= 0 || shape.height <= 0 || shape.width > largest || shape.height > largest)
        return false;
    // m_shape holds what was really made: samples cut to the driver's limit, and Rgba8 where Half
    // can't be drawn. The steps below take samples and format from it, not from the request.
    m_shape = shape;
    m_shape.samples = std::min(shape.samples, mostSamples);
    if (shape.format == TargetFormat::Half && !CanDrawHalf())
        m_shape.format = TargetFormat::Rgba8;
    const int levels = shape.mipMaps == MipMaps::All ? LevelCount(shape.width, shape.height) : 1;
    glGenTextures(1, &m_texture);
    glBindTexture(GL_TEXTURE_2D, m_texture);
    glTexStorage2D(GL_TEXTURE_2D, levels, FormatOf(m_shape.format).internal, shape.width, shape.height);

    glGenFramebuffers(1, &m_frameBuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, m_frameBuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, m_texture, 0);
    const GLenum depthFormat = shape.depthBits > 16 ? GL_DEPTH_COMPONENT24 : GL_DEPTH_COMPONENT16;
    // Depth that is to be sampled has to be a texture, and it belongs to the plain framebuffer, as
    // a multisampled one can't be read by a shader as GL_TEXTURE_2D.
    if (shape.depthBits > 0 && shape.showsDepth) {
        glGenTextures(1, &m_shownDepth);
        glBindTexture(GL_TEXTURE_2D, m_shownDepth);
        glTexStorage2D(GL_TEXTURE_2D, 1, depthFormat, shape.width, shape.height);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, m_shownDepth, 0);
    }
    if (m_shape.samples > 1) {
        glGenFramebuffers(1, &m_sampledFrameBuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, m_sampledFrameBuffer);
        glGenRenderbuffers(1, &m_sampledColour);
        glBindRenderbuffer(GL_RENDERBUFFER, m_sampledColour);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, m_shape.samples, FormatOf(m_shape.format).internal,
                                         shape.width, shape.height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, m_sampledColour);
    }
    // Goes to the framebuffer bound last: the multisampled one if there is one, else the plain
    // one. With 4 samples and shown depth there are two depth buffers, and both have the same
    // format because the blit in ForReading demands it. With one sample and shown depth the
    // texture alone is enough.
    if (shape.depthBits > 0 && (m_shape.samples > 1 || !shape.showsDepth)) {
        glGenRenderbuffers(1, &m_depth);
        glBindRenderbuffer(GL_RENDERBUFFER, m_depth);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, m_shape.samples > 1 ? m_shape.samples : 0, depthFormat,
                                         shape.width, shape.height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, m_depth);
    }
    return glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
}

GLuint GlTarget::ForDrawing() {
    // Marked in advance, on the understanding that the caller draws now. Without multisampling
    // there is nothing to resolve, so only the mipmaps can become stale.
    m_isStale = m_sampledFrameBuffer != 0;
    m_areMipMapsStale = m_shape.mipMaps == MipMaps::All;
    return m_sampledFrameBuffer ? m_sampledFrameBuffer : m_frameBuffer;
}

GLuint GlTarget::ForReading() {
    // Clearing the mark at once makes further reads free until the next ForDrawing.
    if (std::exchange(m_isStale, false)) {
        GLint drawnTo = 0;
        glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &drawnTo);
        // The scissor rectangle would also cut the blit, leaving old pixels outside it. The test
        // is on afterwards, whatever it was before.
        glDisable(GL_SCISSOR_TEST);
        glBindFramebuffer(GL_READ_FRAMEBUFFER, m_sampledFrameBuffer);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, m_frameBuffer);
        // Both rectangles are equal because OpenGL ES can't scale while resolving samples. Depth
        // is copied only if a texture shows it, and it allows no filter but GL_NEAREST.
        glBlitFramebuffer(0, 0, m_shape.width, m_shape.height, 0, 0, m_shape.width, m_shape.height,
                          GL_COLOR_BUFFER_BIT | (m_shownDepth ? GL_DEPTH_BUFFER_BIT : 0), GL_NEAREST);
        glEnable(GL_SCISSOR_TEST);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, static_cast<GLuint>(drawnTo));
    }
    return m_frameBuffer;
}

void GlTarget::Bind(const RenderTexture& texture) {
    // Has to come before glGenerateMipmap, which makes the smaller levels from the resolved level
    // 0.
    ForReading();
    glBindTexture(GL_TEXTURE_2D, m_texture);
    ApplySettings(texture);
    if (std::exchange(m_areMipMapsStale, false))
        glGenerateMipmap(GL_TEXTURE_2D);
}

void GlTarget::BindDepth(const DepthTexture& texture) {
    ForReading();
    glBindTexture(GL_TEXTURE_2D, m_shownDepth);
    ApplySettings(texture);
}

}
