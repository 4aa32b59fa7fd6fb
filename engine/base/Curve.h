#pragma once

namespace engine {

// A value over time, smooth between its keys; before the first and after the last it holds, repeats or swings.
class Curve {
public:
    enum class Wrap { Hold, Loop, PingPong };

    struct Key {
        float time = 0, value = 0;
        // Slopes before and after the key; an infinite one makes a step.
        float inSlope = 0, outSlope = 0;

        friend bool operator==(const Key&, const Key&) = default;
    };

    Curve() = default;
    explicit Curve(std::vector<Key> keys, Wrap wrap = Wrap::Hold);
    static Curve Line(float fromTime, float fromValue, float toTime, float toValue);
    static Curve Constant(float value);

    // 0 without keys.
    float At(float time) const;
    float Length() const { return m_keys.empty() ? 0.0f : m_keys.back().time; }
    const std::vector<Key>& Keys() const { return m_keys; }
    Wrap WrapMode() const { return m_wrap; }
    void Add(Key key);

    friend bool operator==(const Curve&, const Curve&) = default;

private:
    std::vector<Key> m_keys;
    Wrap m_wrap = Wrap::Hold;
};

}
