#pragma once

#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/base/Curve.h"

// For authors: animations that begin late, end by themselves, and curves by name. They move what is named, or else what
// is on their own object.
namespace Ombrin {

// Waits, hidden if that is wanted, each time when it is switched on; then it plays.
class DelayedPlay : public engine::Component {
public:
    void Created() override;
    void Enabled() override { StartTask(Play()); }
    void Disabled() override;
    static void Fields(engine::FieldList& fields);

protected:
    // What waits, and how it begins.
    virtual engine::Ref<engine::Component> Player() = 0;
    virtual void Begin() = 0;

private:
    engine::Task Play();

    float delay_time = 0;
    bool disable_obj = true;
    engine::Vector3 m_srcScale{1};
};

class AnimationPlayTools : public DelayedPlay {
public:
    void Created() override;
    static void Fields(engine::FieldList& fields);

protected:
    engine::Ref<engine::Component> Player() override { return m_animation; }
    void Begin() override { m_animation->Play(); }

private:
    engine::Ref<engine::ClipPlayer> m_animation;
};

class AnimatorPlayTools : public DelayedPlay {
public:
    void Created() override;
    static void Fields(engine::FieldList& fields);

protected:
    engine::Ref<engine::Component> Player() override { return m_animator; }
    void Begin() override;

private:
    engine::Ref<engine::Animator> m_animator;
    std::string stateName;
    // Seconds into the state.
    float fixed_time = 0;
};

// The animations of an effect begin late, and its object may go by itself.
class FxDelayTools : public engine::Component {
public:
    void Created() override;
    void Enabled() override { StartTask(Run()); }
    static void Fields(engine::FieldList& fields);

private:
    engine::Task Run();
    void SetPlaying(bool isPlaying);

    engine::Ref<engine::Animator> m_animator;
    engine::Ref<engine::ClipPlayer> m_animations;
    float m_delayTime = 1;
    // 0 and less is for ever.
    float m_duration = 0;
};

class AnimationControlDemo : public engine::Component {
public:
    void EachFrame() override;
    static void Fields(engine::FieldList& fields) { fields.Add("rotates", &AnimationControlDemo::rotate); }

private:
    bool rotate = false;
};

// Goes back to its place when it is told to.
class SetTransform : public engine::Component {
public:
    void ResetAction() { GetTransform().SetLocalPosition(pos); }
    static void Fields(engine::FieldList& fields);

private:
    engine::Vector3 pos{0};
};

// Curves by name. A name is there once.
class CustomCurve : public engine::Asset {
public:
    int curveCount() const { return static_cast<int>(m_curves.size()); }
    const engine::Curve* GetCurveByKey(std::string_view key) const;
    static void Fields(engine::FieldList& fields);

private:
    struct Named {
        std::string key;
        engine::Curve curve;
        static void Fields(engine::FieldList& fields);
    };
    std::vector<Named> m_curves;
};

}
