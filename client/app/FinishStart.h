#pragma once

namespace Ombrin {

// What remains once the login state is entered: the client settings reach those who go by them, preloads start, and the
// missing packages of a mini client begin to arrive. A step that fails is logged and the next one runs.
void FinishStart();

}
