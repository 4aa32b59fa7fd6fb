#pragma once

namespace engine {

// This program, as the desktop knows it. Main thread only; see Device for how to set the values.
class Application {
public:
    static std::string Version();
    static std::string Identifier();
    // The program's own path comes first.
    static std::vector<std::string> CommandLine();

    // Shows a page in the system's browser. Anything but an http or https address is refused: false.
    static bool OpenAddress(const std::string& address);
    // Hands what follows the scheme to the program that the system knows for it.
    static bool OpenWithScheme(const std::string& scheme, const std::string& rest);

private:
    static bool Open(const std::string& address);
};

}
