#pragma once

#include "client/api/panels/PanelRow.h"

// The functions of Voltis.PanelManager, a table for each of their subjects.
namespace Ombrin {

// Whole panels, and what all widgets have in common.
PanelRows WholePanelFunctions();
PanelRows AnyWidgetFunctions();

PanelRows ButtonFunctions();
PanelRows PointerFunctions();
PanelRows FormFunctions();
PanelRows TextFunctions();
PanelRows CloneFunctions();

inline constexpr PanelRows (*AllPanelFunctions[])() = {
    &WholePanelFunctions, &AnyWidgetFunctions, &ButtonFunctions, &PointerFunctions,
    &FormFunctions,       &TextFunctions,      &CloneFunctions,
};

// Makes an object a part of the panel, with widget ids of its own, and gives the part's id.
LuaId AddPart(Voltis::PanelWidgets& panel, engine::Object& object);

}
