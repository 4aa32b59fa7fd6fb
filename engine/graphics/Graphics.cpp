/*
 * Holds the state that all drawing shares: the back end in use, global values and keywords, and
 * the screen with its frame. The setters for size and resolution only work out a new frame shape;
 * Screen::Frame compares it with the target at hand and makes another when they differ. Copy draws
 * a unit quad through the current back end, with a camera of its own.
 */
#include "engine/graphics/Graphics.h"

#include "engine/base/Log.h"
#include "engine/base/Service.h"
#include "engine/files/File.h"
#include "engine/graphics/RecordingBackend.h"

namespace engine {

namespace {

struct State {
    // Ends last: the targets below are its.
    std::unique_ptr<Backend> backend = std::make_unique<RecordingBackend>();
    PropertyBlock globals;
    std::vector<Property> keywords;
    Vector2 screenSize{1280, 720};
    float resolution = 1;
    TargetShape frameShape{1280, 720, 24};
    bool isScreenSeen = true;
    // An asset, so that its memory lasts until the end of the frame: who draws may change the screen's size.
    Ref<RenderTexture> frame;
};

State& Current() {
    return Service<State>::Get();
}

void FitFrame() {
    // Whole pixels, at least one each way: 1281 x 720 at resolution 0.5 gives 640 x 360.
    const Vector2 size = glm::max(glm::trunc(Current().screenSize * Current().resolution), Vector2(1));
    Current().frameShape.width = static_cast<int>(size.x);
    Current().frameShape.height = static_cast<int>(size.y);
}

void DropFrame() {
    if (Current().frame)
        Assets::Destroy(Current().frame);
}

bool Holds(const std::vector<Property>& list, Property name) {
    return std::ranges::find(list, name) != list.end();
}

// For Copy: the quad, and a camera that sees just that.
struct QuadParts {
    Mesh mesh;
    PropertyBlock camera;
    Material plain{Shader::Find("Engine/Copy")};

    QuadParts() {
        const Vector3 corners[] = {{0, 0, 0}, {0, 1, 0}, {1, 1, 0}, {1, 0, 0}};
        const Vector2 uvs[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
        const std::uint32_t indices[] = {0, 1, 2, 2, 3, 0};
        mesh.SetName("unit quad");
        mesh.SetPositions(corners);
        mesh.SetUvs(0, uvs);
        mesh.SetIndices(0, indices);
        // The view spans 0 to 1 both ways, just as the quad does, so the quad fills whatever
        // viewport is set.
        camera.Set("_ViewProjection", Orthographic(0, 1, 0, 1, -1, 1));
    }
};

}

void Graphics::Use(std::unique_ptr<Backend> backend) {
    // Goes first, as it belongs to the back end that is about to be replaced.
    DropFrame();
    Current().backend = backend ? std::move(backend) : std::make_unique<RecordingBackend>();
    Now().Begin();
}

Backend& Graphics::Now() {
    return *Current().backend;
}

PropertyBlock& Graphics::Globals() {
    return Current().globals;
}

void Graphics::SetKeyword(Property keyword, bool isOn) {
    auto& keywords = Current().keywords;
    // Taken out in either case, so that a keyword switched on twice is listed once.
    std::erase(keywords, keyword);
    if (isOn)
        keywords.push_back(keyword);
}

bool Graphics::HasKeyword(Property keyword) {
    return Holds(Current().keywords, keyword);
}

// The bit follows the keyword's place in the shader's own list: with the first switched on
// globally and the third by the material, the result is 1 + 4 = 5. The 32 bits set the limit for a
// shader's keywords.
std::uint32_t Graphics::KeywordsOf(const Shader& shader, const Material& material, std::optional<Property> more) {
    std::uint32_t bits = 0, bit = 1;
    for (const Property keyword : shader.Keywords()) {
        if (HasKeyword(keyword) || material.HasKeyword(keyword) || keyword == more)
            bits |= bit;
        bit <<= 1;
    }
    return bits;
}

const Mesh& Graphics::UnitQuad() {
    return Service<QuadParts>::Get().mesh;
}

void Graphics::Copy(const Texture& source, RenderTexture& target, const Material* material, std::optional<Rect> part) {
    QuadParts& quad = Service<QuadParts>::Get();
    const Material& used = material ? *material : quad.plain;
    if (!used.GetShader())
        return;
    PropertyBlock picture;
    picture.Set("_MainTex", Ref<Texture>(const_cast<Texture&>(source)));
    // The first block with a value wins. The source thus goes before a _MainTex of the material,
    // and the quad's camera before a _ViewProjection among the globals.
    const PropertyBlock* const values[] = {&picture, &used.Values(), &quad.camera, &Globals()};
    const Matrix4 place(1);
    const Rect whole{0, 0, static_cast<float>(target.Width()), static_cast<float>(target.Height())};
    // `part` is a rectangle in the target's pixels; the whole source is squeezed into it.
    Now().SetTarget(target, part.value_or(whole));
    Now().Draw({.mesh = quad.mesh,
                .shader = *used.GetShader(),
                .keywords = KeywordsOf(*used.GetShader(), used),
                .values = values,
                .places = {&place, 1}});
}

// The size that is drawn at, after the resolution: at 0.5 a screen of 1280 has a width of 640
// here, while FullSize still tells 1280.
int Screen::Width() {
    return Current().frameShape.width;
}

int Screen::Height() {
    return Current().frameShape.height;
}

Vector2 Screen::FullSize() {
    return Current().screenSize;
}

void Screen::SetSize(int width, int height) {
    Current().screenSize = {std::max(width, 1), std::max(height, 1)};
    FitFrame();
}

void Screen::SetResolution(float share) {
    Current().resolution = share;
    FitFrame();
}

int Screen::Samples() {
    return Current().frameShape.samples;
}

void Screen::SetSamples(int samples) {
    Current().frameShape.samples = std::clamp(samples, 1, 8);
}

bool Screen::IsSeen() {
    return Current().isScreenSeen;
}

void Screen::SetSeen(bool isSeen) {
    Current().isScreenSeen = isSeen;
}

// Ask for it anew rather than keep the reference: after a change of shape the earlier target is
// destroyed.
RenderTexture& Screen::Frame() {
    State& current = Current();
    if (!current.frame || current.frame->Shape() != current.frameShape) {
        DropFrame();
        current.frame = MakeAsset<RenderTexture>(current.frameShape);
        current.frame->SetName("screen");
    }
    return *current.frame;
}

bool Screen::SavePng(const std::string& path) {
    const std::optional<Picture> picture = Frame().ReadPixels();
    // Without a picture nothing is written, and a file already there stays as it is.
    return picture && ReplaceFile(path, EncodePng(*picture));
}

}
