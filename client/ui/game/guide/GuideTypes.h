#pragma once

namespace Ombrin {

// The component types of this folder.
void AddGuideTypes();

}
