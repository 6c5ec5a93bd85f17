#pragma once

namespace Engine::Android {

/// Whether the picture turns with the device.
class RotationLock {
public:
    virtual ~RotationLock() = default;

    /// 1 when it does. A desktop doesn't turn.
    virtual int AutorotateSetting() { return 0; }
};

}  // namespace Engine::Android
