#pragma once

#include "client/characters/actors/ActorManager.h"
#include "tests/support/resources/PackageWorld.h"

// A world with packages that figures can be made of: the skeletons "hero" and "giant" with the clips "stand" (loops,
// one second), "hit" (half a second) and "run", the parts "robe", "coat", "sword" and "hair", the whole model "wolf"
// and the item "lamp".
class FigureWorld : public PackageWorld {
public:
    FigureWorld();

    static std::shared_ptr<Ombrin::Common::CharacterResInfo> Dressed(const std::string& body,
                                                                     const std::string& skeleton = "hero");
    static std::shared_ptr<Ombrin::Common::SimpleCharacterResInfo> Wolf();
    // Until every model that was asked for is there.
    static void Load(int frames = 20);
    // A step as the client makes it, which hands a model over.
    static void Frame(double seconds = 0.1);
};
