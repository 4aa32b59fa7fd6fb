#pragma once

#include "engine/frame/Task.h"
#include "engine/graphics/Texture.h"
#include "engine/render/Projector.h"

// Small lives of a scene, without any rules of the game.
namespace Ombrin {

// Plays its clip at a pace that changes all the time.
class RestlessAnimal : public engine::Component {
public:
    void EachFrame() override;

protected:
    RestlessAnimal(float slowest, float fastest) : m_slowest(slowest), m_fastest(fastest) {}

private:
    float m_slowest, m_fastest;
};

struct BirdScript : RestlessAnimal {
    BirdScript() : RestlessAnimal(10, 20) {}
};
struct FishScript : RestlessAnimal {
    FishScript() : RestlessAnimal(10, 20) {}
};
struct CockroachScript : RestlessAnimal {
    CockroachScript() : RestlessAnimal(15, 25) {}
};

// Whom they follow: it stays in the middle of the world.
class CockroachLeaderScript : public engine::Component {
public:
    void EachFrame() override { GetTransform().SetPosition({}); }
};

// Whom a shoal follows: it swims to and fro between three places.
class FishLeaderScript : public engine::Component {
public:
    void Started() override { StartTask(Swim()); }
    static void Fields(engine::FieldList& fields);

private:
    engine::Task Swim();
    engine::Task SwimTo(engine::Vector3 target);

    engine::Vector3 home{0}, halfaway{0}, away{0};
    float timeDelta = 0.1f;
    float speed = 20;
};

// Light under water: a projector that shows one picture after the other.
class CausticsProjector : public engine::Component {
public:
    // The material is made anew.
    bool UpdateProjector = false;

    void EachFrame() override;
    static void Fields(engine::FieldList& fields);

private:
    void MakeMaterial();

    std::vector<engine::Ref<engine::Texture>> images;
    // Seconds a picture.
    float Delay = 0.1f;
    float CausticIntensity = 1, HeightCut = 0, UnderWaterCut = 0, CausticsSize = 0.33f;
    engine::Ref<engine::Projector> m_projector;
    std::size_t curImage = 0;
    float curTime = 0;
};

}
