#pragma once

// Addresses of the web, as texts.
namespace engine {

// An http or https address with a host: the only kind that may come from a server, a list or a script.
bool IsWebAddress(std::string_view address);

// How an address is logged: without the parts that can carry a login, which are the query and the user before the host.
std::string WithoutSecrets(std::string_view address);

// One component, such as a query value: everything but letters, digits and "-._~" becomes "%" and two digits a byte.
std::string EncodeComponent(std::string_view text);
std::string DecodeComponent(std::string_view text);

}
