/*
 * Gives the countdown panel its link to the scripts as soon as it has been placed.
 */
#include "client/ui/framework/binding/CountDownPanelToAdd.h"

#include "client/ui/framework/binding/LuaBehaviour.h"

namespace Ombrin {

void CountDownPanelToAdd::OnPlaced(engine::Object& item) {
    item.AddComponent<Voltis::LuaBehaviour>();
}

}
