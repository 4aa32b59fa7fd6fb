#pragma once

// A program that stands in for the browser: it writes down the address that it is to open.
class Browser {
public:
    // The folder has to last as long as programs run.
    explicit Browser(const std::string& folder);

    const std::string& Program() const { return m_program; }
    // Empty until there is one.
    std::string Opened() const;

private:
    std::string m_program;
};
