#pragma once

#include <stdexcept>
#include <string>

namespace Engine {

/// A caller handed over something that makes no sense.
struct ArgumentError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// A caller handed over nothing where something is needed.
struct ArgumentNullError : ArgumentError {
    explicit ArgumentNullError(const std::string& name)
        : ArgumentError("Value cannot be null: " + name) {}
};

/// A text or file isn't written the way it must be.
struct FormatError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// A value has another type than the one asked for.
struct CastError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// A position outside a list.
struct IndexError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// A file, folder or connection failed.
struct IoError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// An empty or destroyed reference was followed.
struct NullReferenceError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

}  // namespace Engine
