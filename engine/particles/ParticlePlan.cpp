/*
 * Names the fields of a particle plan and its parts for reading them from content, and puts limits
 * on two ranges. UpTo makes a variant of the usual kind for Between, which replaces the kind of a
 * field just added.
 */
#include "engine/particles/ParticlePlan.h"

namespace engine {

namespace {

// Content that says more is refused, and gets the most.
template <int Most>
const detail::ValueKind& UpTo() {
    // Made once for each limit and kept to the end of the program, so fields can hold its address.
    static const detail::ValueKind kind = [] {
        detail::ValueKind range = detail::KindOf<Between>();
        range.read = [](void* to, const Json& from, ReferenceTable&) {
            Between& read = *static_cast<Between*>(to);
            // Clamping comes after the check, so that a value too large is reported and still ends
            // up usable: with a limit of 100,000, a range from 0 to 250,000 returns false and
            // leaves 0 to 100,000.
            const bool isRead = read.Read(from) && read.Farthest() <= Most;
            read = {std::clamp<float>(read.from, -Most, Most), std::clamp<float>(read.to, -Most, Most)};
            return isRead;
        };
        range.what = [] { return Between::What() + ", up to " + std::to_string(Most); };
        return range;
    }();
    return kind;
}

}

void Burst::Fields(FieldList& fields) {
    fields.Add("time", &Burst::time);
    fields.Add("count", &Burst::count);
    // Applies to the field added last, so it has to follow the Add of count directly.
    fields.fields.back().kind = &UpTo<100'000>();
}

void EmitterShape::Fields(FieldList& fields) {
    // In the order of EmitterShape::Kind, as the names stand for its values.
    fields.Add("kind", &EmitterShape::kind, {"cone", "sphere", "halfSphere", "circle", "box"});
    fields.Add("radius", &EmitterShape::radius);
    fields.Add("angle", &EmitterShape::angle);
    fields.Add("size", &EmitterShape::size);
    fields.Add("depth", &EmitterShape::depth);
}

void PictureSheet::Fields(FieldList& fields) {
    fields.Add("columns", &PictureSheet::columns);
    fields.Add("rows", &PictureSheet::rows);
    fields.Add("rounds", &PictureSheet::rounds);
    fields.Add("beginsAnywhere", &PictureSheet::beginsAnywhere);
}

void ParticlePlan::Fields(FieldList& fields) {
    fields.Add("duration", &ParticlePlan::duration);
    fields.Add("loops", &ParticlePlan::loops);
    fields.Add("beginsFull", &ParticlePlan::beginsFull);
    fields.Add("most", &ParticlePlan::most);
    fields.Add("lifetime", &ParticlePlan::lifetime);
    // Limits lifetime, the line before; a field added between the two would get the limit in its
    // place.
    fields.fields.back().kind = &UpTo<1'000'000>();
    fields.Add("speed", &ParticlePlan::speed);
    fields.Add("size", &ParticlePlan::size);
    fields.Add("turn", &ParticlePlan::turn);
    fields.Add("spin", &ParticlePlan::spin);
    fields.Add("colour", &ParticlePlan::colour);
    fields.Add("rate", &ParticlePlan::rate);
    fields.Add("bursts", &ParticlePlan::bursts);
    fields.Add("shape", &ParticlePlan::shape);
    fields.Add("gravity", &ParticlePlan::gravity);
    fields.Add("drag", &ParticlePlan::drag);
    fields.Add("drift", &ParticlePlan::drift);
    fields.Add("driftSize", &ParticlePlan::driftSize);
    fields.Add("usesWorldSpace", &ParticlePlan::usesWorldSpace);
    fields.Add("sizeOverLife", &ParticlePlan::sizeOverLife);
    fields.Add("colourOverLife", &ParticlePlan::colourOverLife);
    fields.Add("sheet", &ParticlePlan::sheet);
}

}
