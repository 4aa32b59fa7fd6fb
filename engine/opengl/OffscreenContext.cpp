#include <EGL/egl.h>
#include <EGL/eglext.h>

#include "engine/base/Log.h"
#include "engine/opengl/OpenGl.h"

namespace engine {

namespace {

// A context without any surface: Mesa gives one with a graphics card as well as without.
class OffscreenContext final : public GlContext {
public:
    // The display itself stays: all contexts of the program share it.
    ~OffscreenContext() override {
        if (m_context == EGL_NO_CONTEXT)
            return;
        eglMakeCurrent(m_display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
        eglDestroyContext(m_display, m_context);
    }
    void MakeCurrent() override { eglMakeCurrent(m_display, EGL_NO_SURFACE, EGL_NO_SURFACE, m_context); }

    // The step that failed; empty when all is well.
    std::string_view Open() {
        m_display = eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
        if (m_display == EGL_NO_DISPLAY || !eglInitialize(m_display, nullptr, nullptr))
            return "no display";
        eglBindAPI(EGL_OPENGL_ES_API);
        constexpr EGLint wanted[] = {EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_SURFACE_TYPE, 0, EGL_NONE};
        EGLConfig config = nullptr;
        EGLint count = 0;
        if (!eglChooseConfig(m_display, wanted, &config, 1, &count) || count == 0)
            return "no configuration";
        constexpr EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_CONTEXT_MINOR_VERSION, 0, EGL_NONE};
        m_context = eglCreateContext(m_display, config, EGL_NO_CONTEXT, version);
        return m_context == EGL_NO_CONTEXT ? "no context" : "";
    }

private:
    EGLDisplay m_display = EGL_NO_DISPLAY;
    EGLContext m_context = EGL_NO_CONTEXT;
};

}

std::unique_ptr<Backend> MakeOffscreenOpenGl() {
    auto context = std::make_unique<OffscreenContext>();
    if (const std::string_view failed = context->Open(); !failed.empty()) {
        LogWarning("OpenGL without a window: {0}", failed);
        return nullptr;
    }
    return MakeOpenGl(std::move(context));
}

}
