/*
 * Gives a graphic a material of its own if the present one lacks "PixelSnap", then switches grey
 * by setting that property to 1 or 0.
 */
#include "client/ui/framework/widgets/icons/GraphicGray.h"

namespace Ombrin {

void SetGraphicGray(engine::Graphic& graphic, bool isGray) {
    engine::Ref<engine::Material> material = graphic.MaterialForRendering();
    if (!material->Has("PixelSnap")) {
        material = engine::MakeAsset<engine::Material>(engine::Shader::Find("Xj/UI/GraphicGray"));
        graphic.SetMaterial(material);
    }
    material->Set("PixelSnap", isGray ? 1.0f : 0.0f);
    if (isGray)
        material->Set("_ImageGray", 1.0f);
}

}
