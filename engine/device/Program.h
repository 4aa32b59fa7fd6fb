#pragma once

namespace engine {

// Starts a program with its arguments, without a shell, and leaves it to itself. False, with the reason, when there is
// none of this name.
bool StartProgram(std::vector<std::string> line, std::string& error);

}
