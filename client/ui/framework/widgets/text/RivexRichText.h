#pragma once

#include "client/ui/framework/events/EventTriggerListener.h"
#include "client/ui/framework/widgets/text/SpriteAsset.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace Ombrin {

// A text with small pictures and links in it:
//
//     Meet me at <a href=place:3>the old mill</a> <quad name=smile size=24 width=1/>
//
// The pictures come from the atlas of a sprite graphic below it.
class RivexRichText : public engine::Text, public engine::PointerClickHandler {
public:
    // With the target of the link.
    engine::Event<const std::string&> onHrefClick;

    // As wide as its text, up to this width, and as high; 0 leaves the size alone.
    void SetAdaptive(bool isAdaptive, float largestWidth);

    // What a finger can touch of the links, in own space. A label that wraps has a box in each line.
    struct HrefInfo {
        std::string name;
        std::vector<engine::Rect> boxes;
    };
    const std::vector<HrefInfo>& Hrefs() const { return m_hrefInfos; }

    void OnPointerClick(engine::PointerEvent& event) override;
    void MarkVerticesDirty() override;
    void Started() override;
    static void Fields(engine::FieldList& fields);

protected:
    void FillMesh(engine::VertexList& mesh) override;

private:
    void AdaptiveShow();
    void PlaceHrefs();
    void DrawSprites();

    engine::Ref<SpriteGraphic> m_spriteGraphic;
    // Gets the clicks that hit no link.
    engine::Ref<engine::Image> m_BgImage;
    bool m_Adaptive = false;
    float m_AdaptiveWidth = 0;
    std::vector<HrefInfo> m_hrefInfos;
};

}
