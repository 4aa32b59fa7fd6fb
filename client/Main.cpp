#include "client/sample/Sample.h"
#include "engine/runtime/Runtime.h"
#include "engine/scenes/Scenes.h"

int main() {
    engine::Runtime runtime(Ombrin::Sample::AddSampleTypes);
    engine::Scenes::Load("start");
    runtime.Run();
    return runtime.End() ? 0 : 1;
}
