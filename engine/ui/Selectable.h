#pragma once

#include "engine/ui/Graphic.h"
#include "engine/ui/PointerEvent.h"

namespace engine {

// How a widget looks while it is used: colours that are multiplied over its graphic, and lighten it above 1.
struct StateColours {
    Colour normal{1, 1, 1, 1};
    // Under the pointer, or selected by keys.
    Colour highlighted{1.1f, 1.1f, 1.1f, 1};
    Colour pressed{0.78f, 0.78f, 0.78f, 1};
    Colour disabled{0.6f, 0.6f, 0.6f, 0.6f};
    float fadeSeconds = 0.1f;

    static void Fields(FieldList& fields);
};

// A widget that can be used: it takes the selection, shows its state, and the arrow keys go from one to the next.
class Selectable : public InterfaceComponent,
                   public PointerEnterHandler,
                   public PointerExitHandler,
                   public PointerDownHandler,
                   public PointerUpHandler,
                   public SelectHandler,
                   public DeselectHandler,
                   public MoveHandler {
public:
    // The own switch, and whether the groups around it agree.
    bool IsInteractive() const { return m_isInteractive; }
    void SetInteractive(bool isInteractive);
    bool IsUsable() const;

    // The graphic of the object when none is set.
    Ref<Graphic> TargetGraphic() const;
    void SetTargetGraphic(Ref<Graphic> graphic);
    StateColours colours;

    bool IsSelected() const { return m_isSelected; }
    void Select();

    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnSelect(PointerEvent& event) override;
    void OnDeselect(PointerEvent& event) override;
    void OnMove(PointerEvent& event) override;

    void Enabled() override { ShowState(true); }
    void UseChanged() override { ShowState(); }
    void Disabled() override;
    static void Fields(FieldList& fields);

protected:
    void Deselect();
    void ShowState(bool isAtOnce = false);

private:
    bool m_isInteractive = true;
    Ref<Graphic> m_targetGraphic;
    bool m_isOver = false, m_isPressed = false, m_isSelected = false;
};

}
