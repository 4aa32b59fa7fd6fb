/*
 * Packs a content folder and enters its scene "sample". The packing happens in the member
 * initializers, ahead of the runtime, and the layer names are then read from the packed
 * project.json.
 */
#include "tests/support/sample/SampleWorld.h"

#include "client/sample/Sample.h"
#include "client/types/ClientTypes.h"
#include "engine/base/Json.h"
#include "engine/files/File.h"
#include "engine/frame/Frame.h"
#include "engine/object/Layers.h"
#include "engine/scenes/Scenes.h"
#include "tools/packer/Packer.h"

using namespace engine;

SampleWorld::SampleWorld(const std::string& contentFolder)
    : m_isPacked(Packer(contentFolder).Pack(Folders::Packaged() + "/DataAndroid", Folders::BuiltIn())),
      m_runtime(Ombrin::AddClientTypes) {
    const auto settings = Json::Parse(ReadFile(Folders::BuiltIn() + "/project.json").value_or(""));
    Layers::SetNames(ReadNumbers((*settings)["layers"]));
}

void SampleWorld::Enter() {
    Object::Create("GameManager")->AddComponent<Ombrin::Sample::Journey>()->scene = "sample";
    // Gives up after 100 frames, so a scene that never comes does not hang the test.
    for (int frame = 0; frame < 100 && Scenes::Current() != "sample"; ++frame)
        Frame::Step(1.0 / 60);
}
