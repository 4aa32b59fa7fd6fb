#pragma once

namespace Ombrin {

// What panels are made of, for content to name.
void AddWidgetTypes();

}
