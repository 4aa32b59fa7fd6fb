#pragma once

namespace Ombrin {

// All that content can name, beside the types of the engine. A folder of the client that has such types adds its
// function here.
void AddClientTypes();

}
