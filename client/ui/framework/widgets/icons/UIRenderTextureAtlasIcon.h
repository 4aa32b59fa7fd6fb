#pragma once

#include "client/ui/framework/widgets/icons/AtlasManager.h"
#include "engine/life/Value.h"
#include "engine/ui/Image.h"

namespace Ombrin {

// Shows an icon by its name in the raw image on its object, out of the atlas of a group.
class UIRenderTextureAtlasIcon : public engine::InterfaceComponent {
public:
    void SetIcon(const std::string& iconStr);
    // Nothing is seen until the next SetIcon.
    void ClearIcon();
    const std::string& AtlasGroup() const { return m_AtlasGroup; }
    void SetAtlasGroup(const std::string& group);

    void SetGray(bool isGray);
    void SetRaycastTarget(bool takesHits);
    int GetDepth() const { return m_RawImage ? m_RawImage->Depth() : 0; }

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    static void Fields(engine::FieldList& fields);

private:
    void Show();
    void OnDownloaded(bool isSuccess, const engine::ValueList& args);
    void StopWaiting();

    std::string m_AtlasGroup = "common";
    std::string m_LastIcon;
    engine::Ref<engine::RawImage> m_RawImage;
    // While the icon is shown.
    Common::IconAtlas::IconUse m_use;
    std::int64_t m_uMiniResRegisterID = -1;
};

}
