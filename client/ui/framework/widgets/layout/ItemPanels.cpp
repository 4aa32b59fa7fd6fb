/*
 * Loads a shared panel, puts it under this object and hands it to OnPlaced. While m_isLoading is
 * set, further requests are ignored; a failed load tells nobody but clears the flag, so another
 * can follow.
 */
#include "client/ui/framework/widgets/layout/ItemPanels.h"

#include "client/resources/typed/UIResManager.h"

namespace Ombrin {

using Common::Resource::UIResManager;
using engine::Object;

void ItemPanel::Load(const char* item) {
    if (!std::exchange(m_isLoading, true))
        UIResManager::GetInstance().LoadUIPanel(item, engine::Bind<&ItemPanel::OnUIPanelLoaded>(this));
}

void ItemPanel::OnUIPanelLoaded(const std::string&, const engine::Ref<Object>& obj) {
    m_isLoading = false;
    if (!obj)
        return;
    obj->GetTransform().SetParent(&GetTransform(), engine::Keep::LocalPlace);
    obj->GetTransform().SetLocalPlace(engine::Vector3(0), engine::NoRotation);
    obj->SetActive(true);
    OnPlaced(*obj);
}

void ChargeSliderPanel::RegisterFunc(bool chargeState, engine::Delegate<void()> func) {
    // Stored before Load, so that the listener is in place even if the panel arrives at once.
    m_func = std::move(func);
    if (chargeState)
        Load("ChargeSliderItem");
}

void AddMoneyPanel::RegisterFunc(engine::Delegate<void()> func) {
    m_func = std::move(func);
    if (m_go)
        m_func();
}

void AddMoneyPanel::OnPlaced(Object& item) {
    m_go = item;
    m_func();
}

}
