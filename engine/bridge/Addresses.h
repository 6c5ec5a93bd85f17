#pragma once

#include <string>

namespace Engine::Android {

/// Web and mail addresses, opened with the desktop's own programs.
class Addresses {
public:
    virtual ~Addresses() = default;

    /// Takes http, https and mailto; others are refused with a log line. A mail gets an addressee,
    /// a subject and a text, and nothing else that the address says. False when it didn't work.
    virtual bool Open(const std::string& address);
    /// Takes links that the maker's own programs open, such as "tessarin2://…". Ask first whether
    /// the program is there.
    virtual bool OpenProgram(const std::string& link);
};

}  // namespace Engine::Android
