/*
 * Lets scripts play sounds, films and animator states through functions in the module
 * Voltis.CallCorvaneFromLua. Sound rows go straight to the SoundManager singleton. Film rows look
 * up VideoMgr at the time of the call, because it may not exist, and a call without it has no
 * effect. Films can be named in two ways, by a packaged name or by a path, and both end in the
 * same helpers.
 */
#include "client/api/ApiTables.h"
#include "client/api/panels/PanelRow.h"
#include "client/platform/media/SoundManager.h"
#include "client/platform/media/VideoMgr.h"
#include "engine/animation/Animator.h"

namespace Ombrin {

namespace {

using Text = const std::string&;
using End = engine::Delegate<void()>;

SoundManager& Sounds() {
    return SoundManager::GetInstance();
}

// Scripts know a sound by the lower half of its number. What `ended` raises reaches whoever ends the sound.
int Play(int id, const LuaFunction& ended) {
    // The cast keeps the low 32 bits, so a sound numbered 0x100000005 is known to the script as 5.
    return static_cast<int>(Sounds().PlaySound(id, true, End([ended] {
                                                   // The lambda holds its own copy of the function, as
                                                   // the sound may end long after this call. A script
                                                   // that passed none leaves it empty, hence the test.
                                                   if (ended)
                                                       ended.Call();
                                               })));
}

// Makes a function of a rule about the film player. Without one nothing happens, and a question has its default.
template <class F>
auto OnFilms(F rule) {
    return LuaLookup<&VideoMgr::instance>(rule);
}

// Without a film player `ended` is dropped uncalled, so a script must not count on hearing from
// it.
void PlayFilm(Text path, bool useInterface, End ended) {
    if (VideoMgr* const films = VideoMgr::instance())
        films->PlayVideo(path, useInterface, std::move(ended));
}

// Turns the packaged name into a path first, then goes the same way as a film given by path.
void PlayPackagedFilm(Text name, bool useInterface, End ended) {
    PlayFilm(VideoMgr::PackagedFilm(name), useInterface, std::move(ended));
}

void PlayInPicture(engine::RawImage& image, Text path, End ended) {
    if (VideoMgr* const films = VideoMgr::instance())
        films->PlayBgCG(image, path, std::move(ended));
}

void PlayAnimation(Text objectName, Text stateName) {
    // A missing object and an object without an Animator both end as a null animator, and the call
    // does nothing. The state is given to the animator by its hash, not its name.
    const auto object = engine::Object::Find(objectName);
    if (const auto animator = object ? object->GetComponent<engine::Animator>() : nullptr)
        animator->Play(engine::AnimatorController::Hash(stateName));
}

// PlaySound and PlaySoundReturnUID both run Play, but only the second hands the number to the
// script, which it needs for StopSound.
LuaRows SoundRows() {
    return {
        {"PlaySound", [](int id, const LuaFunction& ended) { Play(id, ended); }, {nullptr}},
        {"PlaySoundReturnUID", &Play, {nullptr}},
        {"StopSound", [](int id) { Sounds().StopSound(id); }},
        {"PauseSound", [](ESoundType type) { Sounds().PauseSound(type); }},
        {"ContinuPlaySound", [](ESoundType type) { Sounds().ContinuPlaySound(type); }},
        {"TweenSoundVolume",
         [](ESoundType type, float volume, float seconds) { Sounds().TweenSoundVolume(type, volume, seconds); }},
        {"ResumeSoundVolume", [](ESoundType type, float seconds) { Sounds().ResumeSoundVolume(type, seconds); }},
        {"PlayAnimation", &PlayAnimation},
    };
}

// The plain and the "CallBack" names of PlayVideo and PlayVideoByPath share one function. They
// differ only in the nullptr that stands in for `ended`.
LuaRows FilmRows() {
    return {
        {"PlayVideo", &PlayPackagedFilm, {nullptr}},
        {"PlayVideoCallBack", &PlayPackagedFilm},
        {"PlayVideoByPath", &PlayFilm, {nullptr}},
        {"PlayVideoByPathCallBack", &PlayFilm},
        {"PlayBgCG",
         OfPanel([](engine::RawImage& image, Text video) { PlayInPicture(image, VideoMgr::PackagedFilm(video), {}); })},
        {"PlayBgCGByPath", OfPanel([](engine::RawImage& image, Text path) { PlayInPicture(image, path, {}); })},
        {"PlayBgCGCallBack", OfPanel([](engine::RawImage& image, Text video, bool isPackaged, End ended) {
             // With isPackaged the text is a name to be turned into a path, otherwise it is
             // already the path.
             PlayInPicture(image, isPackaged ? VideoMgr::PackagedFilm(video) : video, std::move(ended));
         })},
        {"PauseVideoPlay", OnFilms([](VideoMgr& films) { films.PauseVideoPlay(); })},
        {"ContinueVideoPlay", OnFilms([](VideoMgr& films) { films.ContinueVideoPlay(); })},
        {"StopVideoPlay", OnFilms([](VideoMgr& films) { films.Stop(); })},
        {"SetVideoPlayerAspectRatio",
         OnFilms([](VideoMgr& films, engine::AspectMode aspect) { films.SetVideoPlayerAspectRatio(aspect); })},
        {"VideoPlayStatus", OnFilms([](VideoMgr& films) { return films.GetVideoPlayStatus(); })},
        {"VoideoPlayerDispose", OnFilms([](VideoMgr& films) { films.Dispose(); })},
        {"CloseAudio", OnFilms([](VideoMgr& films) { films.CloseAudio(); })},
        {"GetScreenRealSize", WithOuts(&VideoMgr::ScreenRealSize)},
    };
}

}

void AddMediaToScripts(LuaModule& globals) {
    LuaModule facade = globals.Module("Voltis").Module("CallCorvaneFromLua");
    facade.Add(SoundRows());
    facade.Add(FilmRows());
}

}
