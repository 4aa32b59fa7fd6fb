/*
 * Declares the bridge between preloading and the game's figures: callers work through
 * PreloadOwners and need not include the character and cutscene code.
 */
#pragma once

#include "client/resources/preload/PreloadOwners.h"

namespace Ombrin {

// What preloading asks of cutscenes and of figures: whole ones, and what they are made of.
class FigurePreloads : public PreloadOwners {
public:
    int DeviceLevel() override;
    // Resources found missing are added to the list. The Actor is empty if creation fails.
    Actor CreateCreature(const Common::Config::CfgCreatureSheet& creature, std::vector<std::string>& missing) override;
    Actor CreateRolePreview(int occupation, const Common::Config::CfgCreatePlayerStyleInfo& style) override;
    void RemoveActor(const Actor& actor) override;
    void PreloadCutscene(int cutsceneId) override;
    void PreloadModel(const std::string& key) override;
    void PreloadAnimation(const std::string& key) override;
    // Stays until RemoveKeptAnimation is called with the same key.
    void KeepAnimation(const std::string& key) override;
    void RemoveKeptAnimation(const std::string& key) override;
    bool HasAnimation(const std::string& model, const std::string& animation) override;
    void KeepModels(const std::vector<std::string>& keys) override;
    // A switch for all bone templates, not for one key.
    void KeepAllBones(bool keep) override;
};

}
