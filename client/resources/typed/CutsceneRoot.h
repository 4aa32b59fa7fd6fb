#pragma once

#include "engine/object/Object.h"

namespace Ombrin {

// On the root of every cutscene.
class CutsceneRoot : public engine::Component {
public:
    // Somebody shows it: it stays when memory runs low.
    bool isShown = false;
};

}
