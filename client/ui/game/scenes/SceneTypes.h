#pragma once

namespace Ombrin {

// The stages behind panels.
void AddInterfaceSceneTypes();

}
