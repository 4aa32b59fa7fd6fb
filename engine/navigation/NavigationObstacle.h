#pragma once

#include "engine/object/Object.h"

namespace engine {

enum class ObstacleShape { Capsule, Box };

// Takes what it stands on out of the scene's navigation mesh. While it moves it is in nobody's way: it carves again at
// its new place once it stands still.
class NavigationObstacle : public Component {
public:
    ObstacleShape shape = ObstacleShape::Box;
    // Around its object's place, turned and scaled like the object. A capsule is as thick as x and as high as y.
    Vector3 size{1};
    // Up to so far from where it stood it stands still.
    float moveThreshold = 0.1f;
    float secondsToStand = 0.5f;

    void Enabled() override;
    void Disabled() override;
    void EachFrame() override;
    void FieldsChanged() override;
    static void Fields(FieldList& fields);

private:
    void Dig();
    void Fill();

    struct Stand {
        Vector3 position{0};
        Quaternion rotation = NoRotation;
    };
    // None before its first frame.
    std::optional<Stand> m_stand;
    float m_standingTime = 0;
    // The hole that it made; none while it moves.
    int m_hole = 0;
};

}
