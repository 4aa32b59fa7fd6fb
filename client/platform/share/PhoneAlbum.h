#pragma once

namespace Ombrin {

// Copies a file into the phone's album as "<name>_<year>_<month>_<day>_<hour>_<minute>_<second><ending>", and tells the
// player with that message. False when there is no file or the phone refuses.
bool SaveToAlbum(const std::string& path, const std::string& name, const char* ending, int message);

}
