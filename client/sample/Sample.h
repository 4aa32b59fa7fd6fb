#pragma once

#include "engine/object/Object.h"

// The components of the sample world in content/: one for each way in which the engine moves things.
namespace Ombrin::Sample {

// Opens the packages of a scene, goes there and closes them again. Stands in the first scene.
class Journey : public engine::Component {
public:
    // Named like its package, scenes/<name>.bundle.
    std::string scene;

    void Started() override { StartTask(Go()); }
    engine::Task Go();
    static void Fields(engine::FieldList& fields);
};

// Turns about its own up axis, by the frame.
class Spinner : public engine::Component {
public:
    float degreesPerSecond = 90;

    void EachFrame() override;
    static void Fields(engine::FieldList& fields);
};

// Goes to and fro between its place and another one, by a task.
class Ferry : public engine::Component {
public:
    engine::Vector3 way{0};
    float seconds = 3;
    float rest = 1;

    void Started() override { StartTask(Travel()); }
    engine::Task Travel();
    static void Fields(engine::FieldList& fields);
};

void AddSampleTypes();

}
