#pragma once

#include <string>
#include <vector>

#include "engine/bridge/Permissions.h"
#include "engine/core/Event.h"

/// What the person lets the program do. Main thread.
namespace AndroidPermissions {

using Names = std::vector<std::string>;

extern const Names CONTACT;
extern const Names CAMERA;
extern const Names PHONE;
extern const Names LOCATION_COARSE;
extern const Names LOCATION_FINE;
extern const Names READ_STORAGE;
extern const Names WRITE_STORAGE;
extern const Names STORAGE;
extern const Names RECORD_AUDIO;

/// Comes back with the answer.
enum class RequestCode {
    CONTACT = 0,
    CAMERA = 1,
    PHONE = 2,
    LOCATION_COARSE = 5,
    LOCATION_FINE = 6,
    STORAGE = 10,
    RECORD_AUDIO = 11
};

enum class Result { Granted = 0, UserCancelled = 1, Denied = 2 };

/// Whether all of them are granted.
bool HasPermissions(const Names& permissionsIDs);
/// The answer comes later, through `OnPermissionResult`.
void RequestPermissions(const Names& permissionsIDs, RequestCode code);
Engine::Event<RequestCode, Result>& OnPermissionResult();

Engine::Android::Permissions& PermissionPlugin();
/// Takes an answer on any thread and hands it to the main one.
Engine::Android::Permissions::Callback Callback();

}  // namespace AndroidPermissions
