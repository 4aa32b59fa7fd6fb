/*
 * Blends clips into the transforms and component fields below a root. Add() resolves a clip's
 * curves once into tracks, each pointing at a target, and adds weighted values to the sums of
 * those targets. Write() divides the sums by their weights, applies them and leaves them at zero
 * for the next round. Several clips are mixed by calling Add() for each before one Write(). Tracks
 * hold indices into the list of targets, so the two are only cleared together.
 */
#include "engine/animation/Pose.h"

#include "engine/object/TypeInfo.h"

namespace engine {

namespace {

constexpr std::string_view Angles = "localEulerAngles";

// "colour.a" is the fourth part of "colour".
struct Property {
    // A view into the curve's text, which has to outlive it.
    std::string_view name;
    std::size_t part = 0;
};

Property Split(std::string_view property) {
    // Only a dot before exactly one last letter splits the text; anything else stays whole, as
    // part 0.
    const std::size_t dot = property.rfind('.');
    if (dot == std::string_view::npos || dot + 2 != property.size())
        return {property};
    // Both spellings fall on the same four parts: the "g" of "colour.g" is at place 5, and 5 % 4
    // gives part 1.
    const std::size_t place = std::string_view("xyzwrgba").find(property.back());
    return place == std::string_view::npos ? Property{property} : Property{property.substr(0, dot), place % 4};
}

// How many numbers a field has; 0 for what no curve can move.
std::size_t NumbersIn(const Field& field) {
    using detail::KindOf;
    const detail::ValueKind* const kinds[] = {&KindOf<float>(), &KindOf<Vector2>(), &KindOf<Vector3>()};
    // The place in the list gives the count, so its order matters: Vector2 is at place 1 and has 2
    // numbers.
    const auto found = std::ranges::find(kinds, field.kind);
    if (found != std::end(kinds))
        return static_cast<std::size_t>(found - kinds) + 1;
    return field.kind == &KindOf<Vector4>() || field.kind == &KindOf<Colour>() ? 4 : 0;
}

Vector4 PartsOf(Quaternion rotation) {
    return {rotation.x, rotation.y, rotation.z, rotation.w};
}

}

void Pose::Forget() {
    m_targets.clear();
    m_tracks.clear();
}

std::optional<std::size_t> Pose::FindTarget(const Object& root, const AnimationCurve& curve,
                                            std::string_view property) {
    const Ref<Transform> place =
        curve.path.empty() ? Ref<Transform>(root.GetTransform()) : root.GetTransform().Find(curve.path);
    if (!place)
        return {};
    // Without a component name the curve moves the transform itself.
    Target target{place, Kind::Field, nullptr};
    if (curve.component.empty()) {
        if (property == "localPosition")
            target.kind = Kind::Position;
        else if (property == "localRotation" || property == Angles)
            target.kind = Kind::Rotation;
        else if (property == "localScale")
            target.kind = Kind::Scale;
        else
            return {};
    } else {
        const auto components = place->GetObject().GetComponents<Component>();
        const auto component = std::ranges::find_if(
            components, [&](const Ref<Component>& one) { return one->Type().fullName == curve.component; });
        if (component == components.end())
            return {};
        target.component = *component;
        const std::vector<Field>& fields = (*component)->Type().fields->fields;
        const auto field = std::ranges::find(fields, property, &Field::name);
        if (field == fields.end() || NumbersIn(*field) == 0)
            return {};
        // Points into the list of the type, which must not be rebuilt while targets exist.
        target.field = &*field;
    }
    // Clips that move the same thing must share one target, or they would overwrite each other
    // instead of mixing. Rotations given as angles and as quaternions meet here too.
    const auto known = std::ranges::find_if(m_targets, [&](const Target& other) {
        return other.component == target.component && other.kind == target.kind && other.field == target.field;
    });
    if (known != m_targets.end())
        return known - m_targets.begin();
    m_targets.push_back(std::move(target));
    return m_targets.size() - 1;
}

const std::vector<Pose::Track>& Pose::TracksOf(const Object& root, const AnimationClip& clip) {
    // The entry stays even if no curve finds its target, so a failed search is not repeated on
    // every call. Curves or objects that change later are noticed only after Forget().
    const auto [entry, isNew] = m_tracks.try_emplace(clip.InstanceNumber());
    std::vector<Track>& tracks = entry->second;
    if (!isNew)
        return tracks;
    for (std::size_t i = 0; i < clip.Curves().size(); ++i) {
        const AnimationCurve& curve = clip.Curves()[i];
        const Property property = Split(curve.property);
        const std::optional<std::size_t> target = FindTarget(root, curve, property.name);
        if (!target)
            continue;
        const bool isInAngles = curve.component.empty() && property.name == Angles;
        // Angles and quaternion parts need separate tracks even for one target, as their numbers
        // mean different things until Add() converts them.
        auto track = std::ranges::find_if(
            tracks, [&](const Track& other) { return other.target == *target && other.isInAngles == isInAngles; });
        if (track == tracks.end())
            track = tracks.insert(track, {*target, isInAngles});
        // If two curves move the same number, the later one counts.
        track->curves[property.part] = static_cast<int>(i);
    }
    return tracks;
}

void Pose::Add(const Object& root, const AnimationClip& clip, float point, float weight) {
    if (weight <= 0)
        return;
    for (const Track& track : TracksOf(root, clip)) {
        Target& target = m_targets[track.target];
        const bool isRotation = target.kind == Kind::Rotation;
        Vector4 value = isRotation && !track.isInAngles ? PartsOf(NoRotation) : Vector4(0);
        // A rotation is weighted as a whole, because its four parts only make sense together.
        // Elsewhere a part without a curve keeps weight 0, and Write() leaves it alone.
        Vector4 weights(isRotation ? weight : 0);
        for (int part = 0; part < 4; ++part) {
            const int curve = track.curves[static_cast<std::size_t>(part)];
            if (curve < 0)
                continue;
            value[part] = clip.Curves()[static_cast<std::size_t>(curve)].curve.At(point);
            weights[part] = weight;
        }
        if (track.isInAngles)
            value = PartsOf(Euler(Vector3(value)));
        // The two quaternions of one rotation would cancel each other out.
        if (isRotation && glm::dot(target.sum, value) < 0)
            value = -value;
        target.sum += value * weights;
        target.weights += weights;
    }
}

void Pose::Write(const Object& root, bool movesRoot) {
    for (Target& target : m_targets) {
        // Emptied before any of the skips below, so that nothing is carried over into the next
        // round.
        const Vector4 sum = std::exchange(target.sum, Vector4(0));
        const Vector4 weights = std::exchange(target.weights, Vector4(0));
        if (weights == Vector4(0) || !target.component)
            continue;
        const auto mix = [&](float* numbers, std::size_t count) {
            for (std::size_t i = 0; i < count; ++i) {
                const int part = static_cast<int>(i);
                // Weights need not add up to 1: 2 and 6, each at weight 0.25, give a sum of 2, and
                // 2 / 0.5 is 4.
                numbers[i] = weights[part] > 0 ? sum[part] / weights[part] : numbers[i];
            }
        };
        Component& component = *target.component;
        if (target.kind == Kind::Field) {
            // The field is treated as a row of floats, which holds because FindTarget() admits
            // only kinds that NumbersIn() knows.
            mix(static_cast<float*>(target.field->In(static_cast<Mortal*>(&component))), NumbersIn(*target.field));
            component.FieldsChanged();
            continue;
        }
        // Stands after the fields, so components on the root are still written and only its
        // transform is left out.
        if (!movesRoot && &component.GetObject() == &root)
            continue;
        auto& place = static_cast<Transform&>(component);
        if (target.kind == Kind::Rotation) {
            // The constructor takes w first, while the sums hold it last. Normalising makes a
            // division by the weights needless.
            place.SetLocalRotation(Normalized(Quaternion(sum.w, sum.x, sum.y, sum.z)));
            continue;
        }
        const bool isPosition = target.kind == Kind::Position;
        // Starts from the present value, so that axes without a curve keep theirs.
        Vector3 value = isPosition ? place.LocalPosition() : place.LocalScale();
        mix(&value.x, 3);
        if (isPosition)
            place.SetLocalPosition(value);
        else
            place.SetLocalScale(value);
    }
}

}
