#pragma once

#include <string>

namespace Engine::Android {

/// Files inside of archives, "jar:file:/folder/archive.zip!/entry/name.txt".
class PackageFiles {
public:
    virtual ~PackageFiles() = default;

    virtual bool Exists(const std::string& path);
};

}  // namespace Engine::Android
