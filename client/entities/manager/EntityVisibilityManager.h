#pragma once

namespace Ombrin {

class CharacterEntity;

// Decides who is shown as he is and who only as a fake: by the distance to the player, and by how many players and
// which pets are wanted. The rules are looked at a few times a second.
class EntityVisibilityManager {
public:
    // A scene has distances of its own.
    static void OnChangeSceneInit();

    // In each frame: before the entities' steps, by each character in its own, and after them.
    static void UpdateEntityInfo();
    static void CheckHideEntity(CharacterEntity& entity);
    static void UpdateEntityVisible();

    // For one that is just being built.
    static bool IsUseFake(CharacterEntity& entity);
    // Whatever else holds for it: the player aims at it, or rides with it.
    static bool IsMustShowEntity(const CharacterEntity& entity);

private:
    struct State;
    static State& Now();
    static bool CheckEntityNeedHide(const CharacterEntity& entity);
    static void TryShowEntity(CharacterEntity& entity);
};

}
