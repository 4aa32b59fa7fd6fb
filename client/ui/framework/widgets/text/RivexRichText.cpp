/*
 * Finds the links and small pictures of a rich text after each layout and turns clicks into link
 * events. FillMesh lets the base class fill the mesh first, then reads the tags and characters of
 * the generator for both, so that the boxes match that layout. OnPointerClick tests these boxes
 * and hands a click that hits none to the background image. Marking the vertices dirty also fits
 * the object to its text when the adaptive size is on.
 */
#include "client/ui/framework/widgets/text/RivexRichText.h"

#include "engine/ui/Raycaster.h"

namespace Ombrin {

using engine::Rect;
using engine::Ref;
using engine::TextCharacter;
using engine::TextGenerator;
using engine::TextLine;
using engine::TextTag;
using engine::Vector2;

namespace {

// What a label covers: the full height of its lines, so that a finger finds it.
std::vector<Rect> BoxesOf(const TextGenerator& text, int first, int end) {
    std::vector<Rect> boxes;
    int line = -1;
    for (int i = first; i < end; ++i) {
        const TextCharacter& character = text.Characters()[static_cast<std::size_t>(i)];
        if (character.quad < 0)
            continue;
        // exchange stores the new line and returns the old one, so a box opens at the first drawn
        // character of each line. The -1 above matches no line, so boxes.back() below has a box to
        // widen.
        if (std::exchange(line, character.line) != character.line) {
            const TextLine& row = text.Lines()[static_cast<std::size_t>(line)];
            boxes.push_back({character.x, row.top - row.height, 0, row.height});
        }
        // From the left edge of the box to the right edge of this character: a box from 10 and a
        // character at 30 with an advance of 8 give 28.
        boxes.back().width = character.x + character.advance - boxes.back().x;
    }
    return boxes;
}

}

void RivexRichText::Fields(engine::FieldList& fields) {
    Text::Fields(fields);
    fields.Add("m_spriteGraphic", &RivexRichText::m_spriteGraphic);
    fields.Add("m_BgImage", &RivexRichText::m_BgImage);
    fields.Add("m_Adaptive", &RivexRichText::m_Adaptive);
    fields.Add("m_AdaptiveWidth", &RivexRichText::m_AdaptiveWidth);
}

void RivexRichText::Started() {
    SetRich(true);
    if (!m_spriteGraphic)
        m_spriteGraphic = GetObject().GetComponentInChildren<SpriteGraphic>();
    // An adaptive size that came with the fields takes effect through this call, without
    // SetAdaptive.
    MarkVerticesDirty();
}

void RivexRichText::SetAdaptive(bool isAdaptive, float largestWidth) {
    m_Adaptive = isAdaptive;
    m_AdaptiveWidth = largestWidth;
    MarkVerticesDirty();
}

void RivexRichText::MarkVerticesDirty() {
    Text::MarkVerticesDirty();
    AdaptiveShow();
}

void RivexRichText::AdaptiveShow() {
    if (!m_Adaptive || m_AdaptiveWidth <= 0)
        return;
    engine::RectTransform& rect = GetRectTransform();
    // The height is that of the new width. While the text is seen each change of the size comes here again.
    const float width = std::min(PreferredWidth(), m_AdaptiveWidth);
    // Only a width that differs is set, so the call that a change brings back here finds nothing
    // left to do and the recursion ends.
    if (rect.SizeDelta().x != width)
        rect.SetSizeDelta({width, rect.SizeDelta().y});
    if (const float height = PreferredHeight(); rect.SizeDelta().y != height)
        rect.SetSizeDelta({width, height});
}

void RivexRichText::FillMesh(engine::VertexList& mesh) {
    Text::FillMesh(mesh);
    PlaceHrefs();
    DrawSprites();
}

void RivexRichText::PlaceHrefs() {
    m_hrefInfos.clear();
    const TextGenerator& text = Generator();
    std::vector<const TextTag*> open;
    for (const TextTag& tag : text.Tags()) {
        if (tag.kind != engine::TagKind::Link)
            continue;
        if (!tag.isEnd) {
            open.push_back(&tag);
            continue;
        }
        // An end closes the link that opened last. Of nested links the inner one is therefore
        // stored first, and wins the click in OnPointerClick.
        const TextTag& start = *open.back();
        open.pop_back();
        m_hrefInfos.push_back({std::string(start.NameIn(GetText())),
                               BoxesOf(text, text.CharacterAt(start.end), text.CharacterAt(tag.begin))});
    }
}

void RivexRichText::DrawSprites() {
    if (!m_spriteGraphic || !m_spriteGraphic->m_spriteAsset)
        return;
    const TextGenerator& text = Generator();
    engine::VertexList mesh;
    for (const TextTag& tag : text.Tags()) {
        if (tag.kind != engine::TagKind::Quad)
            continue;
        // The last character of the mark stands for the picture.
        const TextCharacter& place = text.Characters()[static_cast<std::size_t>(text.CharacterAt(tag.end - 1))];
        const Ref<engine::Sprite> sprite = m_spriteGraphic->m_spriteAsset->GetSprite(tag.NameIn(GetText()));
        if (sprite && place.quad >= 0)
            mesh.AddQuad(text.Quads()[static_cast<std::size_t>(place.quad)].place, sprite->OuterUv(),
                         m_spriteGraphic->GetColour().To8());
    }
    // Set even when it is empty, so that the pictures of a former text vanish.
    m_spriteGraphic->SetMesh(std::move(mesh));
    m_spriteGraphic->UpdateMaterial();
}

void RivexRichText::OnPointerClick(engine::PointerEvent& event) {
    // Who scrolls by the text lets go somewhere.
    if (event.isDragging)
        return;
    const auto point = engine::ScreenToLocal(GetRectTransform(), event.position, event.PressCamera().Get());
    for (const HrefInfo& href : m_hrefInfos) {
        if (point && std::ranges::any_of(href.boxes, [&](const Rect& box) { return box.Contains(*point); })) {
            // Whoever hears of it may change the text.
            const std::string name = href.name;
            // Returning at once matters too: a listener may cause m_hrefInfos to be filled anew,
            // and the loop must not go on over it.
            return onHrefClick.Raise(name);
        }
    }
    if (m_BgImage)
        EventTriggerListener::Get(m_BgImage->GetObject()).OnPointerClick(event);
}

}
