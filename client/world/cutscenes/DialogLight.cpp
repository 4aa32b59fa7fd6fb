/*
 * Loads one light object on first need and moves it between speakers; switching it off brings it
 * back under this object.
 */
#include "client/world/cutscenes/DialogLight.h"

#include "engine/assets/ObjectTemplate.h"
#include "engine/assets/Resources.h"

namespace Ombrin {

const engine::Ref<engine::Object>& DialogLight::dialog_llight() {
    if (!m_dialogObj) {
        // A failed load leaves the reference empty, so the next request tries again.
        if (const auto light = engine::Resources::Load<engine::ObjectTemplate>("PlayerLight/dialog_1"))
            m_dialogObj = light->Copy(&GetTransform());
    }
    return m_dialogObj;
}

void DialogLight::SetLightParent(engine::Transform* parent_tran) {
    if (const auto& light = parent_tran ? dialog_llight() : m_dialogObj)
        light->GetTransform().SetParent(parent_tran ? parent_tran : &GetTransform(), engine::Keep::LocalPlace);
}

void DialogLight::SetLightActive(bool active) {
    if (const auto& light = active ? dialog_llight() : m_dialogObj)
        light->SetActive(active);
    // Otherwise the unlit object would stay a child of the last speaker.
    if (!active)
        SetLightParent(nullptr);
}

}
