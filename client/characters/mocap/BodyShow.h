#pragma once

#include "client/characters/mocap/BodyTables.h"
#include "engine/object/Object.h"

namespace Ombrin {

// Shows the tracked points of a body as balls, and the lines between them as bars. Whoever looks at a recording moves
// the balls and calls UpdateConnects.
class BodyShow {
    template <class T>
    using Ref = engine::Ref<T>;

public:
    // Balls that are there already, by the number of their point; absent ones are left out.
    BodyShow(Ref<engine::Object> root, std::vector<Ref<engine::Transform>> balls, engine::Colour connectColour);
    // Copies of one ball, each in the colour of its point.
    BodyShow(const engine::Object& ball, engine::Colour connectColour, engine::Colour brightness, std::string rootName,
             float ballSize, int pointCount);

    void UpdateConnects(float thickness) const;

    const Ref<engine::Object>& Root() const { return m_root; }
    const std::vector<Ref<engine::Transform>>& Balls() const { return m_balls; }

private:
    struct Bar {
        Ref<engine::Transform> bar, from, to;
    };

    void CreateConnects(engine::Colour colour);

    Ref<engine::Object> m_root;
    std::vector<Ref<engine::Transform>> m_balls;
    std::vector<Bar> m_connects;
};

}
