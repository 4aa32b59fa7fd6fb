/*
 * Checks account names by plain ASCII ranges, so the locale plays no part, and digests passwords.
 */
#include "client/core/storage/Accounts.h"

#include "engine/base/Text.h"
#include "engine/digest/Digest.h"

namespace Ombrin {

bool IsAccountName(std::string_view account) {
    return !account.empty() && std::ranges::all_of(account, [](char c) {
        return c == '_' || (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
    });
}

std::string PasswordDigest(const std::string& account, const std::string& password) {
    // With the account in front, equal passwords of two accounts give different digests.
    return engine::ToUpper(engine::Md5Of(account + " " + password));
}

}
