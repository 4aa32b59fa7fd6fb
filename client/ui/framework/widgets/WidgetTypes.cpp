#include "client/ui/framework/widgets/WidgetTypes.h"

#include "client/ui/framework/widgets/PanelTemplates.h"
#include "client/ui/framework/widgets/RawImageController.h"
#include "client/ui/framework/widgets/RivexCamera.h"

namespace Ombrin {

void AddWidgetTypes() {
    engine::Types::Add<PanelTemplates, RawImageController, RivexCamera>();
}

}
