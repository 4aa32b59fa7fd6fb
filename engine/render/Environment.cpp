/*
 * Holds the one environment of the run and lists the fields of its types.
 */
#include "engine/render/Environment.h"

#include "engine/base/Service.h"

namespace engine {

namespace {

// Kept apart from Environment, because enabling a SceneEnvironment overwrites that as a whole and
// would otherwise end the hiding.
struct HiddenFog {
    bool isHidden = false;
};

}

Environment& Environment::Now() {
    return Service<Environment>::Get();
}

void Environment::HideFog(bool isHidden) {
    Service<HiddenFog>::Get().isHidden = isHidden;
}

bool Environment::IsFogHidden() {
    return Service<HiddenFog>::Get().isHidden;
}

void Fog::Fields(FieldList& fields) {
    fields.Add("isOn", &Fog::isOn);
    // The names follow the order of FogMode; keep both in step.
    fields.Add("mode", &Fog::mode, {"linear", "exponential", "exponentialSquared"});
    fields.Add("colour", &Fog::colour);
    fields.Add("density", &Fog::density);
    fields.Add("start", &Fog::start);
    fields.Add("end", &Fog::end);
}

void Environment::Fields(FieldList& fields) {
    fields.Add("fog", &Environment::fog);
    fields.Add("ambient", &Environment::ambient);
    fields.Add("sky", &Environment::sky);
}

void SceneEnvironment::Fields(FieldList& fields) {
    fields.Add("environment", &SceneEnvironment::environment);
}

}
