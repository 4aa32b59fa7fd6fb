#pragma once

namespace Ombrin {

// What content can name of this folder.
void AddResourceTypes();

}
