/*
 * Registers the three media classes with the engine's type list in a single call.
 */
#include "client/platform/media/MediaTypes.h"

#include "client/platform/media/ObjAudioSetting.h"
#include "client/platform/media/UIVideoPanel.h"
#include "client/platform/media/VideoMgr.h"

namespace Ombrin {

void AddMediaTypes() {
    engine::Types::Add<ObjAudioSetting, UIVideoPanel, VideoMgr>();
}

}
