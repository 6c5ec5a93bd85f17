#pragma once

#include <filesystem>
#include <functional>
#include <string>

#include "engine/bridge/Sharing.h"

namespace Corvane {

/// Sharing on a desktop. A picture is saved where the person keeps pictures; a sheet says so and
/// offers ways to other programs.
class DesktopSharing : public Engine::Android::Sharing {
public:
    bool OpenSharePanel(const std::string& text, const std::string& path,
                        const std::string& contentType) override;
    /// How it went comes through the `SharingDispatcher`.
    bool SaveToGallery(const std::string& title, const std::string& description,
                       const std::string& album, const std::string& path) override;
    bool OpenRate(const std::string& appId) override;
    /// The dispatcher hears whether a mail program opened, up to some seconds later.
    bool SendMail(const std::string& to, const std::string& subject, const std::string& text,
                  const std::string& attachment) override;

    /// Without a desktop around the program nobody could write one.
    static bool CanSendMail();
    /// In the file manager, which marks the file if it can. Where there is none, `failed` runs, up
    /// to some seconds later.
    static void ShowInFolder(const std::filesystem::path& file, std::function<void()> failed);
};

}  // namespace Corvane
