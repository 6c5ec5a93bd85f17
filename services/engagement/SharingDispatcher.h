#pragma once

#include <string>

#include "engine/scene/Component.h"

namespace Corvane::Interface {

class Sharing;

/// Brings the device's answers to `Sharing`. Each is the number of a `SharingResult` as a text;
/// any other text throws a FormatError.
class SharingDispatcher : public Engine::Component {
    ENGINE_CLASS(SharingDispatcher)

public:
    Sharing* sharing = nullptr;

    void SharingEmailCallback(const std::string& result);
    void SharingTwitterCallback(const std::string& result);
    void SharingFacebookCallback(const std::string& result);
    void SharingInstagramCallback(const std::string& result);
    void SharingGalleryCallback(const std::string& result);
    void SharingActivityCallback(const std::string& result);
    void OpenStoreCallback(const std::string& result);
};

}  // namespace Corvane::Interface
