#pragma once

#include "client/resources/partial/AwaitedPackages.h"
#include "client/ui/framework/widgets/icons/AtlasManager.h"
#include "engine/ui/Image.h"

namespace Ombrin {

// Shows an icon by its name in the raw image on its object, out of the atlas of a group.
class UIRenderTextureAtlasIcon : public engine::InterfaceComponent {
public:
    void SetIcon(const std::string& iconStr);
    // Nothing is seen until the next SetIcon, or until it is hidden and shown again.
    void ClearIcon();
    void SetAtlasGroup(const std::string& group);

    void SetGray(bool isGray);
    void SetRaycastTarget(bool takesHits);
    int GetDepth() const;

    void Enabled() override;
    void Disabled() override;
    static void Fields(engine::FieldList& fields);

private:
    engine::Ref<engine::RawImage> Image() const { return GetComponent<engine::RawImage>(); }
    void Show();
    // Of the atlas; no part is clear.
    void ShowPart(const engine::Rect& uv) const;
    void OnDownloaded(bool isSuccess);

    std::string m_AtlasGroup = "common";
    std::string m_LastIcon;
    // While the icon is shown.
    Common::IconAtlas::IconUse m_use;
    AwaitedPackages m_missing;
};

}
