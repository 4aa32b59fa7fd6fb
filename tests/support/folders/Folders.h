#pragma once

#include <string>

// Where the project and its build lie, for tests that read files of theirs.
const std::string& SourceFolder();
const std::string& BuildFolder();
