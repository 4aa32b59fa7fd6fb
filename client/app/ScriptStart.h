#pragma once

namespace Ombrin {

// Everything that the scripts are told while the client starts, in its order. A call that fails is logged and the next
// one is made.
class ScriptStart {
public:
    // Loads the entry module and the packaged corrections.
    static void Load();
    static void TellStartValues();
};

}
