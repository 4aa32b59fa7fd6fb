/*
 * Paints the form's pictures pixel by pixel from distances to their outlines, which gives soft
 * edges at any curve. Sheet lays the small ones out in one texture and returns the place of each;
 * Draw then cuts sprites from these places. Finish moves the picture out of the sheet, so
 * everything must be added before it. The landscape gets a texture of its own.
 */
#include "tests/support/form/FormShapes.h"

#include <cmath>

using namespace engine;

namespace Ombrin::Sample {

namespace {

constexpr int Side = 256;
// The repeated edges of two neighbours take one pixel each, and one stays clear between them.
constexpr int Gap = 3;

// A part of 1 gives the top colour, because rows count from the bottom up.
Colour Shade(Colour top, Colour bottom, float part) {
    return Lerp(bottom, top, part);
}

// How far a point is outside of a rounded rectangle around 0, 0; negative inside.
float RoundedBox(Vector2 point, Vector2 half, float radius) {
    // The box is shrunk by the radius, measured, and grown again by the last subtraction. For half
    // sides of 23.5 and radius 14 the centre has way -9.5, so the result is -9.5 - 14 = -23.5.
    const Vector2 way = glm::abs(point) - half + Vector2(radius);
    return Length(glm::max(way, Vector2(0))) + std::min(std::max(way.x, way.y), 0.0f) - radius;
}

float DistanceToLine(Vector2 point, Vector2 from, Vector2 to) {
    const Vector2 way = to - from;
    // Clamping keeps the nearest point between the two ends, which rounds the ends of a stroke.
    // The ends must differ, or this divides by zero.
    const float part = Clamp01(glm::dot(point - from, way) / glm::dot(way, way));
    return Distance(point, from + way * part);
}

// How much of a pixel a shape covers whose edge is so far away.
float Cover(float distance) {
    // An edge through the middle of the pixel gives 0.5; half a pixel further in gives 1, half a
    // pixel further out 0.
    return Clamp01(0.5f - distance);
}

struct Look {
    Colour top, bottom, edge;
    float radius, edgeWidth;
};

// Puts one picture after the other into a texture.
class Sheet {
public:
    template <class Paint>
    Rect Add(int width, int height, Paint paint) {
        // Pictures go from left to right until one does not fit. The first eight leave m_x at 249,
        // so the arrow would need 249 + 24 + 3 = 276 and starts a new row at 3, 54, below the
        // panel of height 48. The rows must fit into the height too; the last one ends at 118.
        if (m_x + width + Gap > Side) {
            m_x = Gap;
            m_y += std::exchange(m_rowHeight, 0) + Gap;
        }
        const Rect place{static_cast<float>(m_x), static_cast<float>(m_y), static_cast<float>(width),
                         static_cast<float>(height)};
        // One pixel more on each side repeats the edge, so that neighbours do not shine through when it is stretched.
        for (int y = -1; y <= height; ++y) {
            for (int x = -1; x <= width; ++x) {
                const Vector2 point(std::clamp(x, 0, width - 1) + 0.5f, std::clamp(y, 0, height - 1) + 0.5f);
                m_picture.At(m_x + x, m_y + y) = paint(point).To8();
            }
        }
        m_x += width + Gap;
        m_rowHeight = std::max(m_rowHeight, height);
        return place;
    }

    Rect AddBox(int width, int height, const Look& look) {
        const Vector2 half = Vector2(width, height) / 2.0f;
        return Add(width, height, [&](Vector2 point) {
            // The outline lies half a pixel inside the picture, so the outermost pixels of a
            // straight side have distance 0 and are half covered.
            const float outer = RoundedBox(point - half, half - Vector2(0.5f), look.radius);
            const Colour inside = Shade(look.top, look.bottom, point.y / static_cast<float>(height));
            // The edge colour gives way to the inside further in: at width 1.6 it is pure down to
            // a depth of 1.1 and gone at 2.1.
            Colour colour = Lerp(look.edge, inside, Cover(outer + look.edgeWidth));
            colour.a *= Cover(outer);
            return colour;
        });
    }

