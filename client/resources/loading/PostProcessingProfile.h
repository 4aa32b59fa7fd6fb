#pragma once

#include "engine/object/Asset.h"

namespace Ombrin::Common::Resource {

// What happens to the finished picture of a camera, as a list of effects with their values. Cameras choose one by name.
class PostProcessingProfile : public engine::Asset {
public:
    struct Setting {
        std::string name;
        float value = 0;

        static void Fields(engine::FieldList& fields) {
            fields.Add("name", &Setting::name);
            fields.Add("value", &Setting::value);
        }
    };
    struct Effect {
        // "bloom"
        std::string name;
        bool isOn = true;
        std::vector<Setting> settings;

        static void Fields(engine::FieldList& fields) {
            fields.Add("name", &Effect::name);
            fields.Add("on", &Effect::isOn);
            fields.Add("settings", &Effect::settings);
        }
    };
    std::vector<Effect> effects;

    static void Fields(engine::FieldList& fields) { fields.Add("effects", &PostProcessingProfile::effects); }
};

}
