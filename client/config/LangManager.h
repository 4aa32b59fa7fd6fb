#pragma once

namespace Ombrin::Common {

// The language code that came with the application, "cn" when it names none.
class LangManager {
public:
    static const std::string& curLang();
    // The code is read again on its next use.
    static void Clear();
};

}
