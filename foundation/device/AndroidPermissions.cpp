/*
 * Asks the platform for permissions and reports the answers as an event. A request carries its
 * code as a number, and the callback brings that number back with the result, hands both to the
 * dispatcher and raises the event there.
 */
#include "foundation/device/AndroidPermissions.h"

#include "engine/bridge/Bridge.h"
#include "engine/runtime/Application.h"
#include "foundation/threads/Dispatcher.h"

namespace AndroidPermissions {

// These lists are built during static initialization, so other files' static initializers can't
// rely on them being filled.
const Names CONTACT{"android.permission.READ_CONTACTS", "android.permission.WRITE_CONTACTS"};
const Names CAMERA{"android.permission.CAMERA"};
const Names PHONE{"android.permission.READ_PHONE_STATE"};
const Names LOCATION_COARSE{"android.permission.ACCESS_COARSE_LOCATION"};
const Names LOCATION_FINE{"android.permission.ACCESS_FINE_LOCATION"};
const Names READ_STORAGE{"android.permission.READ_EXTERNAL_STORAGE"};
const Names WRITE_STORAGE{"android.permission.WRITE_EXTERNAL_STORAGE"};
const Names STORAGE{"android.permission.READ_EXTERNAL_STORAGE",
                    "android.permission.WRITE_EXTERNAL_STORAGE"};
const Names RECORD_AUDIO{"android.permission.RECORD_AUDIO"};

bool HasPermissions(const Names& permissionsIDs) {
    return PermissionPlugin().Has(permissionsIDs);
}

void RequestPermissions(const Names& permissionsIDs, RequestCode code) {
    // The code is what tells a handler which request was answered, as the names don't come back.
    PermissionPlugin().Request(permissionsIDs, static_cast<int>(code), Callback());
}

Engine::Event<RequestCode, Result>& OnPermissionResult() {
    static auto& event = Engine::Application::PerRun<Engine::Event<RequestCode, Result>>();
    return event;
}

Engine::Android::Permissions& PermissionPlugin() {
    return Engine::Bridge::Current().Permissions();
}

Engine::Android::Permissions::Callback Callback() {
    return [](int code, int result) {
        // Both numbers are captured by value because this runs after the callback has returned.
        Corvane::Dispatcher::Add([=] {
            OnPermissionResult().Raise(static_cast<RequestCode>(code), static_cast<Result>(result));
        });
    };
}

}  // namespace AndroidPermissions
