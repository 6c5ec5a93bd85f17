#pragma once

#include <functional>
#include <memory>
#include <string>

namespace Engine {

/// What lies behind an address that a page names.
struct WebContent {
    static constexpr size_t Largest = 10 << 20;  // Bytes; more than that is no page.

    std::string address;  // After redirects.
    std::string type;     // As the server says it; empty for files.
    std::string bytes;
    bool complete = false;

    /// Loads from "http:", "https:" and "file:" addresses. `done` is called once in a later frame,
    /// and never when what this returns has gone. Main thread.
    static std::shared_ptr<void> Load(const std::string& address,
                                      std::function<void(WebContent& content)> done);
};

}  // namespace Engine
