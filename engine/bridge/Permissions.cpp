#include "engine/bridge/Permissions.h"

#include <algorithm>

#include "engine/bridge/Bridge.h"
#include "engine/core/ThreadPool.h"
#include "engine/runtime/Settings.h"

namespace Engine::Android {

namespace {

bool IsDenied(const std::string& name) {
    const std::string denied = Settings::Text("DeniedPermissions");
    constexpr std::string_view Separators = " ,;";
    for (size_t begin = 0; begin < denied.size();) {
        const size_t end = std::min(denied.find_first_of(Separators, begin), denied.size());
        if (denied.compare(begin, end - begin, name) == 0)
            return true;
        begin = end + 1;
    }
    return false;
}

}  // namespace

bool Permissions::Has(const std::vector<std::string>& names) {
    return std::none_of(names.begin(), names.end(), IsDenied);
}

void Permissions::Request(const std::vector<std::string>& names, int code, Callback callback) {
    const int result = Has(names) ? Granted : Denied;
    ThreadPool::Run([=] { callback(code, result); });
}

bool StoragePermission::CheckPermissionsAndShowAlert() {
    return Bridge::Current().Permissions().Has({"android.permission.READ_EXTERNAL_STORAGE"});
}

}  // namespace Engine::Android
