#pragma once

#include "tests/support/resources/PackageWorld.h"

// Packs all of content/ and opens it as the client does.
void OpenContent();

// A world with the figures of content/.
class ContentWorld : public PackageWorld {
public:
    ContentWorld();
};
