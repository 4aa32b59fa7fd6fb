#pragma once

#include "client/core/neighbours/ResourceServices.h"

namespace Ombrin {

// Lets the core, which stands below, load and preload resources. Whoever offers it the updates as well derives from
// this.
class LoadingForCore : public ResourceServices, public engine::Mortal {
public:
    void InitResources(engine::Delegate<void()> ready) override;
    float ShaderProgress() override;
    void Update() override;
    bool IsPackaged(const std::string& streamingFile) override;

    void PreLoadTexture() override;
    void PreLoadCreatePlayerRes() override;
    void LoginPreloadRes() override;
    void EnterGameScenePreloadRes() override;
    void ClearPreloads() override;
    void ClearPreLoadCreateInfo() override;

protected:
    // Without the list of the packages nothing can go on. Asks the player whether to read it again; where nobody can
    // be asked, it is read again a little later.
    virtual void AskToReadManifestAgain(engine::Delegate<void()> again);

private:
    void ReadManifest();
    void OnManifestRead(bool isFine);

    engine::Delegate<void()> m_Ready;
};

}