    Ref<Texture> Finish() { return MakeAsset<Texture2D>(std::move(m_picture)); }

private:
    Picture m_picture{Side, Side, {255, 255, 255, 0}};
    int m_x = Gap, m_y = Gap, m_rowHeight = 0;
};

Ref<Texture> DrawLandscape(int width, int height) {
    constexpr Colour sky{0.27f, 0.36f, 0.6f, 1}, dawn{0.98f, 0.72f, 0.5f, 1}, far{0.42f, 0.45f, 0.66f, 1},
        near{0.12f, 0.16f, 0.28f, 1};
    Picture picture(width, height);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            // Both coordinates are divided by the height, so the sun stays round; at 312 by 128, x
            // runs to about 2.4.
            const Vector2 point(static_cast<float>(x) / static_cast<float>(height),
                                (y + 0.5f) / static_cast<float>(height));
            Colour colour = Lerp(dawn, sky, Clamp01(point.y * 1.3f - 0.3f));
            // A disc of radius 0.12 with a glow that ends 0.2 further out. Squaring makes the glow
            // fall off quickly at first and fade gently.
            const float sun = Distance(point, {1.75f, 0.62f}) - 0.12f;
            colour = Lerp(colour, {1, 0.95f, 0.82f, 1}, Clamp01(1 - sun * 5) * Clamp01(1 - sun * 5));
            for (int ridge = 0; ridge < 3; ++ridge) {
                const float step = static_cast<float>(ridge);
                // Each ridge lies 0.15 lower than the one before, is darker and is painted over
                // it, so the nearest comes last. The distance to the crest is multiplied by the
                // height because Cover expects pixels.
                const float crest = 0.52f - step * 0.15f + 0.1f * std::sin(point.x * (2.6f + step * 1.7f) + step * 2) +
                                    0.035f * std::sin(point.x * (11 + step * 5) + step);
                colour = Lerp(colour, Lerp(far, near, step / 2), Cover((point.y - crest) * static_cast<float>(height)));
            }
            picture.At(x, y) = colour.To8();
        }
    }
    return MakeAsset<Texture2D>(std::move(picture));
}

}

FormShapes FormShapes::Draw() {
    constexpr Colour gold{0.86f, 0.71f, 0.42f, 1}, white{1, 1, 1, 1};
    Sheet sheet;
    const Rect panel = sheet.AddBox(48, 48, {{0.13f, 0.17f, 0.26f, 0.9f}, {0.07f, 0.09f, 0.15f, 0.9f}, gold, 14, 1.6f});
    const Rect menu = sheet.AddBox(32, 32, {{0.13f, 0.17f, 0.26f, 1}, {0.09f, 0.12f, 0.2f, 1}, gold, 7, 1.4f});
    const Rect button =
        sheet.AddBox(32, 36, {{0.36f, 0.52f, 0.82f, 1}, {0.18f, 0.29f, 0.55f, 1}, {0.62f, 0.76f, 1, 1}, 8, 1.2f});
    const Rect field = sheet.AddBox(
        32, 32, {{0.03f, 0.04f, 0.08f, 0.9f}, {0.06f, 0.08f, 0.13f, 0.9f}, {0.31f, 0.38f, 0.52f, 1}, 7, 1.2f});
    const Rect row = sheet.AddBox(16, 16, {white, white, white, 4, 0});
    const Rect pill = sheet.AddBox(12, 12, {white, white, white, 5.5f, 0});
    const Rect knob = sheet.AddBox(26, 26, {white, {0.8f, 0.84f, 0.92f, 1}, {0.25f, 0.32f, 0.48f, 1}, 12.5f, 1.6f});
    const auto line = [&](Vector2 a, Vector2 b, Vector2 c, float width) {
        return sheet.Add(24, 24, [=](Vector2 point) {
            const float distance = std::min(DistanceToLine(point, a, b), DistanceToLine(point, b, c));
            return Colour{1, 1, 1, Cover(distance - width)};
        });
    };
    const Rect check = line({5, 12}, {10, 6.5f}, {19, 18}, 1.7f);
    const Rect arrow = line({6, 15}, {12, 9}, {18, 15}, 1.5f);
    const Rect gem = sheet.Add(64, 64, [](Vector2 point) {
        const Vector2 way = glm::abs(point - Vector2(32));
        // The sum of both distances makes a diamond with its corners 30 from the centre. The light
        // swings twice on the way round, between 0.15 and 0.95.
        const float edge = (way.x + way.y) - 30;
        const float light = 0.55f + 0.4f * std::sin(std::atan2(point.y - 32, point.x - 32) * 2 + 0.7f);
        return Colour{0.25f + light * 0.3f, 0.55f + light * 0.35f, 0.95f, Cover(edge)};
    });
    const Rect weave = sheet.Add(16, 16, [](Vector2 point) {
        // Both terms repeat after 16 pixels along x and y, so tiles join without a seam. Adding 16
        // keeps the second fmod from going negative. The alpha stays between 0.25 and 0.97.
        const float wave =
            std::abs(std::fmod(point.x + point.y, 16.0f) - 8) + std::abs(std::fmod(point.x - point.y + 16, 16.0f) - 8);
        return Colour{1, 1, 1, 0.25f + 0.045f * wave};
    });

    const Ref<Texture> texture = sheet.Finish();
    const auto cut = [&](const Rect& place, float border) {
        return MakeAsset<Sprite>(texture, place, Vector4(border));
    };
    // The order must be that of the fields in FormShapes. Each border other than 0 is wider than
    // the corner radius, as 18 is for 14, so stretching leaves the round corners alone.
    return {cut(panel, 18), cut(menu, 10), cut(button, 11), cut(field, 10), cut(row, 5),   cut(pill, 5.9f),
            cut(knob, 0),   cut(check, 0), cut(arrow, 0),   cut(gem, 0),    cut(weave, 0), DrawLandscape(312, 128)};
}

}
