#pragma once

#include "engine/ui/Graphic.h"

namespace Ombrin {

// Colours the text or the picture on its object from one colour above to another one below.
class RivexGradient : public engine::MeshEffect {
public:
    // They show with the next mesh.
    engine::Colour m_TopColor{1, 1, 1, 1}, m_BottomColor{0, 0, 0, 1};

    void ModifyMesh(engine::VertexList& mesh) override;
    static void Fields(engine::FieldList& fields);

private:
    // Both are as transparent as the text then.
    bool m_UseTextAlpha = false;
    // From the top to the bottom of each letter; otherwise of the whole.
    bool m_LineByLine = true;
};

}
