#pragma once

#include "engine/life/Delegate.h"
#include "engine/object/Object.h"

namespace Ombrin {

// Brings a template that many panels share to its own object.
class ItemPanel : public engine::Component {
protected:
    // One that is on its way already is not asked for again.
    void Load(const char* item);
    virtual void OnPlaced(engine::Object& item) = 0;

private:
    void OnUIPanelLoaded(const std::string& panelName, const engine::Ref<engine::Object>& obj);

    bool m_isLoading = false;
};

// The slider for money that is paid in. Each time when it is wanted there is a new one.
class ChargeSliderPanel : public ItemPanel {
public:
    // Hears when the slider is there.
    void RegisterFunc(bool chargeState, engine::Delegate<void()> func);

protected:
    void OnPlaced(engine::Object&) override { m_func(); }

private:
    engine::Delegate<void()> m_func;
};

// The bar with the player's money.
class AddMoneyPanel : public ItemPanel {
public:
    // Hears when the bar is there, or at once.
    void RegisterFunc(engine::Delegate<void()> func);

    void Created() override { Load("MoneyBarItem"); }

protected:
    void OnPlaced(engine::Object& item) override;

private:
    engine::Delegate<void()> m_func;
    engine::Ref<engine::Object> m_go;
};

}
