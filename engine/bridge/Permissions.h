#pragma once

#include <functional>
#include <string>
#include <vector>

namespace Engine::Android {

/// What the person lets the program do. A desktop grants everything that the setting
/// "DeniedPermissions" (names with blanks or commas between them) doesn't hold.
class Permissions {
public:
    enum Result { Granted = 0, Cancelled = 1, Denied = 2 };
    using Callback = std::function<void(int code, int result)>;

    virtual ~Permissions() = default;

    /// Whether all of them are granted.
    virtual bool Has(const std::vector<std::string>& names);
    /// `code` comes back with the answer. The answer comes on another thread.
    virtual void Request(const std::vector<std::string>& names, int code, Callback callback);
};

/// The explanation that the device shows before it asks for the storage permission.
class StoragePermission {
public:
    virtual ~StoragePermission() = default;

    /// Null while the device isn't ready.
    virtual StoragePermission* GetInstance() { return this; }
    virtual bool CheckPermissionsAndShowAlert();
};

}  // namespace Engine::Android
