#pragma once

namespace Ombrin {

// Letters, digits and "_".
bool IsAccountName(std::string_view account);
// All that a server learns of a password.
std::string PasswordDigest(const std::string& account, const std::string& password);

}
