#pragma once

#include "client/api/panels/PanelRow.h"

namespace engine {
class Graphic;
}

// The functions of Voltis.PanelManager, a table for each of their subjects.
namespace Ombrin {

// Whole panels, and what all widgets have in common.
PanelRows WholePanelFunctions();
PanelRows AnyWidgetFunctions();

PanelRows ButtonFunctions();
PanelRows PointerFunctions();
PanelRows FormFunctions();
PanelRows TextFunctions();
PanelRows PictureFunctions();
PanelRows ValueFunctions();
PanelRows PlaceFunctions();
PanelRows CloneFunctions();
PanelRows ListFunctions();
PanelRows DragFunctions();
PanelRows TweenFunctions();
PanelRows MotionFunctions();
// Figures: in the panel's own pictures, and in the 3D scene behind it.
PanelRows AvatarFunctions();
PanelRows SceneModelFunctions();
PanelRows HeadFunctions();
PanelRows DialogueFunctions();

inline constexpr PanelRows (*AllPanelFunctions[])() = {
    &WholePanelFunctions, &AnyWidgetFunctions, &ButtonFunctions,   &PointerFunctions, &FormFunctions,
    &TextFunctions,       &PictureFunctions,   &ValueFunctions,    &PlaceFunctions,   &CloneFunctions,
    &ListFunctions,       &DragFunctions,      &TweenFunctions,    &MotionFunctions,  &AvatarFunctions,
    &SceneModelFunctions, &HeadFunctions,      &DialogueFunctions,
};

// In shades of gray, or as it is.
void ShowGray(engine::Graphic& graphic, bool isGray);

// Makes an object a part of the panel, with widget ids of its own, and gives the part's id.
LuaId AddPart(Voltis::PanelWidgets& panel, engine::Object& object);

// An active copy, upright, in its own size and in the middle, whatever the original's place is. Without a name it keeps
// that of copies.
engine::Object& Clone(const engine::Object& original, engine::Object& parent, std::string name);

}
