#pragma once

namespace Voltis {

// Lets content name the framework's components.
void AddFrameworkTypes();

}
