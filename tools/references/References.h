#pragma once

#include "tools/references/Mentions.h"

// What the sources of a game say of one another: that a creature looks like record 3002, that a skill sounds like the
// package "blade-1", that a button opens the panel "MapPanel". ReferenceTable.h has the fields that do.
class References {
public:
    References();

    // All that somebody may refer to, and who does.
    Mentions sources;
    // By name, "prefab/fx/hit.bundle". Without any it is not asked whether one exists.
    std::set<std::string> packages;

    // "file:line: reason" for each that leads nowhere, and for what is there twice.
    std::vector<std::string> Faults() const;
};
